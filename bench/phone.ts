import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import type { Page } from '@playwright/test'
import type { Plugin } from 'vite'
import { test as walks } from '../tests/company.ts'

/** Web servers compress scripts and styles; the preview server doesn't. */
const compressed: Plugin = {
  name: 'compressed',
  configurePreviewServer({ config, middlewares }) {
    const types: Record<string, string> = { js: 'text/javascript', css: 'text/css' }
    middlewares.use(({ url = '' }, response, next) => {
      const type = types[url.split('.').pop()!]
      if (!type || !url.startsWith('/assets/')) return next()
      response
        .writeHead(200, { 'content-type': type, 'content-encoding': 'gzip' })
        .end(gzipSync(readFileSync(join(config.build.outDir, url))))
    })
  },
}

export const test = walks.extend({ plugins: [[compressed], { scope: 'worker' }] })

/** A cheap phone with poor reception. */
export async function slowDown(page: Page) {
  const phone = await page.context().newCDPSession(page)
  await phone.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await phone.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 150,
    downloadThroughput: 200_000,
    uploadThroughput: 90_000,
  })
}

/** Notes in the page how long the slowest answer to a touch or a key took, and when the last tap was. */
export const watchTaps = (page: Page) =>
  page.evaluateHandle(() => {
    const seen = { slowest: 0, lastTap: 0 }
    addEventListener('click', ({ timeStamp }) => (seen.lastTap = timeStamp), true)
    new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) seen.slowest = Math.max(seen.slowest, duration)
    }).observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit)
    return seen
  })

export const say = (what: string, figure: number, unit: string, budget?: number) =>
  console.log(
    `  ${what.padEnd(44)}${Math.round(figure)} ${unit}${budget === undefined ? '' : `   (budget ${budget})`}`,
  )

/** Tells how soon something moves after a tap or a key, and when a text of what was asked for stands. */
export async function timer(page: Page) {
  const taps = await watchTaps(page)
  return async (what: string, act: () => Promise<unknown>, text?: string, budget?: number) => {
    await taps.evaluate((seen) => (seen.slowest = 0))
    await act()
    const standing = await page.waitForFunction(
      ([seen, wanted]) => document.body.textContent.includes(wanted) && performance.now() - seen.lastTap,
      [taps, text ?? ''] as const,
    )
    // The browser reports an answer some time after it was painted.
    await page.waitForTimeout(500)
    say(what, (await taps.jsonValue()).slowest, 'ms', 100)
    if (text) say('  … stands', Number(await standing.jsonValue()), 'ms', budget)
  }
}

/** Scrolls on to the row with this number, and gives the milliseconds of each slow frame on the way. */
export const scrollTo = (page: Page, row: number, step: number) =>
  page
    .locator('.scroller')
    .last()
    .evaluate(
      async (scroller, way) => {
        const slow: number[] = []
        new PerformanceObserver((list) =>
          slow.push(...list.getEntries().map(({ duration }) => duration)),
        ).observe({ type: 'long-animation-frame' })
        const lastRow = () => Number.parseInt([...scroller.querySelectorAll('article')].at(-1)!.textContent)
        while (lastRow() < way.row) {
          scroller.scrollTop += way.step
          await new Promise(requestAnimationFrame)
        }
        return slow
      },
      { row, step },
    )

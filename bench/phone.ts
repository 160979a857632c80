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
        .writeHead(200, { 'content-type': type, 'content-encoding': 'gzip', 'cache-control': 'max-age=3600' })
        .end(gzipSync(readFileSync(join(config.build.outDir, url))))
    })
  },
}

export const test = walks.extend({ plugins: [[compressed], { scope: 'worker' }] })
// The company writes its books when it starts; nobody should wait for that here.
test.beforeEach(({ company }) => company.control({ clear: true }))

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

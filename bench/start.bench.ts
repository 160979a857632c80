import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import type { Page } from '@playwright/test'
import type { Plugin } from 'vite'
import { expect, test } from '../tests/company.ts'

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
test.use({ plugins: [compressed] })

/** A cheap phone with poor reception. */
async function slowDown(page: Page) {
  const phone = await page.context().newCDPSession(page)
  await phone.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await phone.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 150,
    downloadThroughput: 200_000,
    uploadThroughput: 90_000,
  })
}

const say = (what: string, figure: number, unit: string, budget?: number) =>
  console.log(`  ${what.padEnd(44)}${Math.round(figure)} ${unit}${budget ? `   (budget ${budget})` : ''}`)

const firstPaint = (page: Page) =>
  page.evaluate(() => performance.getEntriesByName('first-contentful-paint')[0]!.startTime)

// The company writes its books when it starts; nobody should wait for that here.
test.beforeEach(({ company }) => company.control({ clear: true }))

test('first load', async ({ page, company }) => {
  const scripts: Promise<Buffer>[] = []
  page.on('response', (response) => {
    if (response.url().endsWith('.js')) scripts.push(response.body())
  })
  await slowDown(page)
  await company.open(page)
  await page.waitForLoadState('networkidle')
  const size = (await Promise.all(scripts)).reduce((sum, script) => sum + gzipSync(script).length, 0) / 1000
  say(`${scripts.length} scripts until the login page, gzip`, size, 'kB', 150)
  say('first paint', await firstPaint(page), 'ms', 1500)
  expect(size).toBeLessThan(150)
})

test('reopened', async ({ page, company, context }) => {
  await company.signIn(page, 'sales', { isRemembered: true })
  await page.close()

  const reopened = await context.newPage()
  await slowDown(reopened)
  await reopened.goto(company.url, { waitUntil: 'commit' })
  const sinceOpening = () => reopened.evaluate(() => performance.now())
  await reopened.getByRole('navigation').waitFor()
  say('reopened: the tab stands', await sinceOpening(), 'ms')
  await reopened.locator('#splash').waitFor({ state: 'detached' })
  say('reopened: the start picture is gone', await sinceOpening(), 'ms')

  const slowest = await reopened.evaluateHandle(() => {
    const longest = { ms: 0 }
    new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) longest.ms = Math.max(longest.ms, duration)
    }).observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit)
    return longest
  })
  for (const name of ['工作台', '我的', '首页', '工作台']) {
    await reopened.getByRole('navigation').getByRole('button', { name }).tap()
    await reopened.waitForTimeout(500)
  }
  say('slowest answer to a tap on the tab bar', (await slowest.jsonValue()).ms, 'ms', 100)
})

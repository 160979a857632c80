import { gzipSync } from 'node:zlib'
import type { Page } from '@playwright/test'
import { expect } from '../tests/company.ts'
import { say, slowDown, test, watchTaps } from './phone.ts'

const firstPaint = (page: Page) =>
  page.evaluate(() => performance.getEntriesByName('first-contentful-paint')[0]!.startTime)

test('first load', async ({ page, company }) => {
  const scripts: Promise<Buffer>[] = []
  page.on('response', (response) => {
    // Some come twice: by the network, and out of the browser's cache when they are imported.
    if (response.request().resourceType() === 'script') scripts.push(response.body())
  })
  await slowDown(page)
  await company.open(page)
  await page.waitForLoadState('networkidle')
  const size = (await Promise.all(scripts)).reduce((sum, script) => sum + gzipSync(script).length, 0) / 1000
  say(`${scripts.length} scripts until the login page, gzip`, size, 'kB', 150)
  say('first paint', await firstPaint(page), 'ms', 1500)
  expect(size).toBeLessThan(150)
})

/**
 * Notes in the page when the tab bar can be seen, and when the start picture has gone. Playwright's own locators
 * would first bring 300 kB of script into the page, on the phone's time.
 */
const noteStart = () => {
  if (window !== top) return
  let standing = 0
  requestAnimationFrame(function look() {
    const tabBar = document.querySelector('nav.tab-bar')
    if (tabBar?.checkVisibility({ visibilityProperty: true })) standing ||= performance.now()
    if (!standing || document.getElementById('splash')) requestAnimationFrame(look)
    else console.log('started', standing, performance.now())
  })
}

test('reopened', async ({ page, company, context }) => {
  await company.signIn(page, 'sales', { isRemembered: true })
  await page.close()

  const reopened = await context.newPage()
  await reopened.addInitScript(noteStart)
  const started = reopened.waitForEvent('console', (message) => message.text().startsWith('started'))
  await slowDown(reopened)
  await reopened.goto(company.url, { waitUntil: 'commit' })
  const [, standing, gone] = (await started).text().split(' ').map(Number)
  say('reopened: the tab stands', standing!, 'ms', 1000)
  say('reopened: the start picture is gone', gone!, 'ms', 1200)

  const taps = await watchTaps(reopened)
  for (const name of ['工作台', '我的', '首页', '工作台']) {
    await reopened.getByRole('navigation').getByRole('button', { name }).tap()
    await reopened.waitForTimeout(500)
  }
  say('slowest answer to a tap on the tab bar', (await taps.jsonValue()).slowest, 'ms', 100)
})

import { gzipSync } from 'node:zlib'
import type { Page } from '@playwright/test'
import { expect } from '../tests/company.ts'
import { say, slowDown, test, watchTaps } from './phone.ts'

const firstPaint = (page: Page) =>
  page.evaluate(() => performance.getEntriesByName('first-contentful-paint')[0]!.startTime)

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

  const taps = await watchTaps(reopened)
  for (const name of ['工作台', '我的', '首页', '工作台']) {
    await reopened.getByRole('navigation').getByRole('button', { name }).tap()
    await reopened.waitForTimeout(500)
  }
  say('slowest answer to a tap on the tab bar', (await taps.jsonValue()).slowest, 'ms', 100)
})

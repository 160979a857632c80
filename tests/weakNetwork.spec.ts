/*
 * These browser tests break the network at a chosen moment and check that the app says so and
 * recovers through its retry button. A failure is either a route over the script requests or a
 * call that `company.control` marks as lost. It has to be in place before the step that sends the
 * request.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './company.ts'

/**
 * `unroute` finds a handler by its pattern, so adding and removing must share this one. Only
 * scripts match: the HTML page itself still arrives.
 */
const CODE = '**/assets/*.js'
const cutOff = (page: Page) => page.route(CODE, (route) => route.abort())
const retry = (page: Page) => page.getByRole('button', { name: '点击重试' })

test('a start without a network says so, and goes on when it is back', async ({ page, company }) => {
  await cutOff(page)
  await page.goto(company.url)
  await expect(page.getByText('网络异常，请检查网络')).toBeVisible()
  await page.unroute(CODE)
  await retry(page).tap()
  // Either screen may follow the start. `first()` keeps the assertion from failing on two matches
  // if both show.
  await expect(page.getByPlaceholder('请输入用户名').or(page.getByText('跳过')).first()).toBeVisible()
})

test('a page whose code does not come can be asked for again', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  const lost: string[] = []
  page.on('requestfailed', (request) => lost.push(request.resourceType()))
  await cutOff(page)
  await page.getByRole('button', { name: '工作台' }).tap()
  await expect(page.getByText('页面加载失败，请检查网络')).toBeVisible()
  // What failed as a script, Safari and Firefox would never ask for again.
  expect(new Set(lost)).toEqual(new Set(['fetch']))
  await page.unroute(CODE)
  await retry(page).tap()
  await expect(page.getByRole('button', { name: '综合开单' })).toBeVisible()
})

test('a page that the server has in a newer version only comes with that one', async ({ page, company }) => {
  await company.signIn(page, 'sales', { isRemembered: true })
  // Unlike an abort, a 404 is a completed answer.
  await page.route(CODE, (route) => route.fulfill({ status: 404 }))
  await page.getByRole('button', { name: '工作台' }).tap()
  await retry(page).waitFor()
  await page.route(company.url, async (route) => {
    // A navigation has the type `document` and gets the real page. Only the app's own fetch of
    // this address sees the made-up HTML, and by then the scripts are reachable again.
    if (route.request().resourceType() !== 'fetch') return route.continue()
    await page.unroute(CODE)
    await route.fulfill({
      contentType: 'text/html',
      body: '<script type="module" src="/assets/newer.js"></script>',
    })
  })
  await retry(page).tap()
  await expect(page.getByText('HI,欢迎登录鹭航通')).toBeVisible()
  await page.getByRole('button', { name: '工作台' }).tap()
  await expect(page.getByRole('button', { name: '综合开单' })).toBeVisible()
})

const FIGURES = [
  'queryHomeStatistics',
  'selectCapital',
  'selectCustomerAccount',
  'selectWarehouseAccount',
  'selectOrderAccount',
]

test('figures that did not come are no zeros, and come with another try', async ({ page, company }) => {
  // Nothing lifts these losses before the retry below, so the test relies on each one ending by
  // itself.
  for (const path of FIGURES) await company.control({ path, isLost: true })
  await company.signIn(page, 'boss')
  const sales = page.getByRole('button', { name: '总销售额' })
  await expect(retry(page)).toBeVisible()
  await expect(sales).toHaveText(/总销售额–\s*较昨天\s*–/)
  await expect(page.getByText(/￥|无变化|0%/)).toHaveCount(0)
  await retry(page).tap()
  await expect(sales).toContainText('￥')
  await expect(retry(page)).toBeHidden()

  // One part of another month's figures is missing: the day's must not stand in for it.
  await company.control({ path: FIGURES[0]!, isLost: true })
  await page.getByRole('button', { name: '按月' }).tap()
  // Waiting for the month's label first shows that the switch has happened before the dash is
  // checked.
  await expect(page.getByRole('button', { name: '资金净额' })).toContainText('较上月')
  await expect(sales).toHaveText(/总销售额–/)
})

test('a work-bench without menus offers to load them', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  // Set after the sign-in, so that the loss is still pending when the tab is tapped.
  await company.control({ path: 'getUserMenuAuth', isLost: true })
  await page.getByRole('button', { name: '工作台' }).tap()
  await retry(page).tap()
  await expect(page.getByRole('button', { name: '综合开单' })).toBeVisible()
})

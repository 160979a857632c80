/*
 * Counts a shop's stock and follows the report through a killed app, a lost answer and its
 * deletion. visitShop, count and deleteFirst do the steps that recur. Their order matters: the
 * lost report has to be found and deleted in the history before the same count is sent again, and
 * the second report is deleted at the end to make room for a new one.
 */
import type { Page } from '@playwright/test'
import { button, inTown, killApp, OTHER_SHOP, swipe } from './bill.ts'
import { expect, openPage, test } from './company.ts'

test.use(inTown)

async function visitShop(page: Page) {
  await openPage(page, 'pages/functions/signList')
  await page.getByRole('article').getByText(OTHER_SHOP).tap()
  await button(page, '库存上报').tap()
  await expect(page.getByRole('heading', { name: '库存上报' })).toBeVisible()
}

/**
 * Adds one entry to the first goods. A dated entry stands beside an undated one, so 3 and 2 boxes
 * add up to 5.
 */
async function count(page: Page, boxes: string, { isDated = false } = {}) {
  await button(page, /^1 .*追加/).tap()
  const popup = page.getByRole('dialog')
  if (isDated) {
    await button(page, '生产日期').tap()
    await button(page, /^确认$/).tap()
  }
  await popup.getByRole('textbox').first().fill(boxes)
  await button(page, '确定').tap()
  await expect(popup).toHaveCount(0)
}

async function deleteFirst(page: Page) {
  // Earlier pages may stay in the document, so the search is limited to the one that is visible.
  await swipe(page.locator('[data-route]:visible .van-swipe-cell').first())
  await button(page, '删除').tap()
  await expect(page.getByRole('status')).toHaveText('删除成功')
}

test('a shop’s stock is counted, survives a killed app, and goes a second time only when asked', async ({
  page: first,
  company,
}) => {
  test.slow()
  await company.signIn(first, 'sales')
  await visitShop(first)
  await button(first, '选择商品').tap()
  await count(first, '3')
  await count(first, '2', { isDated: true })
  await expect(first.getByText('合计: 5箱')).toBeVisible()
  // Storage is written a moment later.
  await first.waitForTimeout(500)

  const page = await killApp(first, company)
  await visitShop(page)
  await expect(page.getByText('合计: 5箱').last()).toBeVisible()
  await button(page, '选择商品').tap()
  // The two entries belong to one goods, so the choice counts 1.
  await button(page, '确认选择（1）').tap()
  await expect(page.getByRole('heading', { name: '商品展示' })).toBeHidden()
  await expect(page.getByText('合计: 5箱').last()).toBeVisible()

  await company.control({ path: 'storageUpload/upload', isLost: true })
  await button(page, '提交').tap()
  await button(page, '提交').tap()
  await expect(page.getByText('请先在“历史查看”中核对')).toBeVisible()
  await button(page, '去核对').tap()
  await expect(page.getByRole('heading', { name: '历史查看' })).toBeVisible()
  // That there is something to delete shows that the report had arrived although its answer was
  // lost.
  await deleteFirst(page)
  await button(page, '返回').tap()

  await button(page, '提交').tap()
  // The changed label shows that the app still remembers the unanswered attempt.
  await button(page, '再次提交').tap()
  await expect(page.getByText('单号')).toBeVisible()
  await expect(page.getByText('合计: 5箱').last()).toBeVisible()
  await visitShop(page)
  await button(page, '今日已上报').tap()
  await deleteFirst(page)
  await button(page, '返回').tap()
  await expect(button(page, '选择商品')).toBeVisible()
})

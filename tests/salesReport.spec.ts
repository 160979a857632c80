/*
 * Follows sales through the report in the browser: from a customer's total down to the single
 * bills, and from goods and salesmen to what lies behind their sums. The first test makes a bill
 * as sales, then reads and strikes one as boss, comparing the total before and after. The other
 * two look at 30 days and need sales to be there already.
 */
import type { Page } from '@playwright/test'
import { button, inTown, settle, SHOP, startBill } from './bill.ts'
import { expect, openPage, test } from './company.ts'

test.use(inTown)
// Without rights for each menu nothing is printed after a save.
test.beforeEach(({ company }) => company.control({ settings: { enterpriseVersion: 99 } }))

const REPORT = '/pages/report/salesReport'
/**
 * Takes the first amount after a ￥, with its sign: "总金额:￥63.74" gives 63.74. A text without one
 * makes exec return null, so the test fails here.
 */
const amountIn = (text: string) => Number(/￥(-?[\d.]+)/.exec(text)![1])
const sold = (page: Page) => page.getByRole('definition').nth(1)
const bills = (page: Page) => page.getByRole('button', { name: /单号 X/ })

/**
 * The first tap opens the choice through whichever grouping is in force. That button may bear the
 * wanted name too, hence last() for the entry in the list.
 */
async function sumBy(page: Page, name: string) {
  await page.getByRole('button', { name: /^按.*汇总$/ }).tap()
  await page.getByRole('button', { name, exact: true }).last().tap()
}

test('a shop’s sales lead to their bills, and a struck one leaves the sums', async ({ page, company }) => {
  test.slow()
  await company.signIn(page, 'sales')
  await startBill(page)
  await settle(page)
  await button(page, '结账').tap()
  await button(page, '提交').tap()
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()

  await company.signIn(page, 'boss')
  await openPage(page, REPORT)
  await button(page, '筛选').tap()
  await page.getByPlaceholder('请选择客户名称').tap()
  await page.getByPlaceholder('请输入客户名称').fill(SHOP)
  await page.getByRole('button', { name: SHOP, pressed: false }).tap()
  await button(page, '确定').tap()
  await expect(page.getByRole('checkbox', { name: '换货单' })).toBeChecked()
  await button(page, '确定').tap()
  await expect(page.getByText(`客户名称：${SHOP}；`)).toBeVisible()
  await expect(bills(page).first()).toBeVisible()
  // innerText doesn't wait for a value to change, so the filter and a first bill must be on the
  // page before this sum is read.
  const before = amountIn(await sold(page).innerText())

  await sumBy(page, '按客户汇总')
  const shop = page.getByRole('button', { name: /共拜访/ })
  await expect(shop).toContainText(SHOP)
  await expect(shop).toContainText(`总金额:￥${before}`)
  await shop.tap()
  await page.getByRole('tab', { name: '单据' }).tap()
  await expect(bills(page).first()).toBeVisible()
  const amounts = (await bills(page).allInnerTexts()).map(amountIn)
  // Added floats drift by tiny fractions, so the sum is compared to two decimals.
  expect(amounts.reduce((sum, amount) => sum + amount, 0)).toBeCloseTo(before)

  // The bill that is struck must be the first one listed, because amounts[0] is what the last
  // check takes off.
  const billNo = /XSD\d+/.exec(await bills(page).first().innerText())![0]
  await page.getByRole('button', { name: billNo }).tap()
  await button(page, '操作').tap()
  await page.getByRole('button', { name: '红冲', exact: true }).tap()
  await button(page, '确定').tap()
  await expect(page.getByRole('heading', { name: '详情', exact: true })).toBeVisible()
  await expect(page.getByRole('button', { name: billNo })).toBeHidden()
  await button(page, '返回').tap()
  // toFixed cuts off float remainders and Number drops idle zeros: 103.74 less 40 must read
  // ￥63.74, and 80 less 40 must read ￥40, not ￥40.00.
  await expect(sold(page)).toHaveText(`￥${Number((before - amounts[0]!).toFixed(2))}`)
})

test('what was sold of a goods unfolds, and a salesman reads no profits', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  await openPage(page, `${REPORT}?title=商品销售汇总&type=2`)
  await button(page, '30天').tap()
  await expect(sold(page)).toHaveText(/^￥[1-9]/)
  await expect(page.getByRole('definition').nth(2)).toHaveText('**')
  const goods = page.getByRole('article').first()
  await expect(goods).not.toContainText('毛利')

  // Armed before the tap that asks for the details: the first answer gets lost, and the retry has
  // to bring them.
  await company.control({ path: 'selectItemSalTypeCollectList', isLost: true })
  await goods.getByRole('button', { name: /^销-退/ }).tap()
  await goods.getByRole('button', { name: '点击重试' }).tap()
  await expect(goods).toContainText(/销售:.*正常 [1-9]/s)

  await goods.getByText(/^条码/).tap()
  await button(page, /^销售/).tap()
  await expect(page.getByRole('row', { name: /^销售合计/ })).toBeVisible()
})

test('behind a salesman’s sum stand his visits and his goods', async ({ page, company }) => {
  await company.signIn(page, 'boss')
  await openPage(page, REPORT)
  await button(page, '30天').tap()
  await sumBy(page, '按业务员汇总')
  await page
    .getByRole('button', { name: /共拜访/ })
    .first()
    .tap()
  await page.getByRole('tab', { name: '拜访' }).tap()
  await expect(page.getByRole('button', { name: /在店/ }).first()).toBeVisible()
  await page.getByRole('tab', { name: '商品' }).tap()
  await expect(page.getByRole('article').first()).toContainText('条码')
  await page.getByRole('tab', { name: '拜访' }).tap()
  await page.getByRole('button', { name: /在店/ }).first().tap()
  await expect(page.getByRole('heading', { name: '拜访单据详情' })).toBeVisible()
})

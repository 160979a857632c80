/*
 * Compares figures that the app shows in more than one place: totals on the home page with the
 * reports behind them, and a customer's debt in the list with his statement. Amounts are turned
 * into whole cents first, so sums can be compared exactly. The last test checks the opposite case,
 * where a figure is unknown or hidden and no number may appear in its place.
 */
import type { Page } from '@playwright/test'
import { agree, button, inTown } from './bill.ts'
import { expect, openPage, test } from './company.ts'

test.use(inTown)
const DEBTOR = '莲前金源食杂店'
/**
 * The last one is still open after the loop in the last test, and its retry is the one that gets
 * tapped.
 */
const REPORTS = [
  'cashFlow',
  'customerRecord',
  'supplierBalance',
  'supplierBillDetail?customerID=603',
  'expenseReport',
  'purchaseReport',
]

/**
 * Several pages can be in the document at once; the last visible one lies on top.
 */
const onTop = (page: Page) => page.locator('[data-route]:visible').last()
/**
 * Takes the first number in the text, without its thousands separators: ￥-1,234.5 becomes -123450.
 * Text without a number throws.
 */
const cents = (text: string) => Math.round(Number(/-?[\d,]*\.?\d+/.exec(text)![0].replaceAll(',', '')) * 100)
/**
 * Drops the label lines above the amount, so 收入 over ￥1,200.00 gives 120000.
 */
const centsIn = async (page: Page, name: RegExp) =>
  cents((await page.getByRole('button', { name }).innerText()).replace(/^\D*\n/, ''))

test('the owner taps a figure, and the report behind it adds up to it', async ({ page, company }) => {
  await company.signIn(page, 'boss')
  await button(page, '按月').tap()
  // The figures are read once, without retries. Waiting for the comparison with last month makes
  // sure they belong to the month and not to the period shown before.
  await expect(button(page, /^资金净额/)).toContainText('较上月')
  const figure = (name: RegExp) => button(page, name).locator('.figure').innerText().then(cents)
  const [net, fees] = [await figure(/^资金净额/), await figure(/^总费用/)]

  await button(page, /^资金净额/).tap()
  await expect(button(page, /^收入 ￥/)).toBeVisible()
  // Income less expense has to give the net figure to the cent.
  expect((await centsIn(page, /^收入 ￥/)) - (await centsIn(page, /^支出 ￥/))).toBe(net)
  await button(page, '返回').tap()

  await button(page, /^总费用/).tap()
  const amounts = onTop(page).getByRole('definition').filter({ hasText: '￥' })
  // allInnerTexts does not wait, and an empty list would add up to 0.
  await expect(amounts.first()).toBeVisible()
  expect((await amounts.allInnerTexts()).map(cents).reduce((sum, amount) => sum + amount, 0)).toBe(fees)
})

test('a collection lowers what a customer owes, in the list and on his statement', async ({
  page,
  company,
}) => {
  test.slow()
  // A debt this large puts the customer at the head of the list. The number of its bill is needed
  // below to tick it for collection.
  const billNo = await company.control<string>({ debt: 900_000, customerName: DEBTOR })
  await company.signIn(page, 'sales')
  const balance = onTop(page).getByRole('region', { name: '应收' }).getByRole('definition')

  async function openLargest() {
    await openPage(page, '/pages/report/customerRecord')
    await button(page, '应收余额').tap()
    // The second tap on the heading puts the largest balance first.
    await button(page, '应收余额').tap()
    const first = onTop(page).getByRole('region').first()
    await expect(first).toContainText(DEBTOR)
    // The dot stops at the line break, so this is the rest of the line after the first ￥.
    const listed = cents(/￥(.*)/.exec(await first.innerText())![1]!)
    await first.getByRole('button', { name: DEBTOR }).tap()
    // The third value is the balance that remains; once it has an amount, all three are read
    // together.
    await expect(balance.nth(2)).toContainText('￥')
    const [added, taken, left] = (await balance.allInnerTexts()).map(cents)
    // What was added less what was taken must be what is left, and that must equal the amount in
    // the list.
    expect(added! - taken!).toBe(left)
    expect(left).toBe(listed)
    return left!
  }
  const before = await openLargest()

  await openPage(page, '/pages/functions/collect/collectionBillList')
  await button(page, '筛选').tap()
  await page.getByRole('textbox', { name: '客户名称' }).last().tap()
  await page.getByPlaceholder('请输入客户名称').fill(DEBTOR)
  await page.keyboard.press('Enter')
  await onTop(page).getByRole('article').getByText(DEBTOR).tap()
  await button(page, '确定').tap()
  await page.getByRole('checkbox', { name: billNo }).tap()
  await page.getByRole('textbox', { name: '本次结算金额' }).last().fill('100')
  await button(page, '确定').tap()
  await button(page, '提交').tap()
  await agree(page, '你确定要提交么？', '提交')
  // 900000 less the 100 just collected.
  await expect(onTop(page).getByText('待结算金额 899900')).toBeVisible()

  // Amounts are in cents here, so 100_00 is 100. The call also leaves the statement open, where
  // the collection is looked for next.
  expect(before - (await openLargest())).toBe(100_00)
  await onTop(page)
    .getByRole('button', { name: /收款单.*￥-100/ })
    .first()
    .tap()
  await expect(page.getByText('收款单据明细')).toBeVisible()
})

test('what is not known is neither a 0 nor told to who may not see it', async ({ page, company }) => {
  await company.signIn(page, 'keeper')
  // Keeps the permission unknown for a while: in that time the costs must be masked, not shown.
  await company.control({ path: 'getUserAllowCostPrice', delay: 3000 })
  await openPage(page, '/pages/report/purchaseReport?type=1&title=采购管理')
  await expect(page.getByRole('definition').nth(1)).toHaveText('**')
  // With rows on the page, the missing ￥ is due to the permission and not to an empty report.
  await expect(page.getByRole('article').first()).toBeVisible()
  await expect(page.getByText('￥')).toHaveCount(0)

  await company.signIn(page, 'boss')
  // Enough failures for every report in the loop, so none of them gets a total by a repeated
  // request.
  await company.control({ path: 'Sum.html', code: 'B0001', message: '统计服务繁忙', times: 100 })
  for (const report of REPORTS) {
    await openPage(page, `/pages/report/${report}`)
    await expect(onTop(page).getByText('合计加载失败')).toBeVisible()
    // A total that failed must not pass for a 0, so no digit may stand where the figures belong.
    await expect(onTop(page).locator('dd, [aria-pressed]').filter({ hasText: /\d/ })).toHaveCount(0)
  }
  // Lifts the fault, so that the retry can succeed.
  await company.control({ mended: true })
  await button(page, '点击重试').tap()
  await expect(onTop(page).getByRole('definition').nth(1)).toContainText('￥')
})

/*
 * Takes money from shops in a browser, and checks it on the page and in the saved bills that
 * `company.control` returns. Helpers fill in an advance by brand, submit it and strike it. Where a
 * test needs certain settings or debts, it makes them before it signs in. Balances and profits
 * that depend on earlier business are read from the page first, and what follows is compared with
 * them instead of with fixed sums.
 */
import type { Page } from '@playwright/test'
import type { Bill } from '../demo/company/book.ts'
import { agree, button, inTown, openVisit, OTHER_SHOP, SHOP } from './bill.ts'
import { expect, openPage, test } from './company.ts'

test.use(inTown)

/**
 * Takes the last match, because Playwright refuses to act on a locator that finds several
 * elements.
 */
const heading = (page: Page, name: string | RegExp) => page.getByRole('heading', { name }).last()
const field = (page: Page, label: string) => page.getByLabel(label, { exact: true }).last()

async function chooseUnit(page: Page, name: string) {
  await button(page, /结算单位/).tap()
  await page.getByPlaceholder('请输入客户名称').fill(name)
  await page.getByPlaceholder('请输入客户名称').press('Enter')
  await page.getByRole('article').getByText(name).tap()
  await expect(button(page, /结算单位/)).toContainText(name)
}

/** `amounts`: received and given on top, by brand. */
async function enterAdvance(page: Page, name: string, amounts: Record<string, [number, number]>) {
  await openPage(page, '/pages/functions/collect/advance')
  await chooseUnit(page, name)
  await button(page, /品牌/).tap()
  for (const brand of Object.keys(amounts)) await page.getByRole('checkbox', { name: brand }).tap()
  await button(page, '确定').tap()
  for (const [brand, [received, discount]] of Object.entries(amounts)) {
    await field(page, `本次实收${brand}`).fill(String(received))
    await field(page, `本次折扣${brand}`).fill(String(discount))
  }
}
async function submit(page: Page) {
  await button(page, '审核').tap()
  await agree(page, '确定要提交审核吗', '提交')
}
const strike = async (page: Page) => {
  await button(page, '更多').tap()
  await button(page, '红冲').tap()
  await agree(page, '此操作为红冲操作')
}

test('a unit pays in advance for two brands, and gets back only what is not used', async ({
  page,
  company,
}) => {
  test.slow()
  await company.control({ settings: { isSettlementCustomer: 'Y' } })
  await company.control({ debt: 250, customerName: SHOP })
  await company.signIn(page, 'boss')
  await enterAdvance(page, SHOP, { 综合品牌: [300, 0], 雪山: [180, 20] })
  // 300 + 0 and 180 + 20 make 500. The discount of 20 isn't paid, so the two accounts below share
  // 480: 100 and 380.
  await expect(page.getByText('本次收款合计金额')).toContainText('￥500')
  await button(page, '组合支付').tap()
  await field(page, '收款￥农商银行对公账户').fill('100')
  await field(page, '收款￥现金').fill('380')
  await button(page, '确定').tap()
  await submit(page)

  await expect(heading(page, '明细')).toBeVisible()
  await expect(page.getByText('农商银行对公账户￥100').last()).toBeVisible()
  await expect(page.getByRole('article').last()).toHaveText(/雪山.*￥180.*￥20.*￥200/)
  const advance = (await company.control<Bill[]>({ savedBills: 'SKJ' })).at(-1)!

  await openPage(page, '/pages/functions/collect/arrears')
  await chooseUnit(page, SHOP)
  await button(page, '添加单据').tap()
  await page.getByRole('checkbox').last().tap()
  await button(page, '确定').tap()
  await button(page, '金额明细').tap()
  await company.control({ path: 'selectCustomerBalanceMobile', delay: 500 })
  await field(page, '预收合计').fill('50')
  await submit(page)
  await expect(heading(page, '明细')).toBeVisible()

  const showAdvance = () => openPage(page, `/pages/functions/collect/advanceDetails?billNo=${advance.billNo}`)
  await showAdvance()
  await strike(page)
  // Refused while a receipt has used 50 of the advance. Going back leads to that receipt, which
  // has to be struck first; then the advance can be struck too.
  await expect(page.getByRole('status')).toContainText('已使用')
  await button(page, '返回').tap()
  await strike(page)
  await expect(page.getByText('已红冲')).toBeVisible()
  await showAdvance()
  await strike(page)
  await expect(page.getByText('已红冲').last()).toBeVisible()
})

test('an advance whose answer is lost is not taken twice unasked', async ({ page, company }) => {
  await company.control({ settings: { isSettlementCustomer: 'Y' } })
  await company.signIn(page, 'boss')
  await enterAdvance(page, OTHER_SHOP, { 综合品牌: [60, 0] })
  const balance = page.getByText(/^预收:/)
  // Without the g flag only the leading label and currency sign go, so a decimal point stays:
  // 预收:￥12.5 gives 12.5.
  const before = Number((await balance.innerText()).replace(/\D+/, ''))
  await company.control({ path: 'payPreAmtMobile', isLost: true })
  await submit(page)
  await agree(page, '提交结果未知')
  // The balance rose by 60 although no answer came, so the advance was saved. Rounding and turning
  // back into a number drops float noise and trailing zeros: 72.50 is looked for as 72.5.
  await expect(balance).toHaveText(`预收:￥${Number((before + 60).toFixed(2))}`)
  await expect(page.getByText('当前余额')).toContainText(`￥${Number((before + 60).toFixed(2))}`)
  await button(page, '审核').tap()
  await agree(page, `${OTHER_SHOP} ￥60`, '取消')
  // Nor when the form was closed.
  await button(page, '返回').tap()
  await enterAdvance(page, OTHER_SHOP, { 综合品牌: [60, 0] })
  await button(page, '审核').tap()
  await agree(page, `可能已经保存：${OTHER_SHOP} ￥60`, '取消')
})

test('where bills are not matched, a sum pays them one after the other', async ({ page, company }) => {
  test.slow()
  await company.control({ settings: { isStrikePerOrder: 'N' } })
  // Two debts, so that one sum has more than one bill to clear; the clearings are counted at the
  // end.
  for (const debt of [120, 250]) await company.control({ debt, customerName: SHOP })
  await company.signIn(page, 'sales')
  await openVisit(page)

  await button(page, '收欠款').tap()
  await expect(heading(page, '欠款结余')).toBeVisible()
  // Makes the balance request fail, so that the page has to offer a retry and recover by it.
  await company.control({ path: 'selectCustomerBalance', code: 'B0001' })
  await button(page, /品牌/).tap()
  await page.getByText('综合品牌').tap()
  await button(page, '点击重试').tap()
  const balance = Number((await page.getByText(/^\d[\d.]*元$/).innerText()).replace('元', ''))
  // One more than is owed is refused; the balance itself is the most that may be paid.
  await field(page, '实收').fill(String(balance + 1))
  await button(page, '确认').tap()
  await expect(page.getByRole('status')).toHaveText('合计金额不能超过欠款余额')
  await field(page, '实收').fill(String(balance))
  await button(page, '确认').tap()
  await agree(page, '你确定要提交么', '提交')
  await expect(button(page, '签退')).toBeVisible()
  const [receipt] = (await company.control<Bill[]>({ savedBills: 'SKD' })).slice(-1)
  expect(receipt).toMatchObject({ totalAmt: balance, visitNo: expect.stringMatching(/^DXD/) })
  expect(receipt!.clearings.length).toBeGreaterThan(1)
})

test('where nothing is kept by brand, an advance is one sum over two accounts', async ({ page, company }) => {
  // The usual account isn't among those that can be chosen.
  await company.control({ settings: { brandArrear: 'N', isDefaultCollectionMethod: '4711' } })
  await company.signIn(page, 'sales')
  await openPage(page, '/pages/functions/advance/advanceDetail')
  await expect(button(page, /品牌/)).toHaveCount(0)
  await expect(page.getByText('经手人')).toHaveCount(0)
  await button(page, /客户/).tap()
  await page.getByRole('article').getByText(OTHER_SHOP).tap()
  await field(page, '优惠').fill('0.5')
  // The third decimal is cut, not rounded: the advance is saved with 10 paid, where rounding would
  // give 10.01. With the discount of 0.5 that makes 10.5.
  await field(page, '实收').fill('10.009')
  await expect(page.getByText('本次预收')).toContainText('￥10.5')

  await button(page, '支付方式').tap()
  // Nothing in cash leaves the whole 10 unassigned, so a second way to pay has to be chosen.
  await field(page, '现金').fill('0')
  await button(page, '确定').tap()
  await expect(page.getByRole('status')).toHaveText('请选择支付方式')
  await button(page, /^请选择$/).tap()
  await button(page, '微信').tap()
  await button(page, '确定').tap()
  await expect(page.getByText('现金：0元，微信：10元')).toBeVisible()
  await button(page, '支付方式').tap()
  await expect(field(page, '现金')).toHaveValue('0')
  // The second account takes the rest: 10 beside 0 in cash, 6 beside 4.
  await field(page, '现金').fill('4')
  await button(page, '确定').tap()
  await expect(page.getByText('现金：4元，微信：6元')).toBeVisible()
  await button(page, '提交').tap()
  await agree(page, '你确定要提交么', '提交')
  await expect(page.getByRole('status')).toHaveText('提交成功')
  const [advance] = (await company.control<Bill[]>({ savedBills: 'SKD' })).slice(-1)
  expect(advance).toMatchObject({ payType: 'A', totalAmt: 10.5, payAmt: 10, discountAmt: 0.5 })
})

test('the owner sees what his profit is made of, and leaves a fee out', async ({ page, company }) => {
  await company.signIn(page, 'boss')
  await button(page, '按月').tap()
  // Today more is being sold every minute.
  const lastYear = new Date().getFullYear() - 1
  await button(page, /^\d{4}-\d\d$/).tap()
  await page.getByRole('button', { name: String(lastYear), exact: true }).tap()
  await button(page, '确认').tap()
  // Waited for, so that the figures are read only after the month has changed to last year's.
  const month = button(page, new RegExp(`^${lastYear}-\\d\\d$`))
  await expect(month).toBeVisible()
  const beginDate = `${await month.innerText()}-01`
  const figure = button(page, /^净利/)
  await expect(figure).toContainText('较上月')
  // Strips the currency sign and any separators but keeps a minus, since a month may end in a
  // loss.
  const before = Number((await figure.getByText('￥').first().innerText()).replace(/[^\d.-]/g, ''))
  await figure.tap()
  const total = page.getByText('利润合计').locator('..').getByRole('strong')
  await expect(total).toHaveText(before.toFixed(2))
  const endDate = await button(page, /^\d{4}-\d\d-\d\d$/).innerText()
  await button(page, /^费用$/).tap()
  const fee = page.getByRole('switch', { name: '人员费用' })
  // Two elements up is the row that holds both switch and amount; the amount is the last number in
  // its text.
  const row = fee.locator('../..')
  const amount = Number(/([\d.]+)\s*$/.exec(await row.innerText())![1])
  await fee.tap()
  // Leaving a cost out raises the profit by its amount: 1000.00 with a fee of 200.00 becomes
  // 1200.00.
  await expect(total).toHaveText((before + amount).toFixed(2))

  // After a new sign-in the page is opened directly by its dates, and the fee is still left out.
  await company.signIn(page, 'boss')
  await openPage(page, `/pages/functions/businessProfit?beginDate=${beginDate}&endDate=${endDate}`)
  await expect(total).toHaveText((before + amount).toFixed(2))
})

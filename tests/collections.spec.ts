/*
 * Walks through the collecting of debts in the browser. A salesman collects from one shop, on a
 * visit or from a list, and the boss settles for a unit that pays for several shops. The tests
 * about money first make their debts through company.control, so the amounts they expect follow
 * from the numbers typed in them. Bills are picked by the numbers that buy returns, and sums are
 * checked on the screen, twice against the debt read before. For lost or refused answers, a fault
 * is laid on a server path before the tap that runs into it.
 */
import type { Page } from '@playwright/test'
import { agree, button, openVisit, SHOP } from './bill.ts'
import { expect, openPage, test, type Company } from './company.ts'

/** Near the shop. */
test.use({ permissions: ['geolocation'], geolocation: { latitude: 24.4783, longitude: 118.0835 } })

/** One of them pays for both. */
const PAYER = '集美聚友餐饮店'
const OTHER = '海沧鑫旺达餐饮店（沧林路店）'

/**
 * The answer is the number of the new bill; tick, findBill and the fields named after a bill need
 * it.
 */
const buy = (company: Company, debt: number, customerName = SHOP) =>
  company.control<string>({ debt, customerName })
/**
 * Several fields can share a name, and the last one is taken: with two bills ticked, "本次结算金额" is
 * that of the second bill.
 */
const field = (page: Page, name: string) => page.getByRole('textbox', { name }).last()
const tick = (page: Page, billNo: string) => page.getByRole('checkbox', { name: billNo }).tap()
/**
 * Cuts the number out of the text, so "￥300.5 欠款" gives 300.5. A sum with thousands separators
 * would not match the name, and the button would not be found.
 */
const debtShown = async (page: Page) =>
  Number(/[\d.]+/.exec(await button(page, /^￥[\d.]+ 欠款/).innerText())![0])

/** From the work-bench: the customer is asked for first. */
async function listDebts(page: Page) {
  await openPage(page, '/pages/functions/collect/collectionBillList')
  await button(page, '筛选').tap()
  await field(page, '客户名称').tap()
  await page.getByRole('article').getByText(SHOP).tap()
  await button(page, '确定').tap()
}

async function chooseUnit(page: Page) {
  await openPage(page, '/pages/functions/collect/arrears')
  await button(page, /结算单位/).tap()
  await page.getByPlaceholder('请输入客户名称、手机号').fill(PAYER)
  await page.keyboard.press('Enter')
  await page.getByRole('article').getByText(PAYER).tap()
}

/** By its number, as the latest ones stand far down. */
async function findBill(page: Page, billNo: string) {
  await button(page, /筛选/).tap()
  await page.getByRole('button', { name: '单号', exact: true }).tap()
  await page.getByRole('textbox').last().fill(billNo)
  // The number is typed in a dialog on top of the filter, so its button is pressed first and that
  // of the filter after it.
  await page.getByRole('dialog').last().getByRole('button', { name: '确定' }).tap()
  // The page has one of its own, further down.
  await page.getByRole('button', { name: '确定' }).first().tap()
  await tick(page, billNo)
}

test('on a visit two bills are collected, one in part, with a discount and over two accounts', async ({
  page,
  company,
}) => {
  test.slow()
  const [whole, part] = [await buy(company, 100), await buy(company, 200.5)]
  await company.signIn(page, 'sales')
  await openVisit(page)
  const before = await debtShown(page)

  await button(page, '收欠款').tap()
  await tick(page, whole)
  await tick(page, part)
  // The third decimal is cut, not rounded: 50.129 counts as 50.12, and the 100 of the other bill
  // makes it 150.12.
  await field(page, '本次结算金额').fill('50.129')
  await expect(page.getByText('选中2条，合计：￥150.12')).toBeVisible()
  await button(page, '确定').tap()

  // 150.12 less a discount of 5.12 leaves 145 to be paid. The bank account takes 45, and the other
  // 100 stay in cash without being typed.
  await field(page, '优惠金额').fill('5.12')
  await button(page, '支付方式').tap()
  await button(page, '请选择').tap()
  await button(page, '农商银行对公账户').tap()
  await field(page, '农商银行对公账户').fill('45')
  await button(page, '确定').tap()
  await expect(page.getByText('详情：现金：100元，农商银行对公账户：45元')).toBeVisible()
  await button(page, '提交').tap()
  await agree(page, '你确定要提交么？', '提交')
  // The discount settles debt just as money does: 300.5 - 150.12 = 150.38, all of it on the second
  // bill.
  await expect(page.getByText('待结算金额 150.38')).toBeVisible()
  await page.goBack()
  // The former debt may still stand there right after going back, so it is read until it fits.
  // Subtracting decimals can leave tiny remainders, hence no exact comparison.
  await expect.poll(() => debtShown(page)).toBeCloseTo(before - 150.12)

  // The order of the list matters: its last bill is taken for the one just submitted.
  const saved = (await company.control<{ billNo: string }[]>({ savedBills: 'SKD' })).at(-1)!.billNo
  await openPage(page, '/pages/report/visitBillDetail?type=1&billType=SKD')
  await expect(page.getByText(saved)).toBeVisible()
  await page.getByText(saved).tap()
  await page.getByText('收款单据明细').tap()
  // The totals above would be the same if the two amounts were swapped between the bills; this
  // line tells them apart.
  await expect(page.getByRole('article').filter({ hasText: part })).toContainText('￥50.12')
})

test('a unit pays for its shops with money, an advance and a discount, and gets it all back', async ({
  page,
  company,
}) => {
  test.slow()
  await company.control({ settings: { isSettlementCustomer: 'Y' } })
  const bills = [await buy(company, 100, PAYER), await buy(company, 200, OTHER)] as const
  await company.control({ advance: 50, customerName: OTHER })
  await company.signIn(page, 'boss')
  await chooseUnit(page)
  // Read when both debts exist but nothing is paid, so the reversal at the end has to bring back
  // this very text.
  const before = await page.getByText(/^欠款:￥\d/).innerText()
  await button(page, '添加单据').tap()
  for (const billNo of bills) await findBill(page, billNo)
  await button(page, /^确定/).tap()

  await button(page, '金额明细').tap()
  await field(page, `折扣分摊${bills[0]}`).fill('20')
  await field(page, '预收合计').fill('50')
  // Moves the focus out of the field with the advance, so that its 50 is taken over before the
  // check.
  await field(page, `折扣分摊${bills[1]}`).focus()
  await expect(page.getByText('综合品牌: ￥50')).toBeVisible()
  await button(page, '组合支付').tap()
  await field(page, '收款￥农商银行对公账户').fill('7')
  // The waiting starts before the tap, or a quick request could pass unseen. The reset reads the
  // accounts anew, and the 7 has to become 0.
  const accounts = page.waitForRequest(/selectAccountType/)
  await button(page, '还原默认').tap()
  await accounts
  await expect(field(page, '收款￥农商银行对公账户')).toHaveValue('0')
  // 300 less a discount of 20 and an advance of 50 leaves 230, which stands in cash by default.
  // Another 100 on the bank account makes 330, so -100 is left to share out and cash falls to 130.
  await field(page, '收款￥农商银行对公账户').fill('100')
  await button(page, '确定').tap()
  await agree(page, '还有-100元实收待分配，是否分配到现金支付方式并提交')
  await expect(page.getByText('现金: ￥130')).toBeVisible()
  await button(page, '审核').tap()
  await agree(page, '确定要提交审核吗？', '提交')

  await expect(page.getByRole('heading', { name: '明细' })).toBeVisible()
  for (const text of ['预收合计:￥50', '实收合计:￥230', '折扣金额:￥20', '现金￥130'])
    await expect(page.getByText(text)).toBeVisible()
  await button(page, '更多').tap()
  await button(page, '红冲').tap()
  await agree(page, '此操作为红冲操作, 是否继续?')
  await expect(page.getByText('已红冲')).toBeVisible()
  // The bill was settled with money and an advance together, and both are undone: the full 200 is
  // open again.
  await expect(page.getByRole('article').filter({ hasText: bills[1] })).toContainText('待结算:￥200')
  await page.goBack()
  await chooseUnit(page)
  await expect(page.getByText(before)).toBeVisible()
})

test('an advance that is more than the bill is dropped before the eyes of the user', async ({
  page,
  company,
}) => {
  const billNo = await buy(company, 100, PAYER)
  await company.control({ advance: 500, customerName: PAYER })
  await company.signIn(page, 'boss')
  await chooseUnit(page)
  await button(page, '添加单据').tap()
  await findBill(page, billNo)
  await button(page, /^确定/).tap()
  await button(page, '金额明细').tap()
  // 150 is covered by the advance of 500 but is more than the bill of 100. The first tap on 审核
  // drops it and says so instead of submitting, and the whole 100 is then due in cash.
  await field(page, '预收合计').fill('150')
  await button(page, '审核').tap()
  await expect(page.getByRole('status')).toHaveText('金额有变化，请核对后再提交')
  await expect(page.getByText('现金: ￥100').or(page.getByText('实收合计： 100元'))).toBeVisible()
  // The tap is repeated until the question appears, with half a second for it in each round, so a
  // single tap without effect does not fail the test.
  await expect(async () => {
    await button(page, '审核').tap()
    await expect(page.getByText('确定要提交审核吗？')).toBeVisible({ timeout: 500 })
  }).toPass()
})

test('who has come to collect a debt can leave without naming a customer', async ({ page, company }) => {
  await company.signIn(page, 'boss')
  const route = '/pages/functions/collect/collectionBillList'
  const drawer = page.getByRole('dialog', { name: '筛选' })
  const beside = { x: 20, y: 400 }
  const arrow = { x: 24, y: 24 }
  // A touch by coordinates hits whatever lies on top there, so the second round also fails if some
  // layer still covers the arrow.
  for (const leave of [() => page.goBack(), () => page.touchscreen.tap(arrow.x, arrow.y)]) {
    // The list is handed a customer without any data, and has to open the filter drawer by itself.
    await page.evaluate(`navigateTo('${route}').then((list) => list.emit('customerInfo', {}))`)
    await expect(drawer).toBeVisible()
    // The former page must be out of the way first, as the next touch goes to a point and not to
    // an element.
    await expect(page.locator('[data-route]:visible')).toHaveCount(1)
    await page.touchscreen.tap(beside.x, beside.y)
    await agree(page, '请先选择客户')
    await expect(page.getByText('请先选择客户')).toBeHidden()
    await leave()
    await expect(page.getByRole('navigation').first()).toBeVisible()
    await expect(drawer).toHaveCount(0)
  }
})

test('money is matched with bills as far as it goes', async ({ page, company }) => {
  test.slow()
  await buy(company, 300, PAYER)
  await company.signIn(page, 'boss')
  await chooseUnit(page)
  await page.getByRole('radio', { name: '自动匹配单据' }).tap()
  await field(page, '实收合计').fill('250')
  await button(page, '匹配单据').tap()
  await expect(button(page, /^已匹配\d+条单据/)).toBeVisible()
  const settled = page.getByLabel(/^本次结算/)
  // The money may be spread over several bills, so their sum counts and not a single field.
  const sum = async () => {
    const values = await settled.evaluateAll((fields) =>
      fields.map((each) => Number((each as HTMLInputElement).value)),
    )
    return values.reduce((all, value) => all + value)
  }
  expect(await sum()).toBe(250)

  // One more bill gets nothing, and has to go.
  const more = await buy(company, 70, OTHER)
  await button(page, /^已匹配/).tap()
  await findBill(page, more)
  await button(page, /^确定/).tap()
  await expect(field(page, `本次结算${more}`)).toHaveValue('0')
  await button(page, '审核').tap()
  await expect(page.getByRole('status')).toHaveText('请手动删除本次结算为0的单据')

  // What a unit pays above its debts is a discount below 0, which is shared out by hand.
  await button(page, '金额明细').tap()
  await field(page, '折扣金额').fill('-1')
  await field(page, `折扣分摊${more}`).fill('-1')
  // While the share is being typed it does not count yet: -1 - 0 = -1. Leaving the field takes it
  // over, the difference becomes 0 and its line goes.
  await expect(page.getByText('折扣差额:-1')).toBeVisible()
  await field(page, '折扣金额').focus()
  await expect(page.getByText('折扣差额')).toBeHidden()
})

test('what a unit has paid is not settled again after a lost answer', async ({ page, company }) => {
  test.slow()
  // Units that owe something are offered.
  await buy(company, 100, PAYER)
  const billNo = await buy(company, 100, OTHER)
  await company.signIn(page, 'boss')
  await chooseUnit(page)
  await button(page, '添加单据').tap()
  await findBill(page, billNo)
  await button(page, /^确定/).tap()
  await field(page, `本次结算${billNo}`).fill('40')
  // The payment is carried out and only its answer is lost. As the reading of the bills fails too,
  // the page goes on showing 100 although 60 is left.
  await company.control({ path: 'updateArrearsMobile', isLost: true })
  await company.control({ path: 'selectArrearsAllListMobile', code: 'B1' })
  await button(page, '审核').tap()
  await agree(page, '确定要提交审核吗？', '提交')
  await agree(page, '提交结果未知')
  await expect(page.getByText('待结算: ￥100')).toBeVisible()

  // Until the bills could be read, nothing goes.
  await button(page, '审核').tap()
  // 100 - 40 = 60: this tap read the bills instead of submitting. The typed 40 is set to 0, so
  // that it cannot go a second time.
  await expect(page.getByText('待结算: ￥60')).toBeVisible()
  await expect(field(page, `本次结算${billNo}`)).toHaveValue('0')

  // A colleague may have collected it meanwhile: after a refusal the bills are read anew, too.
  await field(page, `本次结算${billNo}`).fill('60')
  await company.control({ path: 'updateArrearsMobile', code: 'B1' })
  await button(page, '审核').tap()
  const isRead = page.waitForRequest(/selectArrearsAllListMobile/)
  // The lost answer is still remembered although the bills have been read since, so this question
  // comes before the usual one.
  await agree(page, '上一次提交没有收到结果', '再次提交')
  await agree(page, '确定要提交审核吗？', '提交')
  await isRead
})

test('after a lost answer the list shows what was paid, and the user is asked before it goes again', async ({
  page,
  company,
}) => {
  test.slow()
  const billNo = await buy(company, 100)
  await company.signIn(page, 'sales')
  await listDebts(page)
  await tick(page, billNo)
  // A locator is looked up anew at each use, so this one serves before the submit and again after
  // going back.
  const open = page.locator('article').filter({ hasText: billNo })
  await open.getByLabel('本次结算金额').fill('40')
  await button(page, '确定').tap()
  await company.control({ path: 'addAndRecordPayInfoForMobile', isLost: true })
  await button(page, '提交').tap()
  await agree(page, '你确定要提交么？', '提交')
  await agree(page, '提交结果未知')
  await button(page, '提交').tap()
  // Cancelling must send nothing: had the 40 gone twice, the list would show 20 at the end and not
  // 60.
  await agree(page, '上一次提交没有收到结果', '取消')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.goBack()
  await expect(open).toContainText('待结算金额 60')
})

/*
 * Takes bills through settlement in the browser and compares what the app tells its user with what
 * the company has booked. company.control sets the scene on the server's side, such as balances,
 * settings, delays and refusals, and has to run before the tap that is to meet it. savedBills
 * reads the books back, newest bill last. Where the app is killed, the test goes on with the page
 * that killApp returns, since an unfinished bill has to outlive the old one.
 */
import type { Page } from '@playwright/test'
import type { CompositeBill } from '../demo/company/book.ts'
import {
  agree,
  boxButton,
  button,
  chooseCustomer,
  findGoods,
  inTown,
  killApp,
  openBill,
  settle,
  SHOP,
  startBill,
  takeGoods,
  WATER,
} from './bill.ts'
import { expect, openPage, test, type Company } from './company.ts'

test.use(inTown)
// Without rights for each menu nothing is printed after a save.
test.beforeEach(({ company }) => company.control({ settings: { enterpriseVersion: 99 } }))

const MILK = '鲜语家庭装纯牛奶 脱脂 250ml'

/** Where no display materials are managed, sales and returns can be settled apart. */
const IN_HALVES = { isSynthesizePaymentType: 'A', isMaterialManage: 'N' }

/**
 * One entry may hold several bills: a sale and its return are saved together, the sale first.
 */
const savedBills = (company: Company) => company.control<CompositeBill[]>({ savedBills: true })
const field = (page: Page, name: string) => page.getByRole('textbox', { name })

test('a sale, a gift and a return are paid in cash and from a balance, and change the books', async ({
  page,
  company,
}) => {
  await company.control({ advance: 30, customerName: SHOP })
  await company.signIn(page, 'sales')
  await openBill(page)
  await chooseCustomer(page)
  const milk = await findGoods(page, MILK)
  // Splits the stock into full boxes and the remainder: "12箱3盒" gives "12" and "3盒". The leading
  // comma skips the whole match. Both parts are needed again after the sale.
  const [, boxes, rest] = /(\d+)箱(\S+)/.exec(await milk.innerText())!
  await milk.getByRole('checkbox').tap()
  await boxButton(milk).tap()

  const editor = page.getByRole('dialog')
  const unit = editor.getByRole('button', { name: '盒', exact: true })
  // Locators are looked up anew at each use, so unit and quantity serve the sale tab first and the
  // return tab afterwards.
  const quantity = editor.getByRole('textbox', { name: '盒数量' })
  // 赠品 comes before the unit, so that the two packs become a line of their own for nothing beside
  // the case that is paid for.
  await editor.getByRole('button', { name: '赠品' }).tap()
  await unit.tap()
  await quantity.fill('2')
  await editor.getByRole('tab', { name: '退货' }).tap()
  await editor.getByRole('button', { name: '过期' }).tap()
  await unit.tap()
  await quantity.fill('2')
  await editor.getByRole('button', { name: '确定' }).tap()
  await takeGoods(page)

  await settle(page)
  // A case for 70, and two packs back at 3.13.
  await expect(page.getByText('应收金额')).toContainText('63.74元')
  const balance = page.getByRole('paragraph').filter({ hasText: '欠款: ' })
  // Read before anything is paid, as the last check expects exactly 30 less than this.
  const advance = Number(/预收：([\d.]+)/.exec(await balance.innerText())![1])
  await button(page, '现款').tap()
  // The two ways of paying have to make up the whole amount: 70 - 6.26 = 63.74, of which 30 comes
  // from the balance and 33.74 in cash.
  await field(page, '使用预收').fill('30')
  await field(page, '现款').fill('33.74')
  await button(page, '结账').tap()
  await button(page, '提交').tap()
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()

  const [sale, back] = (await savedBills(company)).at(-1)!.bills
  // Money taken from the balance is booked with a minus. toMatchObject ignores fields that aren't
  // named, but the lines must match in number and order, so a stray third line would fail.
  expect(sale).toMatchObject({
    billType: 'XSD',
    lines: [
      { isLargess: 'Z', salUnitQty: 1, totalAmt: 70 },
      { isLargess: 'L', invUnitQty: 2, totalAmt: 0 },
    ],
    payAmt: 33.74,
    prePayAmt: -30,
  })
  expect(back).toMatchObject({
    billType: 'XST',
    lines: [{ causeDesc: '过期', invUnitQty: 2, totalAmt: 6.26 }],
  })

  await chooseCustomer(page)
  await findGoods(page, MILK)
  // One case was sold. The two packs given away and the two that came back cancel out, so the
  // remainder has to read as before.
  await expect(milk).toContainText(`${Number(boxes) - 1}箱${rest}`)
  await milk.getByRole('checkbox').tap()
  await takeGoods(page)
  await settle(page)
  await expect(balance).toContainText(`预收：${Number((advance - 30).toFixed(2))}元`)
})

test('an impatient user saves his bill once, and it never comes back', async ({ page, company }) => {
  await company.signIn(page, 'sales', { isRemembered: true })
  // The books may already hold bills, so the tests count what is added and not the total.
  const before = (await savedBills(company)).length
  await startBill(page)
  await settle(page)
  // The delay keeps the save under way while the second tap and the step back happen. With a quick
  // answer neither would meet an open request.
  await company.control({ path: 'saleRecordSave', delay: 500 })
  // The wait begins before the taps, or a request that leaves at once would be missed.
  const sent = page.waitForRequest('**/saleRecordSave')
  await button(page, '结账').dblclick()
  await expect(page.getByRole('dialog')).toHaveCount(1)
  await button(page, '提交').dblclick()
  await sent
  // Going back in the middle of a save must neither stop it nor hide its outcome: the success
  // message is still expected.
  await page.goBack()
  await expect(page.getByRole('status')).toHaveText('提交成功')
  await expect(page.getByText('附件选择')).toBeVisible()
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()
  expect(await savedBills(company)).toHaveLength(before + 1)

  // A bill that was saved must also be gone from what the phone keeps, so the app is killed and
  // the same customer chosen again.
  const reopened = await killApp(page, company)
  await openBill(reopened)
  await chooseCustomer(reopened)
  await expect(reopened.getByText('您还未添加任何商品')).toBeVisible()
})

/** The bill is whole when the app is opened again, and what may have been saved isn't sent unasked. */
const ENDS = [
  { name: 'before it is sent', fault: {}, question: '你确定要提交么？', saved: 0 },
  { name: 'while the server saves it', fault: { delay: 3000 }, question: '可能已经保存', saved: 1 },
  { name: 'after its answer got lost', fault: { isLost: true }, question: '可能已经保存', saved: 1 },
]
for (const { name, fault, question, saved } of ENDS)
  test(`the app is killed with a bill in it, ${name}`, async ({ page, company }) => {
    await company.signIn(page, 'sales', { isRemembered: true })
    const before = (await savedBills(company)).length
    // Polls, because with a delay of 3000 ms the bill may reach the books only after the app was
    // killed.
    const checkSaved = () => expect.poll(async () => (await savedBills(company)).length).toBe(before + saved)
    await startBill(page)
    await settle(page)
    await button(page, '结账').tap()
    if (saved) {
      await company.control({ path: 'saleRecordSave', ...fault })
      const sent = page.waitForRequest('**/saleRecordSave')
      await button(page, '提交').tap()
      await sent
      // Only a lost answer is reported to the user. In the delayed case the app has to die while
      // it is still waiting, so nothing is awaited here.
      if (fault.isLost) await expect(page.getByText('提交结果未知')).toBeVisible()
    }

    const reopened = await killApp(page, company)
    await checkSaved()
    await openBill(reopened)
    await expect(reopened.getByRole('article')).toContainText(WATER)
    await settle(reopened)
    await button(reopened, '结账').tap()
    await expect(reopened.getByRole('dialog')).toContainText(question)
    await button(reopened, '取消').tap()
    await expect(button(reopened, '结账')).toBeEnabled()
    // Counted a second time: neither opening the bill again nor cancelling the question may have
    // sent it.
    await checkSaved()
  })

test('a bill waits for its user with its lost answer, whoever uses the phone meanwhile', async ({
  page,
  company,
}) => {
  test.slow()
  await company.signIn(page, 'sales', { isRemembered: true })
  await startBill(page)
  await settle(page)
  await company.control({ path: 'saleRecordSave', isLost: true })
  await button(page, '结账').tap()
  await button(page, '提交').tap()
  await expect(page.getByText('提交结果未知')).toBeVisible()
  // From here on page is the reopened app; the old page is of no more use.
  page = await killApp(page, company)
  await openPage(page, '/pages/set/my')
  await button(page, '退出登录').tap()
  await agree(page, '你确定要退出登录么？')
  await page.getByPlaceholder('请输入用户名').waitFor()

  await company.signIn(page, 'boss')
  await openBill(page)
  await chooseCustomer(page)
  // The boss chooses a customer on the same phone and must find an empty bill: what is kept
  // belongs to the user who wrote it.
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()

  await company.signIn(page, 'sales')
  await openBill(page)
  await chooseCustomer(page)
  await expect(page.getByRole('article')).toContainText(WATER)
  await settle(page)
  await button(page, '结账').tap()
  // The warning has to survive the killed app and two changes of user, or the salesman could save
  // the same bill twice without knowing.
  await expect(page.getByRole('dialog')).toContainText('可能已经保存')
})

test('a refused bill stays as it is until it can be saved', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  await startBill(page)
  const line = page.getByRole('article')
  await line.getByRole('heading').tap()
  // 999 cases at 40 make 39960, and the discount of 60 leaves the 39900 that is checked after each
  // refusal. So large a bill exceeds both the credit and the stock.
  await field(page, '箱数量').fill('999')
  await settle(page)
  await field(page, '优惠金额').fill('60')
  await button(page, '备注').tap()
  await field(page, '添加备注').fill('放门口')
  await button(page, '确定').tap()

  // The way of paying decides which refusal comes first: on credit it is the limit, in cash the
  // stock. After either, amount and remark must stand as they were.
  for (const [way, refusal] of [
    ['挂账', '超出信用额度'],
    ['现款', '库存不足'],
  ] as const) {
    await button(page, way).tap()
    await button(page, '结账').tap()
    await expect(page.getByText('你确定要提交么？')).toBeVisible()
    await button(page, '提交').tap()
    await expect(page.getByRole('status')).toContainText(refusal)
    await expect(page.getByText('金额合计')).toContainText('39900元')
    await expect(button(page, '备注')).toHaveText('备注：放门口')
  }

  await page.goBack()
  await field(page, '箱数量').fill('1')
  await settle(page)
  await button(page, '现款').tap()
  // 30 in cash and 10 on credit share the 40 of a single case, and both parts must turn up in the
  // books.
  await field(page, '现款').fill('30')
  await field(page, '挂账金额').fill('10')
  // This refusal is expected once: the first round of the loop meets it, and the second sends the
  // same bill again and succeeds.
  await company.control({ path: 'saleRecordSave', code: 1, message: '正在盘点' })
  for (const answer of ['正在盘点', '提交成功']) {
    await button(page, '结账').tap()
    await button(page, '提交').tap()
    await expect(page.getByRole('status')).toHaveText(answer)
  }
  expect((await savedBills(company)).at(-1)!.bills[0]).toMatchObject({ payAmt: 30, arrearAmt: 10 })
})

test('sales and returns are settled one after the other, the sale with a code that the customer scans', async ({
  page,
  company,
}) => {
  await company.control({ settings: { ...IN_HALVES, isPayModular: 'Y' } })
  await company.signIn(page, 'sales')
  await startBill(page)
  await page.getByRole('tab', { name: '退货' }).tap()
  const water = await findGoods(page, WATER)
  await water.getByRole('checkbox').tap()
  await takeGoods(page)
  await settle(page)
  await expect(button(page, '销售应收')).toHaveText('销售应收(待结算)40元')
  await button(page, '现款').tap()
  await button(page, '结账').tap()
  // The clock has to be replaced before the bill is sent, so that the timer which asks for the
  // payment runs on it. Then runFor can pass nine seconds, time for three questions, without real
  // waiting.
  await page.clock.install({ time: new Date() })
  await button(page, '提交').tap()
  await expect(page.getByAltText('收款二维码')).toBeVisible()
  // The app asks every three seconds whether he has paid.
  await page.clock.runFor(9000)
  await expect(page.getByRole('status')).toHaveText('支付成功')
  await expect(button(page, '销售应收')).toHaveText('销售应收(已结算)40元')

  // The other part follows by itself.
  await expect(page.getByText('单据金额')).toContainText('￥1.8')
  await button(page, '结账').tap()
  // Not "再次提交": the first part had its answer.
  await button(page, /^提交$/).tap()
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()
  // The next bill begins anew.
  await expect(page.getByRole('tab', { name: '销售', selected: true })).toBeVisible()
  const { bills } = (await savedBills(company)).at(-1)!
  // Though settled one after the other, both parts end up in one entry: 40 received for the sale
  // and 1.8 paid out for the return.
  expect(bills).toMatchObject([{ payAmt: 40 }, { payAmt: -1.8 }])
})

test('returns that were not settled with their sale wait until they are', async ({ page, company }) => {
  await company.control({ settings: IN_HALVES })
  await company.signIn(page, 'sales', { isRemembered: true })
  await startBill(page)
  await page.getByRole('tab', { name: '退货' }).tap()
  await (await findGoods(page, WATER)).getByRole('checkbox').tap()
  await takeGoods(page)
  await settle(page)
  // All of the sale finds room on credit, though the goods that come back are of the same brand.
  await button(page, '挂账').tap()
  // Set off against the return, only 38.2 would show here.
  await expect(page.getByText('综合品牌: 40元')).toBeVisible()
  await button(page, '结账').tap()
  await button(page, '提交').tap()
  await expect(page.getByText('单据金额')).toContainText('￥1.8')
  // With the sale settled and the return still open, leaving has to raise a question. The test
  // stays, then kills the app, to see that the open part is also remembered without a proper way
  // out.
  await page.goBack()
  await expect(page.getByRole('dialog')).toContainText('退货应付￥1.8还没有结算')
  await button(page, '继续结算').tap()

  const reopened = await killApp(page, company)
  await openBill(reopened)
  await expect(reopened.getByRole('dialog')).toContainText(`${SHOP} 退货应付￥1.8还没有结算`)
  await button(reopened, '现在结算').tap()
  await expect(reopened.getByText('单据金额')).toContainText('￥1.8')
  // The sale must come back as settled, or its 40 could be charged a second time.
  await expect(button(reopened, '销售应收')).toContainText('已结算')
  await button(reopened, '现款').tap()
  await button(reopened, '结账').tap()
  await button(reopened, /^提交$/).tap()
  await expect(reopened.getByText('您还未添加任何商品')).toBeVisible()
  const { bills } = (await savedBills(company)).at(-1)!
  expect(bills).toMatchObject([{ arrearAmt: 40 }, { payAmt: -1.8 }])

  // Once both parts are settled, a new visit must find neither the old goods nor the reminder.
  await reopened.goBack()
  await openBill(reopened)
  await expect(reopened.getByText('您还未添加任何商品')).toBeVisible()
  await expect(reopened.getByRole('dialog')).toBeHidden()
})

test('money stays on the chosen account, and a refused way out leaves the code open', async ({
  page,
  company,
}) => {
  await company.control({ settings: { isPayModular: 'Y' } })
  await company.signIn(page, 'sales')
  await startBill(page)
  // The balance fails to load at first, and its retry button has to vanish once the second attempt
  // succeeds.
  await company.control({ path: 'selectSalPayBalanceByCustomerIDAPP', isLost: true })
  await settle(page)
  const again = page.getByText('客户余额加载失败').getByRole('button')
  await again.tap()
  await expect(again).toBeHidden()
  await button(page, '现款').tap()
  const account = button(page, '支付方式')
  await account.tap()
  await button(page, '微信').tap()
  // The discount changes the amount due from 40 to 35 after the account was chosen. Working it out
  // anew must not put another account in its place.
  await field(page, '优惠金额').fill('5')
  await expect(account).toContainText('微信')
  await button(page, '组合支付').tap()
  await field(page, '收款￥微信').fill('10')
  await button(page, '还原默认').tap()
  // The default is the full 35, not the 10 just typed.
  await expect(field(page, '收款￥微信')).toHaveValue('35')
  await button(page, '确定').tap()
  await account.tap()
  await button(page, '在线支付').first().tap()

  // Nobody pays before the end of this walk.
  await company.control({ path: 'GetOrderPayStatusServlet', times: 99, code: 'FAIL' })
  await button(page, '结账').tap()
  await button(page, '提交').tap()
  await expect(page.getByAltText('收款二维码')).toBeVisible()
  await button(page, '完成支付').tap()
  await expect(page.getByRole('status')).toHaveText('还没有收到付款，请稍后再试')

  // This browser can't share anything: the payment stays as it is.
  await button(page, '分享单据').tap()
  await expect(page.getByRole('status')).toHaveText('此浏览器不支持分享，请在手机上使用')
  // Armed only now, so that the refusal meets the first attempt to turn the payment into a debt.
  await company.control({ path: 'partRedStrickSynthesize', code: 'B0001', message: '超出信用额度' })
  await button(page, '支付遇到问题').tap()
  const wayOut = button(page, '我要转欠款')
  // The first round is refused, and the code must still be there to be paid. The second goes
  // through and leaves the loop before the checks that hold for a refusal.
  for (const isRefused of [true, false]) {
    await wayOut.tap()
    await button(page, /^确[定认]$/).tap()
    if (!isRefused) break
    await expect(page.getByRole('status')).toHaveText('超出信用额度')
    await expect(page.getByAltText('收款二维码')).toBeVisible()
  }
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()
  const [sale] = (await savedBills(company)).at(-1)!.bills
  // Nothing was paid, so the whole 35 is owed.
  expect(sale).toMatchObject({ totalAmt: 35, payAmt: 0, arrearAmt: 35 })
})

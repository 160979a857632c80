/*
 * Follows the salesman and the driver from shop to shop: signing in, filling the carts for sale,
 * return, exchange and owed goods, settling them together and printing. Helpers lead from the list
 * of shops to the settlement and wait for the state that the next step needs. The amounts are then
 * compared with the bills that the company has stored and with the stock on the cards. Two tests
 * kill the app midway, so they sign in with isRemembered and go on with the new page.
 */
import type { Page } from '@playwright/test'
import type { Bill } from '../demo/company/book.ts'
import { madeUpBluetooth } from '../demo/printer/bluetooth.ts'
import { agree, button, inTown, killApp, OTHER_SHOP, SHOP, WATER } from './bill.ts'
import { expect, openPage, test, type Company } from './company.ts'

test.use(inTown)
test.beforeEach(async ({ company, context }) => {
  // Put in place before the scripts of a page run, so the app finds the made-up printer from its
  // start. It holds for the context, not just for the first page.
  await context.addInitScript(madeUpBluetooth)
  // The shops lie all over the town.
  await company.control({ settings: { isAllowOffsetDistance: 'N' } })
})

/** Ordered goods at two meetings that it has still to get. */
const OWED_SHOP = '中华天天惠超市'

const top = (page: Page) => page.locator('[data-route]:visible')
const cards = (page: Page) => top(page).getByRole('article')
const field = (page: Page, name: string | RegExp) => top(page).getByRole('textbox', { name })
const tab = (page: Page, name: string) => top(page).getByRole('tab', { name }).tap()

async function openShop(page: Page, shop: string) {
  await openPage(page, 'pages/functions/signList')
  await top(page).getByPlaceholder('请输入客户名称、手机号').fill(shop)
  await expect(cards(page)).toHaveCount(1)
  await cards(page).getByText(shop).tap()
}

/** Signs in at a shop and opens the sale from the vehicle. */
async function visit(page: Page, shop: string) {
  await openShop(page, shop)
  await expect(page.getByRole('heading', { name: shop })).toBeVisible()
  await button(page, '签到').tap()
  const again = button(page, '继续')
  // Either a question or the finished sign-in follows, and both buttons can be there at once, so
  // first() keeps the wait from failing on two matches. isVisible on the next line does not wait,
  // which is why this must come before it.
  await again.or(button(page, '签退')).first().waitFor()
  if (await again.isVisible()) await again.tap()
  await expect(button(page, '签退')).toBeVisible()
  await sell(page)
}
async function sell(page: Page) {
  await button(page, '车销').tap()
  await expect(page.getByPlaceholder('请输入商品名称')).toBeVisible()
}

/** What the shop owes, as the settlement says. */
async function debt(page: Page) {
  // The pattern asks for a digit, so the text is read once the figure has come. A shop in credit
  // gives a negative number.
  const text = await top(page)
    .getByText(/欠款余额：-?\d/)
    .innerText()
  return Number(/欠款余额：(-?[\d.]+)/.exec(text)![1])
}

async function signOut(page: Page, shop: string) {
  await openShop(page, shop)
  await button(page, '签退').tap()
  await agree(page, '确定要签退吗？')
  await expect(page.getByRole('heading', { name: '客户列表' })).toBeVisible()
}

/** Finds a goods by its whole name. */
async function find(page: Page, name: string) {
  await page.getByPlaceholder('请输入商品名称').fill(name)
  await expect(cards(page)).toHaveCount(1)
  await expect(cards(page)).toContainText(name)
}

/** Puts one of the goods in view into the cart, counted in a unit. */
async function take(page: Page, unit: string) {
  await cards(page).first().tap()
  const add = page.getByRole('button', { name: '加入购物车', exact: true })
  await expect(add).toBeVisible()
  // The name matches in part: 箱 finds 箱数量, and an empty unit finds the first quantity field
  // whatever its unit is.
  await page
    .getByRole('textbox', { name: `${unit}数量` })
    .first()
    .fill('1')
  await add.tap()
  // The sheet must be closed before the next tab or search is tapped.
  await expect(add).toBeHidden()
}

/**
 * The number of entries is part of the button's name, so a cart with more or fewer lines stops the
 * test here.
 */
async function toSettlement(page: Page, entries: number) {
  await button(page, `购物车（${entries}）`).tap()
  await expect(page.getByRole('heading', { name: '购物车' })).toBeVisible()
  await button(page, '结算').tap()
  await expect(page.getByRole('heading', { name: '结算' })).toBeVisible()
  // The cart stays visible for a moment while the settlement comes in; fields are looked up in
  // visible routes and could be found twice.
  await expect(top(page)).toHaveCount(1)
  await expect(top(page).getByText(/^预收余额：[\d.]+元/)).toBeVisible()
}

async function submit(page: Page) {
  await button(page, '提交').tap()
  await agree(page, '你确定要提交么？', '提交')
  await expect(page.getByRole('status')).toHaveText('提交成功')
}

/** Prints on the demo printer, and takes the paper. */
async function print(page: Page) {
  await button(page, '连接打印机').tap()
  await button(page, '演示打印机58mm').tap()
  await expect(button(page, '断开链接')).toBeVisible()
  await button(page, /^打印$/).tap()
  const text = await page.getByRole('dialog').filter({ hasText: '撕下小票' }).textContent()
  await button(page, '撕下小票').tap()
  return text
}

/**
 * The bills come newest last, so this must be called before another bill of the same type is
 * saved.
 */
const saved = async (company: Company, billType: string) =>
  (await company.control<Bill[]>({ savedBills: billType })).at(-1)!

/** "26箱1提1瓶" of the water, in bottles. */
async function stockOf(page: Page) {
  const text = (await cards(page).textContent())!
  // These sizes hold for the water alone, so the card in view must be its card.
  const units = { 箱: 24, 提: 12, 瓶: 1 }
  // Cuts off what stands before the stock, where other numbers with the same units could be read
  // by mistake. From there 26箱1提1瓶 gives 26 × 24 + 12 + 1 = 637 bottles, and a unit that is
  // missing counts as 0.
  const stock = text.slice(text.indexOf('库存'))
  return Object.entries(units).reduce(
    (sum, [unit, size]) => sum + size * Number(new RegExp(`(\\d+)${unit}`).exec(stock)?.[1] ?? 0),
    0,
  )
}

test('one stop of the van: sold, taken back, exchanged and handed over, and settled together', async ({
  page,
  context,
  company,
}) => {
  test.slow()
  await company.signIn(page, 'sales')
  await visit(page, OWED_SHOP)
  await find(page, WATER)
  const before = await stockOf(page)
  await take(page, '箱')
  await tab(page, '退货')
  await find(page, WATER)
  await take(page, '提')
  await tab(page, '换货')
  await find(page, WATER)
  await take(page, '瓶')
  await tab(page, '还货')
  await expect(cards(page).first()).toContainText('余货')
  await take(page, '')

  // 40 for the box, 20.95 back. The settlement reads what the enterprise allows.
  await company.control({ settings: { isAllowOffsetDistance: 'Y' } })
  await toSettlement(page, 4)
  await expect(top(page).getByText('19.05元', { exact: true })).toBeVisible()
  const owed = await debt(page)
  // Drops what is below a tenth: 19.05 becomes 19.00, with 0.05 as the discount.
  await button(page, '抹角').tap()
  await expect(field(page, '优惠金额')).toHaveValue('0.05')
  await field(page, '欠款').fill('9')
  // As a screen reader clicks, without a press that leaves the field.
  await button(page, '支付方式').dispatchEvent('click')
  // Of the 19.00, 9 stay owing and 4 are paid in cash, so the second way of paying is filled with
  // the remaining 6.
  await field(page, '现金').fill('4')
  await button(page, '请选择').tap()
  await button(page, '微信').tap()
  await button(page, '确定').tap()
  await expect(page.getByText('详情：现金：4元，微信：6元')).toBeVisible()

  // Nothing is sold on the way to the next shop.
  await context.setGeolocation({ latitude: 24.7, longitude: 118.08 })
  await button(page, '提交').tap()
  await agree(page, '你确定要提交么？', '提交')
  await expect(page.getByRole('status')).toHaveText('超出最大偏差距离无法提交单据')
  // Back in town, or the next tries would be refused for the distance again.
  await context.setGeolocation(inTown.geolocation)
  // Refused, it goes again as it was to be paid.
  await company.control({ path: 'vehicleSubmitMobile', code: 1, message: '正在盘点' })
  await button(page, '提交').tap()
  await agree(page, '你确定要提交么？', '提交')
  await expect(page.getByRole('status')).toHaveText('正在盘点')
  // The third try is sent without typing the payment again; the amounts checked below show that
  // both refusals left it alone.
  await submit(page)
  expect(await print(page)).toContain(OWED_SHOP)
  await button(page, '返回').tap()
  await expect(button(page, '签退')).toBeVisible()

  expect(await saved(company, 'XSD')).toMatchObject({ discountAmt: 0.05, payAmt: 10, arrearAmt: 9 })
  // The run bundles the four bills. The discount is taken from the sale, 40 − 0.05 = 39.95, and
  // less the 20.95 for the return that makes 19.00, the 10 paid and the 9 owed.
  const run = await saved(company, 'CXD')
  expect(run.bills!.map(({ billType, totalAmt }) => [billType, totalAmt])).toEqual([
    ['XSD', 39.95],
    ['XST', 20.95],
    ['CHD', 0],
    ['HHD', 0],
  ])

  await sell(page)
  await find(page, WATER)
  // One box of 24 bottles went out and a pack of 12 came back; the exchanged bottle leaves the
  // figure as it was.
  expect(await stockOf(page)).toBe(before - 24 + 12)
  // Put into the cart just to reach the settlement, where the debt is shown. It is not submitted.
  await take(page, '瓶')
  await toSettlement(page, 1)
  expect(await debt(page)).toBeCloseTo(owed + 9)
})

test('the carts of the van survive a killed app, and are printed before they are sold', async ({
  page: first,
  company,
}) => {
  test.slow()
  await company.signIn(first, 'driver', { isRemembered: true })
  await visit(first, SHOP)
  await find(first, WATER)
  await take(first, '箱')
  await tab(first, '退货')
  await find(first, WATER)
  await take(first, '提')

  const page = await killApp(first, company)
  await openPage(page, 'pages/functions/signList')
  await cards(page).getByText(SHOP).tap()
  // The visit was begun before the app was killed and is still open, so the sale starts without
  // signing in at the shop again.
  await sell(page)
  await button(page, '购物车（2）').tap()
  // One list is open at a time, and what was typed last stays in its own.
  const note = field(page, /^备注/)
  await note.fill('整箱')
  await button(page, /^退货 1种/).tap()
  await expect(note).toHaveValue('')
  await button(page, /^销售 1种/).tap()
  await expect(note).toHaveValue('整箱')
  await button(page, '打印').tap()
  expect(await print(page)).toContain('车销卸货清单')
})

test('a sale whose answer was lost is still in doubt at the next visit', async ({ page: first, company }) => {
  test.slow()
  await company.signIn(first, 'driver', { isRemembered: true })
  await visit(first, SHOP)
  await find(first, WATER)
  await take(first, '箱')
  await toSettlement(first, 1)
  await company.control({ path: 'vehicleSubmitMobile', isLost: true })
  await button(first, '提交').tap()
  // The page of the visit shows what the shop owes by now.
  const isRenewed = first.waitForRequest(/selectCustomerDetailByID/)
  // The wait for the renewed debt is set up before this step, because a request that went out
  // earlier than the wait would be missed.
  await agree(first, '你确定要提交么？', '提交')
  await expect(first.getByText('提交结果未知')).toBeVisible()
  await isRenewed
  const sales = async () => (await company.control<Bill[]>({ savedBills: 'CXD' })).length
  // Counted after the lost answer, so the lost sale does not disturb the comparison. A higher
  // number later would mean that it was sent a second time.
  const before = await sales()

  const page = await killApp(first, company)
  // Ends the visit and begins another one, as the doubt belongs to the shop's sale and has to
  // outlast both the restart and the visit.
  await signOut(page, SHOP)
  await button(page, '返回').tap()
  await visit(page, SHOP)
  await toSettlement(page, 1)
  await button(page, '提交').tap()
  await expect(page.getByText(/^上一次提交没有收到结果/)).toContainText(SHOP)
  await button(page, '取消').tap()
  expect(await sales()).toBe(before)

  // Whoever throws the goods away has seen to it.
  await button(page, '返回').tap()
  await button(page, '删除').tap()
  await agree(page, '你确定要删除该商品么？')
  await button(page, '返回').tap()
  await find(page, WATER)
  await take(page, '瓶')
  await toSettlement(page, 1)
  await button(page, '提交').tap()
  // The plain question is back in place of the warning, which shows that removing the goods has
  // settled the doubt.
  await agree(page, '你确定要提交么？', '取消')
})

test('what comes back over the counter is paid out', async ({ page, company }) => {
  test.slow()
  await company.signIn(page, 'sales')
  await openPage(page, 'pages/functions/signList?order=6')
  await cards(page).getByText(OTHER_SHOP).tap()
  await tab(page, '退货')
  await page.getByRole('button', { name: '退货仓' }).tap()
  await expect(page.getByPlaceholder('请输入商品名称')).toBeVisible()
  await find(page, WATER)
  await take(page, '箱')
  await button(page, '购物车（1）').tap()
  await company.control({ path: 'selectSalPayBalanceByCustomerID', code: 'B1', message: '系统繁忙' })
  await button(page, '结算').tap()
  await expect(page.getByText('客户余额读取失败')).toBeVisible()
  // The balance could not be read, so this tap leads to the balance and not to a saved bill. The
  // bill goes out with submit further down.
  await button(page, '提交').tap()
  await expect(top(page).getByText(/^预收余额：[\d.]+元/)).toBeVisible()

  await button(page, '现款优先').tap()
  await expect(field(page, '实付金额')).toHaveValue('40')
  await submit(page)
  await expect(page.getByRole('heading', { name: '选择仓库' })).toBeVisible()
  // The field shows 40, but the money goes to the shop, so the stored payment is −40 and nothing
  // stays owing.
  expect(await saved(company, 'XST')).toMatchObject({ totalAmt: 40, payAmt: -40, arrearAmt: 0 })
})

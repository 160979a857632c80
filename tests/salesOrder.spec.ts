/*
 * Places orders and returns from the choice of a warehouse to the saved document, and checks them
 * in the list of past bills or in the request itself. The helpers share the cart's life:
 * `chooseWarehouse` opens the goods, `addOneOfEach` fills the cart and returns the expected sum,
 * and `findOrder` looks up the newest entry. The tests disturb this with a killed app, a lost
 * answer and slow answers, and then compare lines and totals.
 */
import type { Page } from '@playwright/test'
import { toFixedRe } from '../src/domain/rounding.ts'
import { agree, button, inTown, killApp, SHOP, WATER } from './bill.ts'
import { expect, openPage, test } from './company.ts'

test.use(inTown)
// Without rights for each menu nothing is printed after a save.
test.beforeEach(({ company }) => company.control({ settings: { enterpriseVersion: 99 } }))

/**
 * Limited to the visible page, because cards of pages beneath it may still be in the document.
 */
const cards = (page: Page) => page.locator('[data-route]:visible').getByRole('article')
const title = (page: Page, text: string) => page.getByRole('heading', { name: text, exact: true })
const toast = (page: Page) => page.getByRole('status')

async function chooseWarehouse(page: Page, name: string) {
  await page.getByRole('button', { name }).tap()
  await expect(page.getByPlaceholder('请输入商品名称')).toBeVisible()
}

/** Takes one of each unit of a listed goods, and answers what they cost. */
async function addOneOfEach(page: Page, at: number, gifts = 0): Promise<number> {
  await cards(page).nth(at).tap()
  const add = page.getByRole('button', { name: '加入购物车', exact: true })
  await expect(add).toBeVisible()
  // Leaves out the quantities of gifts: 箱数量 fits, a name that contains 赠 doesn't.
  const units = page.getByRole('textbox', { name: /^[^赠]*数量$/ })
  for (const unit of await units.all()) await unit.fill('1')
  // Read while the editor is open, since adding to the cart closes it.
  const prices = await page.getByRole('textbox', { name: /单价$/ }).all()
  const amounts = await Promise.all(prices.map(async (price) => Number(await price.inputValue())))
  if (gifts)
    await page
      .getByRole('textbox', { name: /^赠品.*数量$/ })
      .last()
      .fill(String(gifts))
  await add.tap()
  await expect(add).toBeHidden()
  // With a quantity of 1 for each unit, the prices are the amounts. Each is rounded before it is
  // added, and the order's total is compared with sums made this way.
  return amounts.reduce((sum, amount) => sum + toFixedRe(amount), 0)
}

async function findOrder(page: Page, tab: string, shop = SHOP) {
  await openPage(page, '/pages/report/visitBillDetail?type=1&title=历史单据')
  await page.getByRole('tab', { name: new RegExp(`^${tab}`) }).tap()
  // The row numbered 1, followed by something other than a digit, so that rows 10 or 12 don't
  // match.
  const first = page.getByRole('button', { name: /^1 ?\D/ })
  await expect(first).toContainText(shop)
  return first
}

test('an order of ten goods survives a killed app, and is saved once with its gift', async ({
  page: first,
  company,
}) => {
  test.slow()
  await company.signIn(first, 'sales', { isRemembered: true })
  await button(first, '工作台').tap()
  await expect(title(first, '工作台')).toBeVisible()
  await button(first, /^订单$/).tap()
  await cards(first).getByText(SHOP).tap()
  await chooseWarehouse(first, '鹭岛总仓')
  // Lives in the test and not in the app, so it runs on across the kill and covers all ten goods.
  let total = 0
  for (let at = 0; at < 5; at++) total += await addOneOfEach(first, at)

  const page = await killApp(first, company)
  await button(page, '工作台').tap()
  await expect(title(page, '工作台')).toBeVisible()
  await button(page, /^订单$/).tap()
  // The stored cart comes back when the user asks for it, with the five goods taken before the
  // kill.
  await button(page, '加载数据').tap()
  await expect(button(page, '购物车（5）')).toBeVisible()
  // The tenth goods gets two gifts. They share one line, so the cart counts 10 + 1 = 11.
  for (let at = 5; at < 10; at++) total += await addOneOfEach(page, at, at === 9 ? 2 : 0)
  await button(page, '购物车（11）').tap()
  // The cart groups thousands, so 1234.5 is looked for as 1,234.5; the list further down shows the
  // plain number.
  await expect(page.getByText(/^合计:/)).toContainText(
    toFixedRe(total).toLocaleString('en', { maximumFractionDigits: 2 }),
  )

  // The order arrives, but its answer gets lost: nobody sends it again without being told.
  await company.control({ path: 'addSalOrderForMobile', isLost: true })
  await button(page, '提交').tap()
  await page.getByRole('dialog').getByRole('button', { name: '提交' }).tap()
  await expect(page.getByText('提交结果未知')).toBeVisible()
  await button(page, '确定').tap()
  await button(page, '返回').tap()
  await button(page, '购物车（11）').tap()
  // The cart is still full after the lost answer, so a second try is possible, but it first warns
  // and names the shop. Cancelling it leaves the one order that arrived.
  await button(page, '提交').tap()
  await expect(page.getByText(/^上一次提交没有收到结果/)).toContainText(SHOP)
  await button(page, '取消').tap()
  await expect(await findOrder(page, '销售类订单')).toContainText(String(toFixedRe(total)))
})

test('goods that come back on a visit are ordered with their cause, under its number', async ({
  page,
  company,
}) => {
  test.slow()
  // Replaces the settings made before each test: here a cause is required for returns, and the
  // print page follows the save.
  await company.control({ settings: { enterpriseVersion: 102, isReturnReason: 'Y' } })
  await company.signIn(page, 'sales')
  await openPage(page, 'pages/functions/signList')
  await cards(page).getByText(SHOP).tap()
  await button(page, '签到').tap()
  const again = button(page, '继续')
  // Either a visit begins at once or the app asks whether to go on. One of the two must be on
  // screen first, because `isVisible` answers without waiting.
  await again.or(button(page, '签退')).first().waitFor()
  if (await again.isVisible()) await again.tap()
  await expect(button(page, '签退')).toBeVisible()
  await button(page, /^订单$/).tap()
  await page.getByRole('tab', { name: '退货' }).tap()
  await chooseWarehouse(page, '退货仓')
  await page.getByPlaceholder('请输入商品名称').fill(WATER)
  // The search has to be down to one card before it is tapped, or another goods might be opened.
  await expect(cards(page)).toHaveCount(1)
  await cards(page).tap()
  await page.getByRole('textbox', { name: '箱数量' }).first().fill('1')
  await button(page, '加入购物车').tap()
  // A quantity without a cause is refused and the editor stays open, so the cause can be added to
  // it.
  await expect(toast(page)).toHaveText('请选择退货原因')
  await button(page, '退货原因').tap()
  await page.getByRole('button', { name: '包装破损' }).tap()
  await expect(button(page, '退货原因')).toHaveText('包装破损')
  await button(page, '加入购物车').tap()
  await button(page, '购物车（1）').tap()
  await button(page, '提交').tap()
  // The wait starts before the tap that sends the order, so that the request can't slip by.
  const sent = page.waitForRequest(/addReturnOrderForMobile/)
  await page.getByRole('dialog').getByRole('button', { name: '提交' }).tap()
  // The body is form data; the number of the visit goes along in it and links the return to that
  // visit.
  expect(new URLSearchParams((await sent).postData()!).get('shopSalesBillNo')).toMatch(/^DXD/)
  await expect(toast(page)).toHaveText('提交成功')
  await expect(title(page, '蓝牙打印')).toBeVisible()
  await button(page, '返回').tap()
  // Back among the goods, where the next order can begin.
  await expect(page.getByPlaceholder('请输入商品名称')).toBeVisible()
  await expect(await findOrder(page, '退换类订单')).toContainText('40')
})

test('while answers are slow the work goes on, and an order has all that was tapped', async ({
  page,
  company,
}) => {
  test.slow()
  // Holds back the next `times` answers about goods details by 5000 ms each; later ones come at
  // normal speed.
  const slow = (times: number) => company.control({ path: 'selectEnterItemDetail', delay: 5000, times })
  const addToCart = (at: number) => cards(page).nth(at).getByRole('button', { name: '加入购物车' })
  const quantities = page.getByRole('textbox', { name: '箱数量' })
  // Sends the cart and returns its lines as they left the app, each as a pair of goods ID and
  // quantity.
  async function submit() {
    await button(page, '提交').tap()
    const sent = page.waitForRequest(/addSalOrderForMobile/)
    await page.getByRole('dialog').getByRole('button', { name: '提交' }).tap()
    await expect(toast(page)).toHaveText('提交成功')
    const lines = JSON.parse(new URLSearchParams((await sent).postData()!).get('itemList')!)
    return lines.map(({ itemID, salUnitQty }: Record<string, unknown>) => [itemID, salUnitQty])
  }

  await company.signIn(page, 'sales')
  await openPage(page, '/pages/functions/order/chooseWareHouse?id=300003&name=中华阿珍批发部&order=1')
  await chooseWarehouse(page, '鹭岛总仓')
  await slow(1)
  await addToCart(0).tap()
  // Its answer isn't delayed, so this goods reaches the cart before the one tapped first.
  await addToCart(1).tap()
  // Nothing tells yet that the first one was heard.
  await slow(1)
  await addToCart(0).tap()
  // One line is there already and the other joins when its answer comes. The goods tapped twice
  // must make a single line.
  await button(page, '购物车（1）').tap()
  await expect(quantities).toHaveCount(2)
  await quantities.first().fill('1')
  await quantities.last().fill('2')
  // Named for what happens to them in the copy below. The quantities 1 and 2 show which is which.
  const [deleted, kept] = await submit()
  expect([deleted[1], kept[1]]).toEqual([1, 2])
  // Back among the goods.
  await expect(page.getByPlaceholder('请输入商品名称')).toBeVisible()

  // In a copy the server is asked about both lines.
  await slow(2)
  await (await findOrder(page, '销售类订单', '中华阿珍批发部')).tap()
  await button(page, '操作').tap()
  await page.getByRole('button', { name: '复制', exact: true }).tap()
  await expect(quantities).toHaveCount(2)
  // Deleted while the answers for both lines are still held back: a late answer must not bring the
  // line back.
  await page.getByRole('button', { name: '删除' }).first().tap()
  await agree(page, '你确定要删除该商品么？')
  await expect(quantities).toHaveCount(1)
  await button(page, '添加').tap()
  await addToCart(2).tap()
  await button(page, '购物车（2）').tap()
  await expect(quantities).toHaveCount(2)
  await quantities.last().fill('3')
  const [first, added] = await submit()
  // The line that stayed has the goods and the quantity of 2 from the first order, and the new
  // goods follows it with 3.
  expect(first).toEqual(kept)
  expect(added[1]).toBe(3)
})

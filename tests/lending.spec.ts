/*
 * Plays borrowing from a shop through from cart to return, in the roles of salesman, owner and
 * driver. Answers of the server are dropped on purpose to see that nothing is saved twice, and the
 * app is killed to see that the cart survives. The helpers work on the last dialog or heading in
 * the document, so it matters which popups are still open. Later tests cover the cart after a
 * draft was edited, and the office's report with its printout.
 */
import type { Page } from '@playwright/test'
import { madeUpBluetooth } from '../demo/printer/bluetooth.ts'
import { agree, button, inTown, killApp, openVisit, SHOP, WATER } from './bill.ts'
import { expect, openPage, test, type Company } from './company.ts'

test.use(inTown)

/** Comes in several flavours, 12 bottles a box. */
const SODA = '可乐熊苏打水 多口味 1.5L'
const LIST = '/pages/functions/borrow/borrowIndex'

const title = (page: Page, text: string) => page.getByRole('heading', { name: text, exact: true }).last()
const popup = (page: Page) => page.getByRole('dialog').last()
const told = (page: Page, text: string) => expect(page.getByRole('status')).toHaveText(text)

async function borrow(page: Page) {
  await button(page, '借还货').tap()
  await expect(title(page, '借还货')).toBeVisible()
  await button(page, '我要借货').tap()
}

async function add(page: Page, name: string, boxes: number, flavour?: string) {
  await page.getByPlaceholder('请输入商品名称').fill(name)
  const found = page.getByRole('article').filter({ visible: true })
  // Waits until the search has narrowed the list to one, or the tap could hit other goods.
  await expect(found).toHaveCount(1)
  await found.getByText(name).tap()
  await popup(page).getByRole('textbox').first().fill(String(boxes))
  if (flavour) {
    await popup(page).getByRole('button', { name: '口味' }).tap()
    await popup(page).getByText(flavour, { exact: true }).tap()
  }
  await button(page, '加入购物车').tap()
  await told(page, '加入购物车成功')
  // The next call takes the last dialog for its own, so this one must be gone first.
  await expect(page.getByRole('dialog')).toHaveCount(0)
}

/** The latest bill of the list on top. */
async function openLatest(page: Page) {
  await expect(title(page, '借还货')).toBeVisible()
  await page.getByRole('article').filter({ visible: true }).getByText(SHOP).first().tap()
  await expect(button(page, '借货详情')).toBeVisible()
}

/** So many bottles of the second line. */
async function giveBack(page: Page, bottles: number) {
  // A refused quantity leaves the dialog open; then its field is filled again instead of tapping
  // the line behind it.
  if (!(await page.getByRole('dialog').count())) await button(page, `还货：${SODA}`).tap()
  await popup(page).getByLabel('瓶数量', { exact: true }).fill(String(bottles))
  await popup(page).getByRole('button', { name: '确定' }).tap()
}

const lentToday = (company: Company) => company.control<{ billNo: string }[]>({ savedBills: 'JHD' })

test('a van borrows from a shop once, and brings it back bit by bit', async ({ page, company, browser }) => {
  test.setTimeout(120_000)
  await company.signIn(page, 'sales')
  await openVisit(page)
  await borrow(page)
  await add(page, SODA, 1, '原味')
  await add(page, SODA, 3, '柠檬味')
  await add(page, WATER, 1)

  // The steps below go on in the page that `killApp` returns, so the variable has to take it over.
  page = await killApp(page, company)
  await openVisit(page)
  await borrow(page)
  // Two flavours and the water are three lines that outlived the app.
  await button(page, '购物车（3）').tap()
  await expect(page.getByText('借货 3种商品')).toBeVisible()

  // The bill is saved, but the phone doesn't hear of it.
  await company.control({ path: 'lend/addLend', isLost: true })
  await button(page, '提交').tap()
  await expect(page.getByText('已审核')).toBeHidden()
  await button(page, '确定').tap()
  await agree(page, '提交结果未知')
  await button(page, '确定').tap()
  await agree(page, '请先在“借还货”中核对', '取消')
  // The second confirmation brought a warning instead of a second bill.
  expect(await lentToday(company)).toHaveLength(1)

  // Back on the visit the bill is there. The second flavour goes back, counted in bottles.
  await openVisit(page)
  await button(page, '借还货').tap()
  await openLatest(page)
  // Three boxes of 12 are 36 bottles: 37 is one too many, 36 just fits.
  await giveBack(page, 37)
  await told(page, '还货数量超过待还数量')
  await giveBack(page, 36)
  await expect(page.getByText('36小')).toBeVisible()
  // That answer is lost, too: the bill itself tells that the return was saved.
  await company.control({ path: 'lend/addStill', isLost: true })
  await button(page, '提交').tap()
  await button(page, '确定').tap()
  await agree(page, '提交结果未知')
  await expect(page.getByText('已还清').filter({ visible: true })).toHaveCount(1)
  // Lent were 1 + 3 + 1 = 5 boxes; less the 3 given back, 2 are still owed.
  await expect(page.getByText('2大', { exact: true })).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)

  // The owner strikes it: all is owed again.
  const office = await (await browser.newContext()).newPage()
  await company.signIn(office, 'boss')
  await openPage(office, '/pages/report/visitBillDetail?type=1&title=历史单据')
  await office.getByRole('tab', { name: /^销售类\d*$/ }).tap()
  await office.getByText(/^JRD/).first().tap()
  await expect(title(office, '还货历史详情')).toBeVisible()
  await button(office, '操作').tap()
  await button(office, '红冲').tap()
  await agree(office, '确定要红冲该单据么？')
  await told(office, '操作成功')

  // Now some of it goes by order, and the rest is let go.
  await page.goBack()
  await openLatest(page)
  // After the strike the 5 lent and the 5 owed are equal again, so the figure stands there twice.
  await expect(page.getByText('5大').filter({ visible: true })).toHaveCount(2)
  await page.getByRole('radio', { name: '订单还货' }).tap()
  await button(page, '选择还货仓库').tap()
  await page.getByText('鹭岛总仓').tap()
  await expect(page.getByText('还货仓库：鹭岛总仓')).toBeVisible()
  await giveBack(page, 12)
  await button(page, '提交').tap()
  await page.getByRole('switch').tap()
  await button(page, '确定').tap()
  await told(page, '提交成功')
  await page.getByRole('tab', { name: '已还清' }).tap()
  await openLatest(page)
  await page.getByRole('tab', { name: '还货历史' }).tap()
  // The struck return stays in the history beside the one by order.
  await expect(page.getByRole('article').filter({ visible: true })).toHaveCount(2)
  const billNo = await page.getByText(/^JOD/).innerText()

  const driver = await (await browser.newContext()).newPage()
  await company.signIn(driver, 'driver')
  await openPage(driver, '/pages/functions/delivery/deliveryList')
  await expect(driver.getByText(billNo)).toBeVisible()
})

test('what is left of a changed draft is not lent by the next shop', async ({ page, company }) => {
  test.slow()
  await company.signIn(page, 'sales')
  await openPage(page, LIST)
  await page.getByRole('article').filter({ hasText: '(待审)' }).first().tap()
  await button(page, '操作').tap()
  await button(page, '修改').tap()
  await expect(page.getByText(/^借货 \d种商品/)).toBeVisible()

  await openVisit(page)
  await borrow(page)
  // The whole text is compared: without a number in brackets the cart is empty, though the draft's
  // goods were being edited a moment ago.
  await expect(button(page, /^购物车/)).toHaveText('购物车')
  await add(page, WATER, 2)
  await button(page, '购物车（1）').tap()
  await button(page, '提交').tap()
  await button(page, '确定').tap()
  await told(page, '提交成功')
  await expect(title(page, '借还货')).toBeVisible()
  const [bill] = (await lentToday(company)).slice(-1)
  // Further fields are ignored, but an array must agree in length, so goods left over from the
  // draft would fail here.
  expect(bill).toMatchObject({ inWarehouseID: '451', lines: [{ salUnitQty: 2 }] })
  await expect(page.getByRole('article').filter({ visible: true }).first()).toContainText(SHOP)
})

test('the office finds what was borrowed, and prints what went back', async ({ page, company }) => {
  test.slow()
  // Init scripts run when a document loads, so this has to come before the sign-in opens the page.
  await page.addInitScript(madeUpBluetooth)
  await company.signIn(page, 'boss')
  await openPage(page, '/pages/report/borrowReport')
  await button(page, '状态').tap()
  await page.getByText('已还清', { exact: true }).last().tap()
  await button(page, /^确定/).tap()
  await button(page, '筛选').tap()
  await page.getByRole('button', { name: '借货仓库', exact: true }).tap()
  await popup(page).getByText('黄志强车仓').tap()
  await button(page, /^确定/).tap()
  // The first confirmation is for the warehouse, this one for the filter around it.
  await button(page, /^确定/).tap()
  const rows = page.getByRole('article')
  await expect(rows.filter({ hasText: '借货仓库：黄志强车仓' }).first()).toBeVisible()
  // No row may lack the name; the visible row before keeps an empty list from passing.
  await expect(rows.filter({ hasNotText: '黄志强车仓' })).toHaveCount(0)
  await expect(rows.filter({ hasNotText: '已还清' })).toHaveCount(0)

  await rows.first().tap()
  await page.getByRole('tab', { name: '还货记录' }).tap()
  await page
    .getByText(/^J[RO]D/)
    .first()
    .tap()
  await expect(page.getByText(/^还货单号/)).toBeVisible()
  await button(page, '打印').tap()
  await button(page, '连接打印机').tap()
  await button(page, '演示打印机58mm').tap()
  await button(page, /^打印$/).tap()
  await expect(page.getByRole('dialog').filter({ hasText: '撕下小票' })).toContainText('借还货单')
})

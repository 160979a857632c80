/*
 * Follows orders through the warehouse: they go out, are loaded onto a vehicle, and come back if
 * the customer refuses them. `approved` has the company supply orders that are ready to go out,
 * and the tests then act as keeper and driver on their own pages. `startLoading` has to come
 * before `choose`, which fills the list to be loaded. The last two tests lose an answer and look
 * at the company's bills with `statesOf` to see what really happened.
 */
import type { Page } from '@playwright/test'
import type { Bill } from '../demo/company/book.ts'
import { agree, button, drag, inTown } from './bill.ts'
import { expect, openPage, test, type Company } from './company.ts'

test.use(inTown)
test.beforeEach(() => test.slow())

const cards = (page: Page) => page.getByRole('article')
const toast = (page: Page) => page.getByRole('status')
const approved = (company: Company, orders: number) => company.control<string[]>({ orders, state: 'B' })
/**
 * The states come in the order of the company's file, not of `billNos`, and a number that isn't on
 * file is left out. Callers therefore compare the number of states or use a single bill.
 */
const statesOf = async (company: Company, billNos: readonly string[]) =>
  (await company.control<Bill[]>({ savedBills: 'FX' }))
    .filter(({ billNo }) => billNos.includes(billNo))
    .map(({ billStatus }) => billStatus)

/** Only what was written today. */
async function today(page: Page) {
  await button(page, '近30天').tap()
  await button(page, '今天').tap()
  await button(page, '确认').tap()
  // The list is touched only after the dialogs have gone, since they would catch the taps.
  await expect(page.getByRole('dialog')).toHaveCount(0)
}
async function pick(page: Page, label: string, name: string) {
  await page.getByRole('textbox', { name: label }).tap()
  await button(page, name).tap()
  await expect(page.getByRole('textbox', { name: label })).toHaveValue(name)
}
async function startLoading(page: Page) {
  await openPage(page, '/pages/manage/loadingList?menuID=89')
  await pick(page, '出货仓库', '鹭岛总仓')
  await pick(page, '配送员', '张大勇')
  await pick(page, '配送车辆', '张大勇车仓')
}
/**
 * Ticks the first `count` rows. A second call adds to the list and doesn't replace it: 6 by bill
 * and 5 by customer make the 11 stops further down.
 */
async function choose(page: Page, way: string, count: number) {
  await button(page, '选择单据').tap()
  await button(page, way).tap()
  const rows = cards(page).getByRole('checkbox')
  for (let at = 0; at < count; at++) await rows.nth(at).tap()
  await button(page, '装车').tap()
  await expect(button(page, '智能排序')).toBeVisible()
}

test('an order goes from the shelf onto the vehicle, and what the customer refuses comes back', async ({
  page,
  company,
}) => {
  const orders = await approved(company, 11)
  const billNo = orders.at(-1)!
  await company.signIn(page, 'keeper')
  await openPage(page, '/pages/manage/operate/outList?menuID=85')
  await cards(page).first().getByText(billNo).tap()
  await button(page, /单据数量：5箱/).tap()
  // One of the five boxes is held back, so the driver must later see 4 and not the 5 of the order.
  await page.getByRole('textbox', { name: '箱数量' }).fill('4')
  await button(page, '出库').tap()
  await agree(page, '确认出库么？')
  await expect(toast(page)).toHaveText('出库成功')
  await expect(page.getByRole('heading', { name: '出库', exact: true })).toBeVisible()
  await expect(page.getByText(billNo)).toHaveCount(0)

  await startLoading(page)
  await choose(page, '按单据', 6)
  await choose(page, '按客户', 5)
  await button(page, '智能排序').tap()
  const stops = page.locator('.stop')
  await expect(stops).toHaveCount(11)
  const third = await stops.nth(2).locator('b').textContent()
  // Positions count from 0: the third stop moves to the second place. The names are read after
  // that, so the bill of the loading has to follow the order made by hand.
  await drag(stops, 2, 1)
  await expect(stops.nth(1)).toContainText(third!)
  const names = await stops.locator('b').allTextContents()
  await button(page, '确定').tap()
  await button(page, '提交').tap()
  await agree(page, '已选11条，确认装车')
  await expect(toast(page)).toHaveText('装车成功')
  await expect(page.getByText('暂无数据')).toBeVisible()

  await openPage(page, '/pages/manage/loadingBillList?menuID=90')
  await cards(page).first().tap()
  for (const at of [0, 1, 2]) await expect(cards(page).nth(at)).toContainText(names[at]!)

  await company.signIn(page, 'driver')
  await openPage(page, '/pages/manage/orderReceipt')
  const search = page.getByPlaceholder('请输入搜索内容')
  await search.fill(billNo)
  await search.press('Enter')
  await expect(cards(page)).toHaveCount(1)
  await expect(cards(page)).toContainText('4大')
  await cards(page).getByText(billNo).tap()
  await expect(page.getByText('出库数量：4箱')).toBeVisible()
  await page.goBack()
  await search.fill(orders[0]!)
  await search.press('Enter')
  await expect(cards(page)).toHaveCount(1)
  await cards(page).getByRole('checkbox').tap()
  await button(page, '更多操作').tap()
  await button(page, '批量拒收').tap()
  await agree(page, '全部拒收', '是')
  await expect(toast(page)).toHaveText('拒收成功')

  await company.signIn(page, 'keeper')
  // Arranged before the page opens, so that its first request for the warehouses is the one that
  // fails.
  await company.control({ path: 'selectWarehouseList.html', code: 500, message: '系统繁忙' })
  await openPage(page, '/pages/manage/operate/inList?menuID=87')
  // A locator is looked up anew at each use, so the check at the end tells whether the order has
  // left the list.
  const back = cards(page).filter({ hasText: orders[0]! })
  // The warehouses are asked for again when they didn't come at first.
  await back.getByRole('button', { name: '确认入库' }).tap()
  await button(page, '确定').tap()
  // Goods can't come back without a warehouse, so the dialog stays open for the choice.
  await expect(toast(page)).toHaveText('请选择入货仓库')
  await button(page, /入库仓库/).tap()
  await page.getByText('同安分仓').tap()
  await button(page, '确定').tap()
  await expect(toast(page)).toHaveText('入库成功')
  await expect(back).toHaveCount(0)
})

test('every bill goes out once, though the answer was lost', async ({ page, company }) => {
  const orders = await approved(company, 45)
  await company.signIn(page, 'keeper')
  await openPage(page, '/pages/manage/operate/outList?menuID=85')
  // Older bills would be ticked along with the new ones, and the 44 below would no longer hold.
  await today(page)
  await expect(cards(page).first()).toBeVisible()
  await page.getByRole('checkbox', { name: '全选' }).tap()
  await expect(page.getByRole('checkbox', { name: '全选' })).toBeChecked()
  // Everything is ticked and then one taken off: 45 orders less one leave 44.
  await cards(page).first().getByRole('checkbox').tap()
  await company.control({ path: 'mobileBatchOutWarehouse', isLost: true })
  await button(page, '批量出库').tap()
  await agree(page, '已选44条，出库数量为单据数量')
  // Although the answer was lost, the list shows just the bill that wasn't ticked, and a further
  // tap finds nothing chosen to send again.
  await expect(cards(page)).toHaveCount(1)
  await button(page, '批量出库').tap()
  await expect(toast(page)).toHaveText('请选择单据')
  const states = await statesOf(company, orders)
  // A bill that has gone out is in state C; the one left behind must not be among them.
  expect(states.filter((state) => state === 'C')).toHaveLength(44)
})

test('who loads without an answer keeps his list, and loads nothing twice', async ({ page, company }) => {
  const [order = ''] = await approved(company, 1)
  await company.signIn(page, 'keeper')
  await startLoading(page)
  await choose(page, '按单据', 1)
  await company.control({ path: 'mobileBatchOutWarehouse', isLost: true })
  await button(page, '提交').tap()
  await agree(page, '已选1条，确认装车')
  // Without an answer the app can't tell whether the loading took place. It says so and keeps the
  // order in the list, while the company already has it in state D.
  await agree(page, '单据可能已经装车')
  await expect(page.getByText(order)).toBeVisible()
  expect(await statesOf(company, [order])).toEqual(['D'])
  await button(page, '提交').tap()
  await agree(page, '已选1条，确认装车')
  // The second attempt is refused because the order is loaded already, and the driver chosen
  // before is kept.
  await expect(toast(page)).toContainText('已装车，不能装车')
  await expect(page.getByRole('textbox', { name: '配送员' })).toHaveValue('张大勇')
})

/*
 * Walks through the making of a bill in the browser as a salesman: taking goods, changing the
 * customer, choosing warehouses, and getting on when settings fail or answers come late. The
 * helpers from bill.ts do the common steps, and each test goes on from the bill they leave.
 * Several checks rest on what the app keeps by itself: a bill that is left stays as the draft of
 * its customer, and its lines come back later.
 */
import type { Page } from '@playwright/test'
import {
  button,
  chooseCustomer,
  inTown,
  openBill,
  OTHER_SHOP,
  SHOP,
  startBill,
  takeGoods,
  WATER,
} from './bill.ts'
import { expect, test } from './company.ts'

test.use(inTown)

async function chooseWarehouse(page: Page, name: string) {
  await button(page, '出货仓库').tap()
  await page.getByText(name).tap()
}

/**
 * Types on the keypad of the page with one tap for each character, so "38" taps 3 and then 8. The
 * names are exact, or "1" would also match a button that merely has a 1 in its name.
 */
const press = async (page: Page, keys: string) => {
  for (const name of keys) await page.getByRole('button', { name, exact: true }).last().tap()
}

test('goods are ticked, typed and found by bar code, and stay when the app is killed', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'sales', { isRemembered: true })
  await openBill(page)
  await chooseCustomer(page)
  await button(page, '添加商品').tap()

  const soda = page.getByRole('article').filter({ hasText: '劲能经典苏打水 原味 1.5L' })
  await soda.getByRole('heading').tap()
  await soda.getByRole('button', { name: '箱单价' }).tap()
  await press(page, '38')
  await soda.getByRole('button', { name: '箱数量', exact: true }).tap()
  // The second point and the third decimal are ignored, so these keys give 1.25.
  await press(page, '1..259')
  await expect(soda.getByRole('button', { name: '箱数量', exact: true })).toHaveText('1.25')
  // After a step the keys write nowhere until a field is tapped.
  await soda.getByRole('button', { name: '增加' }).first().tap()
  await press(page, '7')

  await page.getByPlaceholder('搜索').fill('6900000442036')
  const wine = page.getByRole('article').filter({ hasText: '糯米黄酒' })
  await wine.getByRole('checkbox').tap()
  await wine.getByRole('button', { name: '箱数量', exact: true }).tap()
  // Too large a quantity is marked but not refused: the line goes into the bill and still has its
  // mark after the restart.
  await press(page, '999')
  await expect(wine).toContainText('库存不足')
  await takeGoods(page)

  const lines = page.getByRole('article')
  await expect(lines).toHaveCount(2)
  // 1.25 and one step make 2.25 boxes, and at 38 each that is 85.5. Had the 7 been written, both
  // numbers would differ.
  await expect(lines.first()).toContainText(/2.25箱.*￥85.5/)
  await lines.first().getByRole('heading').tap()
  await page.getByRole('textbox', { name: '箱数量' }).fill('3')
  await expect(lines.first()).toContainText('￥114')
  // Starts the app anew. The sign-in was remembered, so the bill can be opened at once, and the
  // typed price has to survive as well: 3 boxes at 38 make 114.
  await company.open(page)
  await openBill(page)
  await expect(lines.first()).toContainText(/3箱.*￥114/)
  await expect(lines.last()).toContainText('库存不足')
})

test('a customer who is chosen for an empty bill finds his draft', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  await startBill(page)
  await button(page, '返回').tap()

  await openBill(page)
  await chooseCustomer(page, OTHER_SHOP, SHOP)
  // Clearing empties the bill for the new customer only. The draft stays with the former one and
  // is found again below.
  await button(page, '切换客户，清空商品').tap()
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()
  await chooseCustomer(page, SHOP, OTHER_SHOP)
  await expect(page.getByRole('article')).toContainText(WATER)

  await chooseCustomer(page, OTHER_SHOP, SHOP)
  // This time the goods go along to the new customer.
  await button(page, '切换客户，不刷新价格').tap()
  // They lie no longer with the former customer, who could get them again.
  await chooseCustomer(page, SHOP, OTHER_SHOP)
  await button(page, '切换客户，清空商品').tap()
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()
})

test('an empty bill takes the warehouses that are set as defaults', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  await openBill(page)
  await chooseCustomer(page)
  await page.getByRole('tab', { name: '退货' }).tap()
  const house = button(page, /入货仓库/)
  await expect(house).not.toContainText('退货仓')

  await button(page, '更多').tap()
  await page.getByText('开单设置').tap()
  // The pattern is anchored, so that a button with a longer name around the same word does not
  // match.
  await button(page, /^退货仓$/).tap()
  await page.getByText('指定选择').tap()
  const sheet = page.getByRole('dialog', { name: '选择仓库' })
  await sheet.getByText('退货仓').tap()
  await expect(sheet).toBeHidden()
  await button(page, '关闭').tap()
  // The open bill takes the new default as soon as the settings are closed; it need not be opened
  // again.
  await expect(house).toContainText('退货仓')
})

test('goods can be taken although none of the settings can be read', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  // Each path fails up to nine times, so that reading it again does not help during the test.
  for (const path of [
    'selectMobileMenuBusiness',
    'selectSynthesizeWarehouseDetail',
    'selectBillingSettings',
    'selectItemSort',
    'selectNewColumnByFuncCode',
    'selectAppItemTypeList',
  ])
    await company.control({ path, isBroken: true, times: 9 })
  await openBill(page)
  await chooseCustomer(page)
  // Without settings there is no default to rely on, so the warehouse is named by hand before
  // goods are added.
  await chooseWarehouse(page, '鹭岛总仓')
  await button(page, '添加商品').tap()
  await page.getByRole('checkbox').first().tap()
  await takeGoods(page)
  await expect(page.getByRole('article')).toHaveCount(1)
})

test('another warehouse has another stock', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  await startBill(page, '劲能经典苏打水 原味 1.5L')
  const line = page.getByRole('article')
  await line.getByRole('heading').tap()
  await page.getByRole('textbox', { name: '箱数量' }).fill('7')
  await expect(line).toContainText('库存不足')

  // The failure is meant for the first change of warehouse, which shows its message. The second
  // change reads the stock again, and there 7 boxes are no longer too many.
  await company.control({ path: 'productionDateListAPP', code: 500, message: '库存读取失败' })
  await chooseWarehouse(page, '鹭岛总仓')
  await expect(page.getByRole('status')).toHaveText('库存读取失败')
  await chooseWarehouse(page, '同安分仓')
  await expect(page.getByRole('status')).toHaveText('库存已刷新')
  await expect(line).not.toContainText('库存不足')
})

test('a tap waits for what it needs, and who goes back meanwhile is not followed', async ({
  page,
  company,
}) => {
  const slow = (path: string, delay: number) => company.control({ path, delay })
  /** Goes back from a waiting page, and sees what comes late. */
  async function giveUp(path: string) {
    // The waiting starts before going back and ends last. Only when the late answer has arrived
    // can the checks after giveUp show that it opens or changes nothing; made earlier, they would
    // pass too soon.
    const late = page.waitForResponse((response) => response.url().includes(path))
    await page.locator('[aria-busy=true]').waitFor()
    await page.goBack()
    await late
  }
  await company.signIn(page, 'sales')
  await slow('selectSynthesizeWarehouseDetail', 4000)
  // The usual warehouses are still on their way.
  await startBill(page)
  const line = page.getByRole('article')
  await expect(line).toContainText(WATER)

  await line.getByRole('heading').tap()
  await slow('selectItemListAPP', 2000)
  await line.getByRole('button', { name: '退货' }).tap()
  await giveUp('selectItemListAPP')
  await expect(page.getByRole('dialog')).toBeHidden()

  await chooseCustomer(page, OTHER_SHOP, SHOP)
  await slow('selectItemListAPP', 2000)
  await button(page, '切换客户，刷新价格').tap()
  await giveUp('selectItemListAPP')
  // Going back ended the waiting but left the question about the customer open. Once it is
  // cancelled, the bill must still have its former customer and goods.
  await button(page, '取消').tap()
  await expect(button(page, SHOP)).toBeVisible()
  await expect(line).toContainText(WATER)
})

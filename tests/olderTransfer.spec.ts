/*
 * Loads a van from the main warehouse with the goods it sold today, kills the app in between, and
 * adds one more goods afterwards. Numbers read from the first cart are kept as plain values and
 * compared with the saved bill at the end, so the test doesn't depend on what else the van has
 * sold. The choice of warehouse and the cart must both survive the restart.
 */
import type { Page } from '@playwright/test'
import { agree, button, killApp, WATER } from './bill.ts'
import { expect, test, type Company } from './company.ts'

const MAIN = '鹭岛总仓'
/** Of the salesman who signs in as "sales". */
const VAN = '林小燕车仓'
/** Moved at its cost, which a salesman doesn't see. */
const BEEF = '香当当经典手撕牛肉干 多口味 68g'

const cards = (page: Page) => page.locator('[data-route]:visible').getByRole('article')
/** The cart is open, and the goods list out of the way. */
async function expectCart(page: Page) {
  await expect(page.getByText('种商品：')).toBeVisible()
  await expect(page.locator('[data-route]:visible')).toHaveCount(1)
}

/**
 * Starts from any page with the workbench button and ends where the warehouses are chosen. It runs
 * once before the app is killed and once after.
 */
async function openLoading(page: Page) {
  await button(page, '工作台').tap()
  await expect(page.getByRole('heading', { name: '工作台' })).toBeVisible()
  await button(page, '装车调拨单').tap()
  await expect(page.getByRole('heading', { name: '选择仓库' })).toBeVisible()
}

interface SavedTransfer {
  billStatus: string
  lines: unknown[]
}
const saved = async (company: Company) =>
  (await company.control<SavedTransfer[]>({ savedBills: 'DBD' })).at(-1)!

test('a van is loaded with what it sold and one more goods, though the app was killed', async ({
  page: opened,
  company,
}) => {
  test.slow()
  // Nothing is printed after the save.
  await company.control({ settings: { enterpriseVersion: 99 } })
  // The sale has to exist before the app asks for today's sales, or the cart might come up without
  // the water.
  await company.control({ sold: 2, itemName: WATER, warehouseName: VAN })
  await company.signIn(opened, 'sales', { isRemembered: true })
  await openLoading(opened)
  // The salesman can't choose where the goods go; only the warehouse they leave is picked.
  await expect(button(opened, '入货仓库')).toBeDisabled()
  await button(opened, '出货仓库').tap()
  await opened.getByText(MAIN, { exact: true }).last().tap()
  await expect(button(opened, /出货仓库.*鹭岛总仓/)).toBeVisible()
  await button(opened, '确定').tap()
  await button(opened, '今天销售').tap()
  await agree(opened, '添加销售商品')
  await expectCart(opened)
  await expect(cards(opened).filter({ hasText: WATER })).toContainText(/\d箱/)
  // Takes the number in front of the words: "3种商品" gives 3. A text without it makes the match
  // null, and the test throws here.
  const kinds = Number(/(\d+)种商品/.exec(await opened.getByText('种商品：').innerText())![1])

  // The work goes on in the page that killApp returns. The first page has another name, so that
  // the steps below can't use it by mistake.
  const page = await killApp(opened, company)
  await openLoading(page)
  // Nobody has chosen it in this page: the choice has come through the restart.
  await expect(button(page, /出货仓库.*鹭岛总仓/)).toBeVisible()
  await button(page, '确定').tap()
  await page.getByPlaceholder('请输入商品名称').fill(BEEF)
  await expect(cards(page)).toHaveCount(1)
  await cards(page).tap()
  await page.getByRole('textbox', { name: '箱数量' }).fill('1')
  // The total is there but masked, as this salesman may not see the cost.
  await expect(page.getByText('总价：')).toContainText('¥**')
  await button(page, '添加商品').tap()
  await expect(page.getByRole('status')).toHaveText('加入购物车成功')
  await button(page, /^已选商品（/).tap()
  await expectCart(page)
  const lines = cards(page)
  // Read from the card, not assumed. If it says 2箱, then 3 is typed below and 3箱 expected.
  const loaded = Number(/(\d+)箱/.exec(await lines.filter({ hasText: WATER }).innerText())![1])
  await lines.filter({ hasText: WATER }).tap()
  await expect(page.getByRole('heading', { name: '修改商品' })).toBeVisible()
  await page.getByRole('textbox', { name: '箱数量' }).fill(String(loaded + 1))
  await button(page, '确认').tap()
  await expect(lines.filter({ hasText: WATER })).toContainText(`${loaded + 1}箱`)
  await button(page, '提交').tap()
  await page.getByRole('textbox', { name: '备注' }).fill('明早装车')
  await page.getByRole('dialog').getByRole('button', { name: '提交' }).tap()
  await expect(page.getByRole('status')).toHaveText('提交成功')
  await expect(page.getByRole('heading', { name: '选择仓库' })).toBeVisible()
  const { billStatus, lines: asked } = await saved(company)
  // The beef adds one line; the water just gets a larger quantity in the line it has. With 3 kinds
  // before the restart, 4 lines are saved.
  expect([billStatus, asked.length]).toEqual(['A', kinds + 1])
})

/*
 * Signs in under different users and compares the tabs, the home page boxes and the workbench
 * menus with a table of what belongs to the user's work. The last test follows one storage key
 * through opening and leaving a menu's page.
 */
import { expect, test } from './company.ts'

const USERS = [
  {
    user: 'boss',
    tabs: ['首页', '商学院', '工作台', '经营', '我的'],
    boxes: ['总销售额', '库存金额'],
    menus: ['用户档案', '综合开单', '采购进货', '接单配送', '商城订单', '物料投放'],
    others: [],
  },
  {
    user: 'sales',
    tabs: ['首页', '商学院', '工作台', '我的'],
    boxes: ['客户拜访', '今日账单'],
    menus: ['客户档案', '综合开单', '鹭选微商城'],
    others: ['用户档案', '采购进货', '接单配送', '商城订单'],
  },
  {
    user: 'keeper',
    tabs: ['首页', '商学院', '工作台', '我的'],
    boxes: ['仓库'],
    menus: ['库房档案', '采购进货'],
    others: ['综合开单', '接单配送', '鹭选微商城'],
  },
  {
    user: 'driver',
    tabs: ['首页', '商学院', '工作台', '共配'],
    boxes: ['今日账单', '订单配送'],
    menus: ['接单配送', '收欠款'],
    others: ['客户档案', '综合开单', '采购进货'],
  },
]
for (const { user, tabs, boxes, menus, others } of USERS)
  test(`${user} sees the home, the tabs and the menus of his work`, async ({ page, company }) => {
    await company.signIn(page, user)
    const tabBar = page.getByRole('navigation').first()
    // An array must match in number and order, so a surplus or misplaced tab fails too.
    await expect(tabBar.getByRole('button')).toHaveText(tabs)
    for (const name of boxes) await expect(page.getByText(name, { exact: true })).toBeVisible()

    await tabBar.getByRole('button', { name: '工作台' }).tap()
    const menu = (name: string) => page.getByRole('button', { name, exact: true })
    for (const name of menus) await expect(menu(name)).toBeVisible()
    // A missing button counts as hidden, too; the menus found before show that the workbench has
    // been drawn by now.
    for (const name of others) await expect(menu(name)).toBeHidden()
  })

test('a menu is left with its page', async ({ page, company }) => {
  await company.signIn(page, 'keeper')
  await page.getByRole('button', { name: '工作台' }).tap()
  // Asks for the key itself, whatever its value; polled below, as the tap doesn't wait for
  // storage.
  const entered = () => page.evaluate(() => 'menuID' in localStorage)
  await page.getByRole('button', { name: '库房档案' }).tap()
  await expect.poll(entered).toBe(true)
  await page.getByRole('button', { name: '返回' }).tap()
  await expect.poll(entered).toBe(false)
})

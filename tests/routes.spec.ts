/*
 * Plans a route as the owner, gives it to a salesman and checks that he sees its shops in the
 * planned order; a second test covers a refused change of order and the removal of a shop. `stops`
 * finds the rows of a route, which are dragged and swiped. Answers are lost or refused on purpose,
 * and the rows must then agree with the server.
 */
import type { Page } from '@playwright/test'
import { agree, button, drag, inTown, swipe } from './bill.ts'
import { expect, openPage, test } from './company.ts'

test.use(inTown)

const SHOPS = ['厦港聚友便利店', '中华惠民批发部', '中华福源餐饮店（湖滨南路店）']
const stops = (page: Page) => page.locator('.van-swipe-cell')

async function addShops(page: Page, names: string[]) {
  await button(page, '添加客户').tap()
  for (const name of names) {
    await page.getByPlaceholder('请输入客户名称').fill(name)
    // Wants the shop while it isn't chosen, then waits until it is, so that the next search can't
    // replace the list too early.
    await page.getByRole('button', { name, pressed: false }).tap()
    await expect(page.getByRole('button', { name, pressed: true })).toBeVisible()
  }
  await button(page, '确定').tap()
}

test('a salesman visits the shops of his new route in the order that the owner gave them', async ({
  page,
  company,
}) => {
  test.slow()
  await company.signIn(page, 'boss')
  await openPage(page, 'pages/functions/linePlan/linePlan')
  await button(page, '添加').tap()
  await page.getByLabel('线路名').fill('周三环岛线')
  await button(page, '确认').tap()
  await agree(page, '您是否确认添加此线路？')

  const route = page.getByRole('article').filter({ hasText: '周三环岛线' })
  await route.getByRole('button', { name: '点击查看' }).tap()
  await expect(page.getByText('暂无客户，请点击右上角添加~')).toBeVisible()
  // After a lost answer the route shows what it has become.
  await company.control({ path: 'addCustomerToLine', isLost: true })
  await addShops(page, SHOPS)
  // The text of a row is its number, the name and the hidden button, as in "1厦港聚友便利店删除".
  await expect(stops(page)).toHaveText(SHOPS.map((name, at) => `${at + 1}${name}删除`))
  // Moves the first shop to the end: A, B, C becomes B, C, A. The second drag puts C before B,
  // which gives C, B, A.
  await drag(stops(page), 0, 2)
  await expect(stops(page).last()).toContainText(SHOPS[0]!)
  // The second drag waits for the answer to the first one.
  await drag(stops(page), 1, 0)
  const order = [SHOPS[2]!, SHOPS[1]!, SHOPS[0]!]
  await expect(stops(page)).toHaveText(order.map((name, at) => `${at + 1}${name}删除`))

  await openPage(page, 'pages/functions/lineAllot/lineAllot')
  await button(page, /员工：黄志强/).tap()
  await expect(page.getByRole('heading', { name: '黄志强已分配线路' })).toBeVisible()
  await button(page, '分配').tap()
  await button(page, /周三环岛线/).tap()
  await button(page, '确定').tap()
  await agree(page, '您是否确认为此员工添加线路？')
  // He had one route before, so the new one makes two.
  await expect(page.getByRole('heading', { name: '线路(2)' })).toBeVisible()

  // The same page goes on as the salesman, who must find the order that the owner left.
  await company.signIn(page, 'huangzq')
  await openPage(page, 'pages/functions/signList')
  await page.getByRole('tab', { name: '线路客户' }).tap()
  await expect(page.getByText('线路：周三环岛线')).toBeVisible()
  await expect(page.getByRole('article')).toHaveCount(3)
  for (const [at, name] of order.entries())
    await expect(page.getByRole('article').nth(at)).toContainText(name)
})

test('a refused drag brings back the order that the server has, and a swiped shop leaves the route', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'boss')
  await openPage(page, 'pages/functions/linePlan/linePlan')
  await button(page, '点击查看').tap()
  const nameAt = (row: number) => stops(page).nth(row).locator('.name').innerText()
  // Read before the drag, to tell later whether the old order is back.
  const [first, second] = [await nameAt(0), await nameAt(1)]
  await company.control({ path: 'updateCustomerSeqnoVue', code: 'B0001', message: '线路正在被修改' })
  await drag(stops(page), 0, 2)
  await expect(page.getByText('线路正在被修改')).toBeVisible()
  await expect(stops(page).first()).toContainText(first)

  await swipe(stops(page).first())
  // The swipe uncovers the button. Once the shop is gone, the one that was second must have moved
  // up.
  await stops(page).first().getByRole('button', { name: '删除' }).tap()
  await agree(page, '您是否确认删除此客户？')
  await expect(stops(page).first()).toContainText(second)
})

/*
 * Fills the cart of a bill with the app's own keypad and by search, and checks that it outlasts a
 * restart and a change of customer. Keys go to the field that was tapped last, so each number
 * needs its field chosen first. The sums in the cart prove which keys were accepted.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './company.ts'

test.use({ permissions: ['geolocation'], geolocation: { latitude: 24.48, longitude: 118.08 } })

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last()
const openBill = async (page: Page) => {
  await button(page, '工作台').tap()
  await button(page, '综合开单').tap()
}
/**
 * Walks through the text sign by sign: "38" taps 3 and then 8.
 */
const press = async (page: Page, keys: string) => {
  for (const name of keys) await page.getByRole('button', { name, exact: true }).last().tap()
}

test('goods are ticked, typed and found by bar code, and stay when the app is killed', async ({
  page,
  company,
}) => {
  // Remembered, so that the restart further down needs no new sign-in.
  await company.signIn(page, 'sales', { isRemembered: true })
  await openBill(page)
  await button(page, '请选择客户').tap()
  await page.getByText('厦港聚友便利店').tap()
  await button(page, '添加商品').tap()

  const soda = page.getByRole('article').filter({ hasText: '劲能经典苏打水 原味 1.5L' })
  await soda.getByRole('heading').tap()
  await soda.getByRole('button', { name: '箱单价' }).tap()
  await press(page, '38')
  await soda.getByRole('button', { name: '箱数量', exact: true }).tap()
  // The second point and the third decimal are ignored, which leaves 1.25.
  await press(page, '1..259')
  await expect(soda.getByRole('button', { name: '箱数量', exact: true })).toHaveText('1.25')
  // After a step the keys write nowhere until a field is tapped.
  await soda.getByRole('button', { name: '增加' }).first().tap()
  await press(page, '7')

  await page.getByPlaceholder('搜索').fill('6900000442036')
  const wine = page.getByRole('article').filter({ hasText: '糯米黄酒' })
  await wine.getByRole('checkbox').tap()
  await wine.getByRole('button', { name: '箱数量', exact: true }).tap()
  // More than there is in stock. The line is marked, but it still goes into the cart.
  await press(page, '999')
  await expect(wine).toContainText('库存不足')
  await button(page, '选好了').tap()

  const lines = page.getByRole('article')
  await expect(lines).toHaveCount(2)
  // The step made 1.25 into 2.25, and the 7 after it was lost: 2.25 × 38 = 85.5.
  await expect(lines.first()).toContainText(/2.25箱.*￥85.5/)
  await lines.first().getByRole('heading').tap()
  await page.getByRole('textbox', { name: '箱数量' }).fill('3')
  // 3 × 38 = 114.
  await expect(lines.first()).toContainText('￥114')
  // Opens the app afresh, so what follows can only come from what was stored.
  await company.open(page)
  await openBill(page)
  await expect(lines.first()).toContainText(/3箱.*￥114/)
  await expect(lines.last()).toContainText('库存不足')
})

test('a customer who is chosen for an empty bill finds his draft', async ({ page, company }) => {
  const change = async (from: string, to: string) => {
    await button(page, from).tap()
    await page.getByRole('article').getByText(to).tap()
  }
  await company.signIn(page, 'sales')
  await openBill(page)
  await change('请选择客户', '厦港聚友便利店')
  await button(page, '添加商品').tap()
  await page.getByRole('checkbox').first().tap()
  await button(page, '选好了').tap()
  await expect(page.getByRole('article')).toHaveCount(1)
  await button(page, '返回').tap()

  await openBill(page)
  await change('厦港聚友便利店', '中华惠民批发部')
  // Only the bill on screen is emptied. The draft of the first customer is kept and returns when
  // he is chosen again below.
  await button(page, '切换客户，清空商品').tap()
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()
  await change('中华惠民批发部', '厦港聚友便利店')
  await expect(page.getByRole('article')).toHaveCount(1)
})

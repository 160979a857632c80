/*
 * Drives the app by touch and checks which page, menu or question stands on top after double taps,
 * the back key and a reload. Each test signs in through the company fixture first, then acts on
 * the page and waits for what should be visible. The double taps go through one helper that sends
 * raw touches, because a locator's own tap would wait for its target between the two.
 */
import type { Locator } from '@playwright/test'
import { openBill } from './bill.ts'
import { expect, openPage, test } from './company.ts'

/** Two taps on the same spot, faster than any page moves. */
async function doubleTap(target: Locator) {
  // A trial tap waits until the target is visible, still and reachable but doesn't touch it, so
  // the box read next is that of a settled element.
  await target.tap({ trial: true })
  const { x, y, width, height } = (await target.boundingBox())!
  // Raw touches wait for nothing: the second lands on whatever lies there by then. A button at x
  // 20 with width 100 is touched twice at x 70.
  for (let i = 0; i < 2; i++) await target.page().touchscreen.tap(x + width / 2, y + height / 2)
}

test('a double tap opens one page and closes one, and the back key closes what lies on top', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'sales')
  const title = (text: string) => page.getByRole('heading', { name: text, exact: true })
  const leave = page.getByRole('button', { name: '退出登录' })
  const question = page.getByText('你确定要退出登录么？')

  await page.getByRole('button', { name: '我的' }).tap()
  await doubleTap(page.getByRole('button', { name: '林小燕' }))
  await expect(leave).toBeVisible()
  await doubleTap(page.getByRole('button', { name: '修改密码' }))
  await expect(title('修改密码')).toBeVisible()
  // Pages beneath may still have a back button of their own, and a locator with two matches would
  // throw.
  await doubleTap(page.getByRole('button', { name: '返回' }).last())
  await expect(title('个人信息')).toBeVisible()

  await leave.tap()
  await expect(question).toBeVisible()
  // The first step back may take away just the question, the second the page under it.
  await page.goBack()
  await expect(question).toBeHidden()
  await expect(title('个人信息')).toBeVisible()
  await page.goBack()
  await expect(title('我的')).toBeVisible()
})

test('the second tap of a double one does not close the menu that the first has opened', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'sales')
  await openPage(page, 'pages/functions/customerListNew?isSettlement=1&menuID=49')
  await doubleTap(page.getByRole('button', { name: '筛选' }))
  await expect(page.getByRole('button', { name: '清除' })).toBeVisible()
  await openPage(page, 'pages/functions/entry/orderShopping')
  await doubleTap(page.getByRole('button', { name: '更多', exact: true }))
  await expect(page.getByText('清空数据')).toBeVisible()
  await page.getByText('清空数据').tap()
  await expect(page.getByText('你确定要清空数据么？')).toBeVisible()
})

test('a reload from deep inside signs in again and begins at the home tab', async ({ page, company }) => {
  await company.signIn(page, 'sales', { isRemembered: true })
  const home = page.getByText('HI,欢迎登录鹭航通')
  await openBill(page)
  // Home must be seen to be gone first, or finding it after the reload would prove nothing.
  await expect(home).toBeHidden()

  await page.reload()
  await expect(home).toBeVisible()
  await page.getByRole('button', { name: '常用功能' }).tap()
  await expect(home).toBeHidden()
  await page.goBack()
  await expect(home).toBeVisible()
})

test('a tap that opens something is the only one until that stands, and who goes back is not followed', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'sales')
  await page.getByRole('button', { name: '工作台' }).tap()
  // The answer is held for two seconds, which leaves time for a second tap and a step back while
  // the first page is still awaited.
  await company.control({ path: 'selectVehicleWarehouse', delay: 2000 })
  const menu = (name: string) => page.getByRole('button', { name, exact: true })
  await menu('车辆库存').tap()
  await expect(page.getByRole('main').locator('[aria-busy]')).toBeVisible()
  const { x, y } = (await menu('综合开单').boundingBox())!
  // A touch at coordinates, because a locator's tap would wait until the button can be reached
  // again and so miss the busy moment.
  await page.touchscreen.tap(x + 5, y + 5)
  await page.goBack()
  // What was given up would be there by now.
  await page.waitForTimeout(2500)
  // The 2.5 seconds outlast the delay of 2, so a late page would be visible here. A second visible
  // route would also fail this line, as the locator must match one element.
  await expect(page.locator('[data-route]:visible')).toHaveAttribute('data-route', 'pages/index/functions')
  await menu('综合开单').tap()
  await expect(page.getByRole('button', { name: '请选择客户' })).toBeVisible()
})

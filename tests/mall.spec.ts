/*
 * Orders in the mall, from cart to receipt, while the server is told to fail at chosen moments.
 * Locators are bound to the visible page or to a route, so that a page lying beneath isn't hit;
 * being evaluated anew at each use, one locator can follow a list as it shrinks. The first test
 * carries the order number from the buyer to the owner, the second one starts with a failed
 * sign-in to the mall.
 */
import type { Page } from '@playwright/test'
import { expect, openPage, test } from './company'

const shown = (page: Page) => page.locator('[data-route]:visible')
const article = (page: Page, name: string) => shown(page).getByRole('article').filter({ hasText: name })
const pageOf = (page: Page, name: string) => page.locator(`[data-route="pages/mall/${name}"]`)
const GOODS = '皓齿牙膏 留兰香 180g'

/** From the list into the cart, in one colour. */
async function take(page: Page, colour: string) {
  await article(page, GOODS).getByRole('button', { name: '加入购物车' }).tap()
  await page.getByRole('button', { name: colour }).tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await expect(page.getByText('添加购物车成功')).toBeVisible()
}

test('two colours, another quantity and a new address become one order, which the owner finds', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'sales')
  await openPage(page, '/pages/mall/mallList')
  await take(page, '红色')
  await take(page, '金色')
  await page.getByRole('navigation', { name: '商城' }).getByText('购物车').tap()

  // What has lapsed stops the order, and can be removed.
  const lapsed = article(page, '已失效')
  // Ticks what has lapsed as well, so that the checkout is refused.
  await shown(page).getByRole('checkbox', { name: '全选' }).tap()
  await page.getByRole('button', { name: '结算' }).tap()
  await expect(page.getByText('商品已失效')).toBeVisible()
  // The same box again unticks everything; deletion then takes just the lapsed goods ticked next.
  await shown(page).getByRole('checkbox', { name: '全选' }).tap()
  await lapsed.getByRole('checkbox').tap()
  await page.getByRole('button', { name: '编辑' }).tap()
  await page.getByRole('button', { name: '删除' }).tap()
  await expect(lapsed).toHaveCount(0)
  await page.getByRole('button', { name: '完成' }).tap()

  // 460.5 in red, 464.5 in gold: the order has the quantity that was typed last.
  await shown(page).getByRole('checkbox', { name: '全选' }).tap()
  // 3 × 460.5 + 1 × 464.5 = 1381.5 + 464.5 = 1846; the checkout follows without leaving the field
  // first.
  await article(page, '红色').getByRole('textbox').fill('3')
  await page.getByRole('button', { name: '结算' }).tap()
  await expect(pageOf(page, 'orderDetail')).toContainText('￥1846')

  await pageOf(page, 'orderDetail').getByText('湖滨南路').tap()
  await page.getByRole('button', { name: '添加新的收货地址' }).tap()
  await page.getByPlaceholder('请输入姓名').fill('许阿明')
  await page.getByPlaceholder('请输入手机号').fill('13900001111')
  await page.getByPlaceholder('请选择地址').tap()
  await page.getByRole('button', { name: '确认' }).tap()
  await page.getByPlaceholder('请输入详细地址').fill('鼓楼外大街1号')
  await page.getByRole('button', { name: '保存信息' }).tap()
  // The order stays in sight although it can't be priced again.
  await company.control({ path: 'order/generateConfirmOrder', code: 500 })
  await page.getByRole('button', { name: '许阿明' }).tap()
  await expect(pageOf(page, 'orderDetail').getByText('鼓楼外大街1号')).toBeVisible()

  await company.control({ path: 'order/generateOrder', isLost: true })
  await page.getByRole('button', { name: '提交订单' }).tap()
  await page.getByRole('dialog').getByRole('button').tap()
  await expect(page.getByText('购物车空空如也')).toBeVisible()
  await page.getByRole('navigation', { name: '商城' }).getByText('订单').tap()
  const placed = article(page, '待审核').filter({ hasText: '1846' })
  // The buyer got no answer, yet the order is there, and just once.
  await expect(placed).toHaveCount(1)
  // Strips the first run of non-digits, which leaves the bare number when a label stands before
  // it.
  const number = (await placed.getByRole('link').innerText()).replace(/\D+/, '')

  await company.signIn(page, 'boss')
  await openPage(page, '/pages/mall/orderList?mallType=2&type=-1')
  await page.getByRole('button', { name: '筛选' }).tap()
  await page.getByPlaceholder('请选择下单客户').tap()
  await page.getByRole('button', { name: '林小燕' }).tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await expect(shown(page).getByText('筛选条件: 下单客户：林小燕；')).toBeVisible()
  await article(page, number).getByRole('link').tap()
  await expect(pageOf(page, 'orderDetail').getByText('鼓楼外大街1号')).toBeVisible()
  // The owner can look at the order, but isn't offered the buyer's confirmation of receipt.
  await expect(page.getByRole('button', { name: '确认收货' })).toHaveCount(0)
})

test('the shop opens although the sign-in to it failed with the login, and when its token has ended', async ({
  page,
  company,
}) => {
  // Has to precede the sign-in, which is where the failure is to happen.
  await company.control({ path: '/mall/sso/login', code: 500 })
  await company.signIn(page, 'sales')
  await openPage(page, '/pages/mall/orderList?type=-1&mallType=1')
  const waiting = shown(page).getByRole('button', { name: '确认收货' })
  await expect(waiting).toHaveCount(2)

  // One is confirmed in the list, the other one on its page.
  await company.control({ path: 'confirmReceiveOrder', code: 401 })
  await waiting.first().tap()
  // The count falls although the confirmation was set to meet a 401: it went through in the end.
  await expect(waiting).toHaveCount(1)
  await article(page, '确认收货').getByRole('link').tap()
  await pageOf(page, 'orderDetail').getByRole('button', { name: '确认收货' }).tap()
  await expect(shown(page).getByText('已完成')).toBeVisible()
  await page.getByRole('button', { name: '返回' }).last().tap()
  // Back in the list the order confirmed on its own page must have lost its button, too.
  await expect(waiting).toHaveCount(0)
})

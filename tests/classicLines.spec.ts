/*
 * Takes orders through the older pages, where goods go into a cart and the cart is submitted. One
 * walk mixes sets, promised goods, an earlier price and flavours in a single order and reads the
 * lines that are sent. The other pays partly ahead at a meeting, survives a restart of the app,
 * and follows the goods as they are owed, ordered back and copied from the history. The helpers
 * look at the visible page or the latest field, as pages left behind may stay in the document.
 */
import type { Page } from '@playwright/test'
import { agree, button, inTown, killApp, SHOP, WATER } from './bill.ts'
import { expect, openPage, test } from './company.ts'

test.use(inTown)

/**
 * Pages that are hidden keep their cards, so the search is bound to the visible one.
 */
const cards = (page: Page) => page.locator('[data-route]:visible').getByRole('article')
const toast = (page: Page) => page.getByRole('status')
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true }).last()
const addToCart = async (page: Page) => {
  const add = page.getByRole('button', { name: '加入购物车', exact: true })
  await add.tap()
  // The button goes away with the page of the goods, so the caller is back at the list when this
  // returns.
  await expect(add).toBeHidden()
}

test('an order with flavours, sets, promised goods and an earlier price adds up', async ({
  page,
  company,
}) => {
  test.slow()
  await company.signIn(page, 'sales')
  // Goods were promised to this shop, and it has bought before.
  await openPage(page, '/pages/functions/order/chooseWareHouse?id=300003&name=中华阿珍批发部&order=1')
  await button(page, '鹭岛总仓').tap()

  await button(page, '促销').tap()
  const set = cards(page).filter({ hasText: '/组' }).first()
  await set.getByRole('button', { name: '加入购物车' }).tap()
  await expect(toast(page)).toHaveText('加入购物车成功')
  // The same set is added a second time, now through its own page. It stays one line in the cart,
  // with 2 as its number of sets.
  await set.getByRole('heading').tap()
  await expect(page.getByRole('heading', { name: '促销录入' })).toBeVisible()
  await addToCart(page)

  await button(page, '商品兑付').tap()
  await cards(page).filter({ hasNotText: '/组' }).nth(1).tap()
  await field(page, '箱数量').fill('1')
  await addToCart(page)

  // Offers can't be searched.
  await button(page, '搜索').tap()
  // The search leaves the promised goods and lights 全部 instead.
  await expect(button(page, '全部')).toHaveClass(/chosen/)

  await button(page, '历史').tap()
  await expect(button(page, '历史')).toHaveClass(/chosen/)
  await cards(page).filter({ hasNotText: '/组' }).first().tap()
  await field(page, '箱数量').fill('1')
  await addToCart(page)

  await page.getByPlaceholder('请输入商品名称').fill('多口味')
  await page.getByRole('button', { name: '口味', exact: true }).first().tap()
  // Each flavour has a box field of its own whose label ends the same way.
  const flavours = page.getByRole('textbox', { name: /箱数量$/ })
  await flavours.first().fill('1')
  await flavours.nth(1).fill('2')
  await flavours.nth(2).fill('1')
  await addToCart(page)

  // One line for the set, one for the promised goods, one from the history and three for the
  // flavours.
  await button(page, '购物车（6）').tap()
  await expect(page.getByRole('textbox', { name: '组数' })).toHaveValue('2')
  // A locator is looked up anew at each use. After the deletion below, `bought` and `asked`
  // therefore mean the card that has moved up.
  const bought = cards(page)
    .filter({ has: page.getByRole('button', { name: '历史' }) })
    .first()
  await bought.getByRole('button', { name: '历史' }).tap()
  const earlier = cards(page).filter({ hasText: '￥' }).first()
  await expect(page.getByRole('tab', { name: '历史记录' })).toBeVisible()
  // From a text such as ￥12.5x3箱 this takes the price 12.5 and the unit 箱, which names the price
  // field to look at.
  const [, price, unit] = /￥([\d.]+)x[\d.]+(\D)/.exec(await earlier.innerText())!
  await earlier.tap()
  const asked = bought.getByRole('textbox', { name: `${unit}单价` })
  await expect(asked).toHaveValue(price!)

  // On some phones the field keeps the focus when a button is tapped. The copy that moves up stays as it is.
  await bought.getByRole('button', { name: '复制' }).tap()
  await expect(toast(page)).toHaveText('复制成功')
  // The new price is typed but the field is not left, so it is still being edited when its line is
  // deleted.
  await asked.fill('1')
  // A click made by script does not move the focus, unlike a tap by Playwright.
  await bought.getByRole('button', { name: '删除' }).evaluate((deletion: HTMLElement) => deletion.click())
  await agree(page, '你确定要删除该商品么？')
  await expect(toast(page)).toHaveText('删除成功')
  await expect(asked).toHaveValue(price!)

  await button(page, '提交').tap()
  const sent = page.waitForRequest(/addSalOrderForMobile/)
  await page.getByRole('dialog').getByRole('button', { name: '提交' }).tap()
  // The order is sent as a form, with its lines as JSON in one of the fields.
  const order = new URLSearchParams((await sent).postData()!)
  // The server refuses an order whose goods don't come to its total.
  await expect(toast(page)).toHaveText('提交成功')
  const lines = JSON.parse(order.get('itemList')!) as { flavorDesc?: string; isLargess: string }[]
  // Each flavour is a line of its own in the order.
  expect(lines.filter(({ flavorDesc }) => flavorDesc)).toHaveLength(3)
  expect(lines.filter(({ isLargess }) => isLargess === 'F')).toHaveLength(1)
})

test('what is ordered and paid ahead at a meeting is owed, and can be ordered back', async ({
  page: first,
  company,
}) => {
  test.slow()
  // Without rights for each menu nothing is printed after a save.
  await company.control({ settings: { enterpriseVersion: 99 } })
  // The shop has paid 30 ahead, which the settlement below uses up.
  await company.control({ advance: 30, customerName: SHOP })
  await company.signIn(first, 'sales', { isRemembered: true })
  await openPage(first, '/pages/functions/booking/orderFirst')
  await button(first, /^订货会/).tap()
  await button(first, '春季饮料订货会').tap()
  await button(first, /^客户/).tap()
  await cards(first).getByText(SHOP).tap()
  await button(first, '确定').tap()
  await first.getByPlaceholder('请输入商品名称').fill(WATER)
  await expect(cards(first)).toHaveCount(1)
  await cards(first).tap()
  await field(first, '箱数量').fill('2')
  await addToCart(first)

  // The customer and the cart must come back in the page that killApp returns; the old one is not
  // used again.
  const page = await killApp(first, company)
  await openPage(page, '/pages/functions/booking/orderFirst')
  await expect(button(page, /^客户/)).toContainText(SHOP)
  await button(page, '确定').tap()
  await button(page, '购物车（1）').tap()
  await cards(page).getByText('2箱').tap()
  await field(page, '箱数量').fill('3')
  await button(page, '确认').tap()
  await expect(cards(page)).toContainText('3箱')

  await button(page, '提交').tap()
  await button(page, '预收优先').tap()
  // Three boxes come to 120. The 30 paid ahead go first, and 90 are left to pay.
  await expect(field(page, '预收')).toHaveValue('30')
  await expect(field(page, '实收金额')).toHaveValue('90')
  await button(page, '提交').tap()
  await page.getByRole('dialog').getByRole('button', { name: '提交' }).tap()
  await expect(toast(page)).toHaveText('提交成功')
  // Back where it began, without a meeting.
  await expect(button(page, /^订货会/)).not.toContainText('春季')

  await openPage(page, '/pages/functions/surplus/surplusGoods')
  await page.getByPlaceholder('请输入客户名称').fill(SHOP)
  // What was ordered at the meeting is now owed to the shop: all three boxes, worth 120.
  await expect(button(page, /余货: /)).toContainText('3箱')
  await button(page, /余货: /).tap()
  await expect(cards(page)).toContainText('￥+120')

  await openPage(page, '/pages/functions/signList?order=2')
  await cards(page).getByText(SHOP).tap()
  // Goods that are owed are ordered back under a tab of their own.
  await page.getByRole('tab', { name: '还货' }).tap()
  await button(page, '鹭岛总仓').tap()
  await cards(page).getByText(WATER).tap()
  await field(page, '箱数量').fill('1')
  await addToCart(page)
  await button(page, '购物车（1）').tap()
  await button(page, '提交').tap()
  await page.getByRole('dialog').getByRole('button', { name: '提交' }).tap()
  await expect(toast(page)).toHaveText('提交成功')
  // Back among the goods.
  await expect(page.getByPlaceholder('请输入商品名称')).toBeVisible()

  await openPage(page, '/pages/report/visitBillDetail?type=1&title=历史单据')
  await page.getByRole('tab', { name: /^订货/ }).tap()
  await page.getByRole('button', { name: /^1 ?\D/ }).tap()
  await button(page, '操作').tap()
  await page.getByRole('button', { name: '复制', exact: true }).tap()
  // The copy has the three boxes of the order at the meeting, not the two it began with.
  await expect(cards(page).last()).toContainText('3箱')
  await button(page, '添加').tap()
  // Goods can be added to the copy, so it is a bill to be edited and not just a view.
  await expect(page.getByPlaceholder('请输入商品名称').last()).toBeVisible()
})

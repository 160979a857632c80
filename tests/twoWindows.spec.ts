import type { BrowserContext, Page } from '@playwright/test'
import {
  agree,
  button,
  chooseCustomer,
  findGoods,
  inTown,
  openBill,
  OTHER_SHOP,
  settle,
  SHOP,
  startBill,
  takeGoods,
  WATER,
} from './bill.ts'
import { expect, openPage, test } from './company.ts'

test.use(inTown)

/** Another window finds the bill that is open in the first one. */
async function openSecond(context: BrowserContext, signIn: (page: Page) => Promise<void>): Promise<Page> {
  const page = await context.newPage()
  await signIn(page)
  await openBill(page)
  await expect(page.getByRole('article')).toContainText(WATER)
  return page
}

test('bills that are begun in two windows are both kept', async ({ page, context, company }) => {
  await company.signIn(page, 'sales', { isRemembered: true })
  await startBill(page)
  const second = await openSecond(context, (window) => company.open(window))
  await chooseCustomer(second, OTHER_SHOP, SHOP)
  await button(second, '切换客户，清空商品').tap()
  await (await findGoods(second, WATER)).getByRole('checkbox').tap()
  await takeGoods(second)

  await expect(page.getByRole('article')).toContainText(WATER)
  await company.open(page)
  await openBill(page)
  await expect(button(page, OTHER_SHOP)).toBeVisible()
  await chooseCustomer(page, SHOP, OTHER_SHOP)
  await expect(page.getByRole('dialog')).toContainText(`${SHOP}有未提交的单据`)
})

test('a bill that is open in two windows is sent once', async ({ page, context, company }) => {
  await company.signIn(page, 'sales')
  await startBill(page)
  // Signing in by hand doesn't throw the first one out.
  const second = await openSecond(context, (window) => company.signIn(window, 'sales'))
  await settle(page)
  await settle(second)
  await button(page, '结账').tap()
  await agree(page, '你确定要提交么？', '提交')
  await expect(page.getByText('提交成功')).toBeVisible()

  await button(second, '结账').tap()
  await expect(second.getByText('该单据已在其他窗口处理')).toBeVisible()
  await button(second, '返回').tap()
  await expect(second.getByText('您还未添加任何商品')).toBeVisible()
})

test('goods that were picked for one customer are not sold to the one of another window', async ({
  page,
  context,
  company,
}) => {
  test.slow()
  const take = async (window: Page, shop: string) => {
    await openPage(window, 'pages/functions/signList?order=6')
    await window.getByRole('article').getByText(shop).tap()
    await window.getByRole('tab', { name: '退货' }).tap()
    await button(window, '退货仓').tap()
    const begun = window.getByText(/有未提交的单据/)
    const search = window.getByPlaceholder('请输入商品名称')
    await begun.or(search).first().waitFor()
    if (await begun.isVisible()) await agree(window, '有未提交的单据')
    await search.fill(WATER)
    await expect(window.getByRole('article')).toHaveCount(1)
    await window.getByRole('article').tap()
    await window.getByRole('textbox', { name: '箱数量' }).first().fill('1')
    await button(window, '加入购物车').tap()
    await expect(button(window, '购物车（1）')).toBeVisible()
  }
  await company.signIn(page, 'sales', { isRemembered: true })
  await take(page, SHOP)
  await button(page, '购物车（1）').tap()
  await button(page, '结算').tap()
  await expect(page.getByRole('heading', { name: '结算' })).toBeVisible()

  const second = await context.newPage()
  await company.open(second)
  await take(second, OTHER_SHOP)
  await button(page, '提交').tap()
  await expect(page.getByText('该单据已在其他窗口处理')).toBeVisible()
})

test('nobody works on in the name of a colleague who signs in in another window', async ({
  page,
  context,
  company,
}) => {
  await company.signIn(page, 'sales')
  await startBill(page)
  const second = await context.newPage()
  await company.signIn(second, 'boss')
  await expect(page.getByPlaceholder('请输入用户名')).toBeVisible()
  await openBill(second)
  await expect(second.getByText('您还未添加任何商品')).toBeVisible()

  await company.signIn(page, 'sales')
  await openBill(page)
  await chooseCustomer(page)
  await expect(page.getByRole('article')).toContainText(WATER)
})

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
import { expect, test } from './company.ts'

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

/*
 * Runs an order, a sale from the warehouse and a collection of debts against a server whose
 * answers are untidy, then compares the amounts in the stored bills. The untidy mode is switched
 * on before the sign-in, so the whole session works with such answers. A number taken as text
 * would show up as a wrong sum or a wrong rest to be paid.
 */
import type { Bill, CompositeBill } from '../demo/company/book.ts'
import {
  agree,
  boxButton,
  button,
  chooseCustomer,
  findGoods,
  inTown,
  openBill,
  settle,
  SHOP,
  takeGoods,
  WATER,
} from './bill.ts'
import { expect, openPage, test } from './company.ts'

test.use(inTown)

test('a server that leaves fields empty and writes numbers as texts gets the right amounts', async ({
  page,
  company,
}) => {
  test.slow()
  // Without rights for each menu nothing is printed after a save.
  await company.control({ settings: { enterpriseVersion: 99 } })
  // The answer is the number of the bill that is owed; the checkbox in the list of collections is
  // found by it later.
  const debt = await company.control<string>({ debt: 100, customerName: SHOP })
  await company.control({ isUntidy: true })
  await company.signIn(page, 'sales')
  const top = page.locator('[data-route]:visible')
  const toast = page.getByRole('status')

  await openBill(page)
  await chooseCustomer(page)
  const water = await findGoods(page, WATER)
  await water.getByRole('checkbox').tap()
  await boxButton(water).tap()
  const editor = page.getByRole('dialog')
  // Adds one box as a gift beside the paid one. The price of 40 is therefore counted once, and the
  // stored bill has two lines: 40 for the sale and 0 for the gift.
  await editor.getByRole('button', { name: '赠品' }).tap()
  await editor.getByRole('button', { name: '增加' }).tap()
  await editor.getByRole('button', { name: '确定' }).tap()
  await takeGoods(page)
  await settle(page)
  await expect(page.getByText('应收金额')).toContainText('40元')
  await button(page, '现款').tap()
  await button(page, '结账').tap()
  await agree(page, '你确定要提交么？', '提交')
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()
  const composite = (await company.control<CompositeBill[]>({ savedBills: true })).at(-1)
  expect(composite!.bills[0]!.lines).toMatchObject([
    { isLargess: 'Z', salUnitQty: 1, totalAmt: 40 },
    { isLargess: 'L', salUnitQty: 1, totalAmt: 0 },
  ])

  await openPage(page, 'pages/functions/signList?order=6')
  await top.getByRole('article').getByText(SHOP).tap()
  await button(page, '鹭岛总仓').tap()
  await page.getByPlaceholder('请输入商品名称').fill(WATER)
  await expect(top.getByRole('article')).toHaveCount(1)
  await top.getByRole('article').tap()
  await page.getByRole('textbox', { name: '箱数量' }).first().fill('2')
  await button(page, '加入购物车').tap()
  await button(page, '购物车（1）').tap()
  await button(page, '结算').tap()
  // Waits until the balance of the shop has been read, since the settlement needs it before it can
  // be submitted.
  await expect(top.getByText(/^预收余额：/)).toBeVisible()
  await button(page, '提交').tap()
  await agree(page, '你确定要提交么？', '提交')
  await expect(toast).toHaveText('提交成功')
  const sale = (await company.control<Bill[]>({ savedBills: 'XSD' })).at(-1)
  // Two boxes at 40 make 80. No payment was typed, so the full amount counts as paid and nothing
  // is left owing.
  expect(sale).toMatchObject({ totalAmt: 80, payAmt: 80, arrearAmt: 0 })
  await expect(page.getByRole('heading', { name: '选择仓库' })).toBeVisible()

  await openPage(page, '/pages/functions/collect/collectionBillList')
  await button(page, '筛选').tap()
  await page.getByRole('textbox', { name: '客户名称' }).last().tap()
  await top.getByRole('article').getByText(SHOP).tap()
  await button(page, '确定').tap()
  await page.getByRole('checkbox', { name: debt }).tap()
  await button(page, '确定').tap()
  await button(page, '提交').tap()
  await agree(page, '你确定要提交么？', '提交')
  await expect(toast).toHaveText('提交成功')
  const collection = (await company.control<Bill[]>({ savedBills: 'SKD' })).at(-1)
  // Exactly the debt that was set up at the start, as a number and not as a text.
  expect(collection).toMatchObject({ totalAmt: 100 })
})

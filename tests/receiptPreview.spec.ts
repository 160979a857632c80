/*
 * Compares the receipt previewed from the cart with the one shown after saving.
 */
import { button, inTown, settle, startBill, WATER } from './bill.ts'
import { expect, test } from './company.ts'

test.use(inTown)

test('a bill has the same goods and sums on its receipt before and after it is saved', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'sales')
  await startBill(page)
  const receipt = page.getByRole('region', { name: '小票' })
  // Cuts out the part from 销售单 to the total, so that what stands around it, such as the bill
  // number, may differ.
  const goods = async () => /销售单[^]*合计金额：\s*[\d.]+/.exec(await receipt.innerText())?.[0]

  await button(page, '打印').tap()
  await expect(receipt).toContainText(WATER)
  const before = await goods()
  expect(before).toMatch(/40\.00$/)
  await page.goBack()
  await expect(receipt).toBeHidden()

  await settle(page)
  await button(page, '结账').tap()
  await button(page, '提交').tap()
  await expect(receipt).toContainText('单号：ZHD')
  expect(await goods()).toBe(before)
})

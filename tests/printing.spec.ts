import { button, inTown, settle, startBill } from './bill.ts'
import { expect, test } from './company.ts'

test.use(inTown)

test('a sold bill is printed on the way that the salesman chooses, and the next bill begins', async ({
  page,
  company,
}) => {
  // The printer that he chose some day.
  await page.addInitScript(() => localStorage.setItem('remotePrint', '{"id":"701"}'))
  await company.signIn(page, 'sales')
  await startBill(page)
  await settle(page)
  await button(page, '结账').tap()
  await button(page, '提交').tap()

  await expect(page.getByText('打印选择')).toBeVisible()
  await button(page, '远程打印').tap()
  await expect(page.getByRole('status')).toHaveText('创建打印任务成功，请勿重复提交')
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()
})

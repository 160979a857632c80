import { expect, test } from './company.ts'

test.use({ permissions: ['geolocation'], geolocation: { latitude: 24.48, longitude: 118.09 } })

test('a sold bill is printed on the way that the salesman chooses, and the next bill begins', async ({
  page,
  company,
}) => {
  // The printer that he chose some day.
  await page.addInitScript(() => localStorage.setItem('remotePrint', '{"id":"701"}'))
  const button = (name: string) => page.getByRole('button', { name }).last()
  await company.signIn(page, 'sales')
  await button('工作台').tap()
  await button('综合开单').tap()
  await button('请选择客户').tap()
  await page.getByRole('article').getByRole('button').first().tap()
  await button('添加商品').tap()
  await page.getByRole('checkbox').first().tap()
  await button('选好了').tap()
  await button('结账').tap()
  await expect(page.getByRole('heading', { name: '结算' })).toBeVisible()
  await button('结账').tap()
  await button('提交').tap()

  await expect(page.getByText('打印选择')).toBeVisible()
  await button('远程打印').tap()
  await expect(page.getByRole('status')).toHaveText('创建打印任务成功，请勿重复提交')
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()
})

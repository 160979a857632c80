import type { Page } from '@playwright/test'
import { expect, openPage, test } from './company'

const on = (page: Page, name: string) => page.locator(`[data-route="pages/functions/goodsProfile/${name}"]`)
const cell = (page: Page, name: string) => on(page, 'addGoods').getByRole('textbox', { name, exact: true })

test('goods of 24 a carton are copied as 12: the bottle keeps its price, the carton costs twelve of them', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'boss')
  await page.getByRole('navigation').getByText('工作台').tap()
  await page.getByRole('button', { name: '商品档案' }).tap()
  const list = on(page, 'goodsList')
  await list.getByPlaceholder('请输入商品名称、条码等').fill('可乐熊 汽水 330ml')
  await list.getByRole('button', { name: '搜索' }).tap()
  await list.getByRole('article').first().getByRole('button').first().tap()
  await on(page, 'goodsDetails').getByRole('button', { name: '复制' }).tap()

  // Passing through the cells changes nothing.
  const bottle = cell(page, '标准价 罐')
  const [price, carton] = [await bottle.inputValue(), await cell(page, '标准价 箱').inputValue()]
  for (const name of ['标准价 箱', '标准价 提', '标准价 罐']) await cell(page, name).focus()
  expect([await bottle.inputValue(), await cell(page, '标准价 箱').inputValue()]).toEqual([price, carton])

  const form = on(page, 'addGoods')
  await form.getByLabel('商品名称').fill('试销汽水 12罐装')
  await form.getByLabel('转换比 大单位 1箱=').fill('12')
  await expect(cell(page, '标准价 箱')).toHaveValue(String(Math.round(12 * Number(price) * 10_000) / 10_000))
  await expect(bottle).toHaveValue(price)
  await form.getByRole('tab', { name: '多口味' }).tap()
  await form.getByRole('button', { name: '新增' }).first().tap()
  await page.getByPlaceholder('请输入').last().fill('青柠味')
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await form.getByRole('button', { name: '提交' }).tap()
  await expect(page.getByText('成功', { exact: true })).toBeVisible()
  await expect(list.getByRole('article').first()).toContainText('试销汽水 12罐装')

  // It can be found where goods are sold, and no longer once it is void.
  await list.getByRole('article').first().getByRole('button').first().tap()
  await on(page, 'goodsDetails').getByRole('button', { name: '作废' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await expect(on(page, 'goodsDetails')).toHaveCount(0)
  await expect(list.getByText('试销汽水 12罐装')).toHaveCount(0)
})

test('a new van and a salesman for it, who signs in with the password that was shown', async ({
  page,
  company,
}) => {
  const at = (name: string) => page.locator(`[data-route="pages/define/${name}"]`)
  await company.signIn(page, 'boss')
  await page.getByRole('navigation').getByText('工作台').tap()
  await page.getByRole('button', { name: '库房档案' }).tap()
  await page.getByRole('button', { name: '添加' }).tap()
  await at('addWarehouse').getByPlaceholder('请输入仓库名称').fill('新车_1')
  await at('addWarehouse').getByPlaceholder('请选择仓库类型').tap()
  await page.getByRole('dialog').getByText('车库', { exact: true }).tap()
  await at('addWarehouse').getByRole('checkbox', { name: '允许负库存出库' }).tap()
  await at('addWarehouse').getByRole('button', { name: '提交' }).tap()
  await expect(at('addWarehouse')).toHaveCount(0)

  await openPage(page, '/pages/define/addSalesman')
  const form = at('addSalesman')
  await form.getByPlaceholder('请输入员工名').fill('周小船')
  await form.getByPlaceholder('请输入登录名').fill('zhouxc')
  await form.getByPlaceholder('请选择账户类型').tap()
  await page.getByRole('dialog').getByText('手机端账号').tap()
  await form.getByPlaceholder('请选择角色').tap()
  await page.getByRole('dialog').getByText('业务员').tap()
  await form.getByPlaceholder('请选择车库').tap()
  await at('correspondSalesman').getByRole('button', { name: '新车_1' }).tap()
  await at('correspondSalesman').getByRole('button', { name: '确定' }).tap()
  await form.getByRole('button', { name: '提交' }).tap()
  await expect(form).toHaveCount(0)

  await openPage(page, '/pages/define/userList')
  await at('userList').getByPlaceholder('搜索').fill('周小船')
  await at('userList').getByRole('button', { name: '搜索' }).tap()
  await at('userList').getByRole('button', { name: '周小船' }).tap()
  await at('salesmanDefine').getByRole('button', { name: '操作' }).tap()
  await page.getByRole('button', { name: '重置密码' }).tap()
  const question = page.getByText(/你的密码将重置为/)
  const password = /\d{6}/.exec(await question.innerText())![0]
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await expect(at('salesmanDefine')).toHaveCount(0)

  await company.open(page)
  await page.getByPlaceholder('请输入用户名').fill('zhouxc')
  await page.getByPlaceholder('请输入密码').fill(password)
  await page.getByRole('checkbox', { name: '登录即代表同意' }).check()
  await page.getByRole('button', { name: '登录' }).tap()
  await page.getByRole('navigation').getByText('我的').tap()
  await expect(page.getByText('周小船').first()).toBeVisible()
})

import type { Page } from '@playwright/test'
import { expect, test } from './company'

const at = (page: Page, route: string) => page.locator(`[data-route="pages/${route}"]`)

test('a keeper copies a carton of 24 as 12 under a new category; its price is typed once', async ({
  page,
  company,
}) => {
  test.setTimeout(120_000)
  await company.signIn(page, 'keeper')
  await page.getByRole('navigation').getByText('工作台').tap()
  await page.getByRole('button', { name: '商品档案' }).tap()
  const list = at(page, 'common/itemDetail')
  await list.getByPlaceholder('请输入商品名称').fill('可乐熊 汽水 330ml')
  await list.getByRole('button', { name: '搜索' }).tap()
  await list
    .getByRole('button', { name: /可乐熊.*330ml/ })
    .first()
    .tap()
  const card = at(page, 'define/itemDefine')
  await expect(card).toContainText('1箱=24罐')
  await expect(card).not.toContainText('成本价')
  await card.getByRole('button', { name: '复制' }).tap()

  const form = at(page, 'define/addItem')
  await form.getByLabel('商品名称').fill('试销汽水')
  await form.getByPlaceholder('请选择单位').tap()
  const units = at(page, 'define/item/setUnit')
  await units.getByLabel('转换比（大） 1箱=').fill('12')
  await units.getByRole('button', { name: '确定' }).tap()
  await expect(form.getByRole('button', { name: /标准价/ })).toContainText('点击设置价格')
  await form.getByRole('button', { name: /标准价/ }).tap()
  const price = at(page, 'define/item/setPrice')
  await price.getByLabel('小单位(罐)').fill('1.5')
  await expect(price.getByLabel('大单位(箱)')).toHaveValue('18')
  await price.getByRole('button', { name: '确定' }).tap()
  await expect(form.getByRole('button', { name: /标准价/ })).toContainText('￥18/箱')

  await form.getByPlaceholder('请选择类别').tap()
  const categories = at(page, 'common/brandDetail')
  await categories.getByRole('button', { name: '添加小类别' }).tap()
  await page.getByPlaceholder('请输入小类别').fill('试销品')
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await categories.getByRole('button', { name: '试销品' }).tap()
  await form.getByRole('button', { name: '提交' }).tap()
  await expect(form).toHaveCount(0)

  // What the keeper never saw is as it was.
  await page.getByRole('button', { name: '返回' }).last().tap()
  await list.getByPlaceholder('请输入商品名称').fill('试销汽水')
  await list.getByRole('button', { name: '搜索' }).tap()
  await list.getByRole('button', { name: /试销汽水/ }).tap()
  await expect(card).toContainText('1箱=12罐')
  await expect(card).toContainText('试销品')
  await expect(card).toContainText('￥18/箱')
})

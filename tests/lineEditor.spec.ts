import type { Page } from '@playwright/test'
import { expect, test } from './company.ts'

test.use({ permissions: ['geolocation'], geolocation: { latitude: 24.48, longitude: 118.08 } })

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last()

const SHOP = '厦港聚友便利店'

/** A new bill for a shop near by, and the line editor on the first goods, of which one box is taken. */
async function openEditor(page: Page) {
  await button(page, '工作台').tap()
  await button(page, '综合开单').tap()
  await button(page, '请选择客户').tap()
  await page.getByText(SHOP).tap()
  await button(page, '添加商品').tap()
  await page.getByRole('checkbox').first().tap()
  await page.getByRole('article').getByRole('button', { name: '箱', exact: true }).first().tap()
  return page.getByRole('dialog')
}

test('a gift and a return with its cause go into the bill, and the bill to another customer', async ({
  page,
  company,
}) => {
  await company.signIn(page, 'sales')
  const editor = await openEditor(page)
  const more = editor.getByRole('button', { name: '增加' })
  await editor.getByRole('button', { name: '赠品' }).tap()
  await more.tap()
  await editor.getByRole('tab', { name: '退货' }).tap()
  await editor.getByRole('button', { name: '过期' }).tap()
  await more.tap()
  await editor.getByRole('button', { name: '确定' }).tap()

  await button(page, '促销').tap()
  const sets = page.getByRole('article').first()
  await sets.getByRole('checkbox').tap()
  await sets.getByRole('button', { name: '增加' }).tap()
  await button(page, '选好了').tap()
  const lines = page.getByRole('article')
  await expect(lines).toHaveCount(3)
  await expect(lines.last()).toContainText('2组')

  await page.getByText(SHOP).tap()
  await page.getByText('中华惠民批发部').tap()
  await button(page, '切换客户，不刷新价格').tap()
  // A promotion belongs to its customer.
  await expect(lines).toHaveCount(2)
  await page.getByRole('tab', { name: '退货' }).tap()
  await expect(lines).toContainText('过期')
  // The box that was sold and the one that came back cost the same; the gift costs nothing.
  await expect(page.getByText('总计')).toContainText('￥0')
})

test('without the right only special prices can be changed', async ({ page, company }) => {
  await company.control({ settings: { isUpdatePirce: 'N' } })
  await company.signIn(page, 'sales')
  const editor = await openEditor(page)
  const price = editor.getByRole('textbox', { name: '箱单价' })
  await expect(price).toBeDisabled()
  await editor.getByRole('button', { name: '特价' }).tap()
  await price.fill('12')
  await expect(editor.getByRole('textbox', { name: '瓶单价' })).toHaveValue('1')
})

import type { Page } from '@playwright/test'
import { button, chooseCustomer, findGoods, inTown, openBill, startBill, takeGoods, WATER } from './bill.ts'
import { expect, test } from './company.ts'

test.use(inTown)

async function chooseWarehouse(page: Page, name: string) {
  await button(page, '出货仓库').tap()
  await page.getByText(name).tap()
}

test('goods can be taken although none of the settings can be read', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  for (const path of [
    'selectMobileMenuBusiness',
    'selectSynthesizeWarehouseDetail',
    'selectBillingSettings',
    'selectItemSort',
    'selectNewColumnByFuncCode',
    'selectAppItemTypeList',
  ])
    await company.control({ path, isBroken: true, times: 9 })
  await openBill(page)
  await chooseCustomer(page)
  await chooseWarehouse(page, '鹭岛总仓')
  const goods = await findGoods(page, WATER)
  await goods.getByRole('checkbox').tap()
  await takeGoods(page)
  await expect(goods).toContainText('￥40')
})

test('another warehouse has another stock', async ({ page, company }) => {
  await company.signIn(page, 'sales')
  await startBill(page, '劲能经典苏打水 原味 1.5L')
  const line = page.getByRole('article')
  await line.getByRole('heading').tap()
  await page.getByRole('textbox', { name: '箱数量' }).fill('7')
  await expect(line).toContainText('库存不足')

  await company.control({ path: 'productionDateListAPP', code: 500, message: '库存读取失败' })
  await chooseWarehouse(page, '鹭岛总仓')
  await expect(page.getByRole('status')).toHaveText('库存读取失败')
  await chooseWarehouse(page, '同安分仓')
  await expect(page.getByRole('status')).toHaveText('库存已刷新')
  await expect(line).not.toContainText('库存不足')
})

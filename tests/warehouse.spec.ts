import type { Page } from '@playwright/test'
import type { Bill } from '../demo/company/book.ts'
import { agree, button, inTown } from './bill.ts'
import { expect, openPage, test, type Company } from './company.ts'

test.use(inTown)
// The first order has a year of bills written before it.
test.beforeEach(() => test.slow())

const cards = (page: Page) => page.getByRole('article')
const card = (page: Page, text: string) => cards(page).filter({ hasText: text })
const toast = (page: Page) => page.getByRole('status')
const approved = (company: Company, orders: number) => company.control<string[]>({ orders, state: 'B' })
const states = async (company: Company, billNos: readonly string[]) =>
  (await company.control<Bill[]>({ savedBills: 'FX' }))
    .filter(({ billNo }) => billNos.includes(billNo))
    .map(({ billStatus }) => billStatus)

/** Only what was written today. */
async function today(page: Page) {
  await button(page, '近30天').tap()
  await button(page, '今天').tap()
  await button(page, '确定').tap()
}
async function pick(page: Page, label: string, name: string) {
  await page.getByRole('textbox', { name: label }).tap()
  await page.getByText(name, { exact: true }).last().tap()
  await expect(page.getByRole('textbox', { name: label })).toHaveValue(name)
}

test('every bill goes out once, though the answer was lost', async ({ page, company }) => {
  const orders = await approved(company, 45)
  await company.signIn(page, 'keeper')
  await openPage(page, '/pages/manage/operate/outList?menuID=85')
  await page.screenshot({ path: '/tmp/wh-outlist.png' })
  await today(page)
  await expect(cards(page).first()).toBeVisible()
  await page.getByRole('checkbox', { name: '全选' }).tap()
  await expect(button(page, '批量出库(45)')).toBeVisible()
  await cards(page).first().getByRole('checkbox').tap()
  await company.control({ path: 'mobileBatchOutWarehouse', isLost: true })
  await button(page, '批量出库').tap()
  await agree(page, '已选44条，出库数量为单据数量')
  await expect(cards(page)).toHaveCount(1)
  await button(page, '批量出库').tap()
  await expect(toast(page)).toHaveText('请选择单据')
  const found = await states(company, orders)
  expect([
    found.filter((state) => state === 'C').length,
    found.filter((state) => state === 'B').length,
  ]).toEqual([44, 1])
})

import type { Page } from '@playwright/test'
import { agree, button, chooseCustomer, inTown, openBill, SHOP, startBill, WATER } from './bill.ts'
import { expect, openPage, test } from './company.ts'

test.use(inTown)

const DAY = 86_400_000
/** yyyy-mm-dd */
const daysAgo = (days: number) => new Date(Date.now() - days * DAY).toLocaleDateString('sv')

/** Finds the latest bill of a kind from the week before today. */
async function openOldBill(page: Page, billType: string) {
  const range = `beginDate=${daysAgo(7)}&endDate=${daysAgo(1)}`
  await openPage(page, `/pages/report/visitBillDetail?type=1&billType=${billType}&${range}`)
  await page.getByRole('button', { name: /^1 ?\D/ }).tap()
  await expect(button(page, '操作')).toBeVisible()
  const customer = await page.getByRole('heading', { level: 2 }).first().textContent()
  const goods = await page.getByRole('heading', { level: 3 }).first().textContent()
  return { customer: customer!, goods: goods! }
}

const word = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
async function operate(page: Page, name: string) {
  await button(page, '操作').tap()
  await word(page, name).tap()
}

/** Closes the pages over the home tab. */
async function goHome(page: Page) {
  const home = page.getByRole('navigation').first()
  while (!(await home.isVisible())) {
    const route = page.locator('[data-route]:visible')
    const name = await route.getAttribute('data-route')
    await button(page, '返回').tap()
    await expect(route).not.toHaveAttribute('data-route', name!)
  }
}

test("last week's bill is copied while another one is unfinished, and both survive", async ({
  page,
  company,
}) => {
  test.slow()
  await company.signIn(page, 'sales')
  await startBill(page)
  await expect(page.getByText(WATER)).toBeVisible()
  await goHome(page)

  const { customer, goods } = await openOldBill(page, 'ZHD')
  await operate(page, '复制')
  await expect(button(page, customer)).toBeVisible()
  await expect(page.getByText(goods)).toBeVisible()
  await goHome(page)

  await openBill(page)
  await expect(button(page, customer)).toBeVisible()
  await expect(page.getByText(goods)).toBeVisible()
  await button(page, '更多').tap()
  await page.getByRole('menu').getByText('清空数据').tap()
  await agree(page, '你确定要清空数据么？')
  await expect(page.getByText(goods)).toBeHidden()
  await chooseCustomer(page, SHOP, customer)
  await expect(page.getByText(WATER)).toBeVisible()
})

test('a bill is struck and copied, once', async ({ page, company }) => {
  await company.signIn(page, 'boss')
  const { customer, goods } = await openOldBill(page, 'XSD')
  await operate(page, '红冲并复制')
  await agree(page, /红冲/)
  await expect(button(page, '添加')).toBeVisible()
  await expect(page.getByText(goods)).toBeVisible()

  await button(page, '返回').tap()
  await expect(page.getByRole('heading', { name: customer })).toBeVisible()
  await expect(page.getByText('已红冲').last()).toBeVisible()
  await button(page, '操作').tap()
  await expect(word(page, '复制')).toBeVisible()
  await expect(page.getByRole('button', { name: /红冲/ })).toBeHidden()
})

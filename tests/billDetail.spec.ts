import type { Page } from '@playwright/test'
import { button, inTown, settle, SHOP, startBill, WATER } from './bill.ts'
import { expect, test, type Company } from './company.ts'

test.use(inTown)

interface Saved {
  billNo: string
  bills: { billNo: string; billStatus: string }[]
}
const lastSaved = async (company: Company) => (await company.control<Saved[]>({ savedBills: true })).at(-1)!

/** A salesman sells a case of water, and gives the number of the composite bill. */
async function sell(page: Page, company: Company) {
  await company.signIn(page, 'sales')
  await startBill(page)
  await settle(page)
  await button(page, '结账').tap()
  await button(page, '提交').tap()
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()
  return (await lastSaved(company)).billNo
}

/** Opens the composite bill as a list does. */
async function openComposite(page: Page, billNo: string) {
  const payload = JSON.stringify({ billNo, billType: 'ZHD' })
  await page.evaluate(
    `navigateTo('/pages/report/compositeBillDetail').then((bill) => bill.emit('billDetail', ${payload}))`,
  )
  await expect(page.getByText(billNo)).toBeVisible()
}

/** The head of the only part, which leads to the sale itself. */
const part = (page: Page) => button(page, /^销售/)

async function openSale(page: Page) {
  await part(page).tap()
  await expect(page.getByRole('heading', { name: '销售单' })).toBeVisible()
  await expect(page.getByRole('heading', { name: WATER }).last()).toBeVisible()
}

test('a salesman sees his bill again, and only the owner undoes it, once', async ({ page, company }) => {
  const billNo = await sell(page, company)
  await openComposite(page, billNo)
  await expect(page.getByRole('article').last()).toContainText(/1箱.*￥40/)
  await button(page, '操作').tap()
  await expect(button(page, '复制')).toBeVisible()
  await expect(button(page, '红冲')).toBeHidden()
  await button(page, '取消').tap()

  await openSale(page)
  await page.getByRole('tab', { name: '收款详情' }).tap()
  await expect(page.getByText(/^实收：/)).toContainText('40元')
  await button(page, '操作').tap()
  await expect(button(page, '复制')).toBeVisible()
  await expect(button(page, '红冲')).toBeHidden()

  await company.signIn(page, 'boss')
  await openComposite(page, billNo)
  await button(page, '操作').tap()
  await company.control({ path: 'redSynthesize', delay: 500 })
  const sent: string[] = []
  page.on('request', (request) => request.url().includes('redSynthesize') && sent.push(request.url()))
  await page.getByRole('button', { name: '红冲', exact: true }).dblclick()
  await expect(page.getByRole('status')).toHaveText('操作成功')
  await expect(part(page)).toContainText('已红冲')
  await button(page, '操作').tap()
  await expect(button(page, '复制')).toBeVisible()
  await expect(button(page, '红冲')).toBeHidden()
  expect(sent).toHaveLength(1)
})

test('a refusal changes nothing, and after a lost answer the bill itself is asked', async ({
  page,
  company,
}) => {
  const billNo = await sell(page, company)
  await company.signIn(page, 'boss')
  await openComposite(page, billNo)
  await openSale(page)
  const strike = async () => {
    await button(page, '操作').tap()
    await page.getByRole('button', { name: '红冲', exact: true }).tap()
    await expect(page.getByText('你确定要红冲单据么？')).toBeVisible()
    await button(page, '确定').tap()
  }

  await company.control({ path: 'updateRedStrikVehicleMobile', code: 1, message: '单据已交账，不能红冲' })
  await strike()
  await expect(page.getByRole('status')).toHaveText('单据已交账，不能红冲')
  await expect(page.getByText('你确定要红冲单据么？')).toBeHidden()
  expect((await lastSaved(company)).bills).toMatchObject([{ billStatus: 'B' }])

  await company.control({ path: 'updateRedStrikVehicleMobile', isLost: true })
  await strike()
  await expect(page.getByRole('heading', { name: '综合录单' })).toBeVisible()
  await expect(part(page)).toContainText('已红冲')
  await expect(page.getByRole('heading', { name: SHOP })).toBeVisible()
  expect((await lastSaved(company)).bills).toMatchObject([{ billStatus: 'C' }])
})

/*
 * Shows a saved bill again and strikes it (红冲), as the salesman and as the owner. Two walks pick a
 * cash sale from the company's saved bills, open its composite bill by the event that a list would
 * send, and go on to the sale through its part; the third reaches a collection through the list.
 * The menu 操作 of the page on top offers the strike or leaves it out. The result is read from the
 * page and, in the second walk, from the saved status too, which goes from 'B' to 'C'.
 */
import type { Page } from '@playwright/test'
import { agree, button } from './bill.ts'
import { expect, openPage, test, type Company } from './company.ts'

interface Saved {
  billNo: string
  bills: { billNo: string; billType: string; billStatus: string; payAmt: number; moneyTakenBy?: string }[]
}
const savedBills = (company: Company) => company.control<Saved[]>({ savedBills: true })

/** A composite bill of today that is one sale for cash, which its salesman still has. */
async function findSale(company: Company) {
  // The pattern splits the parts: a bill with two parts has one in `others` and is passed over,
  // and a bill with none fails at `first?.`.
  const sale = (await savedBills(company)).find(
    ({ bills: [first, ...others] }) =>
      !others.length &&
      first?.billType === 'XSD' &&
      first.billStatus === 'B' &&
      first.payAmt > 0 &&
      !first.moneyTakenBy,
  )
  // If the company holds no such sale this is undefined, and the walks fail as they take it apart.
  return sale!
}
const statusOf = async (company: Company, billNo: string) =>
  (await savedBills(company)).find((bill) => bill.billNo === billNo)!.bills[0]!.billStatus

/** Opens the composite bill as a list does. */
async function openComposite(page: Page, billNo: string) {
  const payload = JSON.stringify({ billNo, billType: 'ZHD' })
  // The script is a string run in the page, where `navigateTo` is found, so the payload has to be
  // written into it as JSON. The event goes out once the navigation has given its page.
  await page.evaluate(
    `navigateTo('/pages/report/compositeBillDetail').then((bill) => bill.emit('billDetail', ${payload}))`,
  )
  await expect(page.getByText(billNo)).toBeVisible()
}

/** The head of the only part, which leads to the sale itself. */
const part = (page: Page) => button(page, /^销售/)

/** In the menu of the page on top. */
const strike = (page: Page) => page.getByRole('button', { name: '红冲', exact: true })

async function openSale(page: Page) {
  await part(page).tap()
  await expect(page.getByRole('heading', { name: '销售单' })).toBeVisible()
}

test('a salesman sees his bill again, and only the owner undoes it, once', async ({ page, company }) => {
  const { billNo, bills } = await findSale(company)
  await company.signIn(page, 'sales')
  await openComposite(page, billNo)
  await button(page, '操作').tap()
  await expect(button(page, '复制')).toBeVisible()
  await expect(strike(page)).toBeHidden()
  await button(page, '取消').tap()

  await openSale(page)
  await page.getByRole('tab', { name: '收款详情' }).tap()
  // The sum comes from the saved sale, so the walk holds for whichever bill was found.
  await expect(page.getByText(/^实收：/)).toContainText(`${bills[0]!.payAmt}元`)
  await button(page, '操作').tap()
  // Waiting for 复制 proves that the menu is open; otherwise the missing strike would prove nothing.
  await expect(button(page, '复制')).toBeVisible()
  await expect(strike(page)).toBeHidden()

  await company.signIn(page, 'boss')
  await openComposite(page, billNo)
  await button(page, '操作').tap()
  // The delay keeps the first request unanswered while the second click of the double click lands.
  await company.control({ path: 'redSynthesize', delay: 500 })
  const sent: string[] = []
  page.on('request', (request) => request.url().includes('redSynthesize') && sent.push(request.url()))
  await strike(page).dblclick()
  await expect(page.getByRole('status')).toHaveText('操作成功')
  await expect(part(page)).toContainText('已红冲')
  await button(page, '操作').tap()
  await expect(button(page, '复制')).toBeVisible()
  await expect(strike(page)).toBeHidden()
  // Counted at the very end, so a second request that came late would show as well.
  expect(sent).toHaveLength(1)
})

test('a refusal changes nothing, and after a lost answer the bill itself is asked', async ({
  page,
  company,
}) => {
  const { billNo } = await findSale(company)
  await company.signIn(page, 'boss')
  await openComposite(page, billNo)
  await openSale(page)
  // The composite bill above was struck without a question, but the sale itself asks first.
  const strikeSale = async () => {
    await button(page, '操作').tap()
    await strike(page).tap()
    await expect(page.getByText('你确定要红冲单据么？')).toBeVisible()
    await button(page, '确定').tap()
  }

  await company.control({ path: 'updateRedStrikVehicleMobile', code: 1, message: '单据已交账，不能红冲' })
  await strikeSale()
  await expect(page.getByRole('status')).toHaveText('单据已交账，不能红冲')
  await expect(page.getByText('你确定要红冲单据么？')).toBeHidden()
  // The saved bill is asked as well, since the page alone could not prove that the refusal left it
  // at 'B'.
  expect(await statusOf(company, billNo)).toBe('B')

  // This time the strike is carried out and its answer is lost. The page still has to return to
  // the composite bill and show the part as struck, and the saved status is 'C'.
  await company.control({ path: 'updateRedStrikVehicleMobile', isLost: true })
  await strikeSale()
  await expect(page.getByRole('heading', { name: '综合录单' })).toBeVisible()
  await expect(part(page)).toContainText('已红冲')
  expect(await statusOf(company, billNo)).toBe('C')
})

test('a collection tells which bills it paid for, and is struck once', async ({ page, company }) => {
  await company.signIn(page, 'boss')
  await openPage(page, '/pages/report/visitBillDetail?type=1&billType=SKD&billTypeSelect=SKD_B')
  await page.getByRole('button', { name: /^1 ?\D/ }).tap()
  await page.getByRole('tab', { name: '收款单据明细' }).tap()
  // A digit must follow the currency sign, so a label without its amount doesn't pass.
  const paid = page.getByText(/^已结算金额：￥\d/)
  await expect(paid.first()).toBeVisible()

  await button(page, '操作').tap()
  await strike(page).tap()
  await agree(page, '你确定要红冲单据么？')
  await expect(page.getByRole('status')).toHaveText('操作成功')
  await expect(page.getByText('已红冲').last()).toBeVisible()
  // Once the collection is struck the whole menu is gone, so there is no way to strike it again
  // here.
  await expect(button(page, '操作')).toBeHidden()
})

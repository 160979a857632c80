/*
 * Settles what a salesman has collected: the office hands in his bills and money, takes back a
 * mistake, and gets by when an answer is lost. The salesman's home and the office's list must
 * agree after every booking in the first test, so it compares their figures with those from
 * before. Money is compared in whole cents. Helpers look only at the page on top, because those
 * beneath may hold rows of the same kind.
 */
import type { Locator, Page } from '@playwright/test'
import { madeUpBluetooth } from '../demo/printer/bluetooth.ts'
import { agree, button, inTown, settle, SHOP, startBill } from './bill.ts'
import { expect, openPage, test, type Company } from './company.ts'

test.use(inTown)
test.beforeEach(() => test.slow())

const top = (page: Page) => page.locator('[data-route]:visible').last()
const rows = (page: Page) => top(page).getByRole('article')
/**
 * Without a number the empty text matches any row.
 */
const row = (page: Page, billNo = '') => rows(page).filter({ hasText: billNo })
/** What is out of sight isn't drawn. */
async function scrollTo(page: Page, found: Locator) {
  // Scrolls by 300 pixels a turn until the row is drawn and seen. It only goes downwards, so the
  // row must not lie above the present position.
  await expect(async () => {
    const isThere = await found.isVisible()
    const scroller = top(page).locator('.scroller')
    if (!isThere) await scroller.evaluate((box) => box.scrollBy(0, 300))
    // The short limit gives the next turn its chance to scroll, instead of waiting here for a row
    // that isn't drawn.
    await expect(found).toBeVisible({ timeout: 100 })
  }).toPass({ intervals: [100] })
}
async function tick(page: Page, billNo: string) {
  await scrollTo(page, row(page, billNo))
  await row(page, billNo).getByRole('checkbox').tap()
}
const says = (page: Page, text: string | RegExp) => expect(page.getByRole('status')).toHaveText(text)

/** The amount of money in a text. */
async function amountIn(found: Locator) {
  await expect(found).toContainText(/\d/)
  // Keeps digits, point and minus: "待交 1,234.50元" becomes 1234.5. The text must hold one number
  // only, or two would run together.
  return Number((await found.textContent())!.replace(/[^\d.-]/g, ''))
}
/**
 * 1.1 × 100 is 110.00000000000001 in floating point, so it is rounded before it is compared.
 */
const cents = (money: number) => Math.round(money * 100)

/** What the salesman still has, as his home says. */
async function inHand(page: Page) {
  return cents(await amountIn(page.locator('dl').filter({ hasText: '未上交' }).getByRole('definition')))
}

async function inHandNow(page: Page) {
  await button(page, '工作台').tap()
  await expect(page.getByRole('heading', { name: '工作台' })).toBeVisible()
  // The wait begins before the tap, so that a quick answer isn't missed. Without it the figure
  // from the last visit could be read.
  const answer = page.waitForResponse(/selectIndexData/)
  await button(page, '首页').tap()
  await answer
  return inHand(page)
}

async function openStaff(page: Page, company: Company) {
  await company.signIn(page, 'boss')
  await button(page, '工作台').tap()
  await button(page, '员工交账').tap()
  await rows(page).filter({ hasText: '林小燕' }).getByRole('button').tap()
  await expect(page.getByRole('heading', { name: '林小燕交账详情' })).toBeVisible()
}

test('what a salesman took in a day is handed in bill by bill, and a mistake is taken back', async ({
  page,
  company,
  browser,
}) => {
  // Without rights for each menu nothing is printed after a save.
  await company.control({ settings: { enterpriseVersion: 99 } })
  await company.signIn(page, 'sales')
  // He may have money in hand already, so later figures are compared with this one.
  const before = await inHand(page)
  await startBill(page)
  await settle(page)
  await button(page, '现款').tap()
  await page.getByRole('textbox', { name: '现款' }).fill('40')
  await button(page, '结账').tap()
  await button(page, '提交').tap()
  await expect(page.getByText('您还未添加任何商品')).toBeVisible()
  await page.goBack()
  // The latest sale comes last. Its number is needed to find the row in the office.
  const sales = await company.control<{ billNo: string }[]>({ savedBills: 'XSD' })
  const [collected = ''] = await company.control<string[]>({ collected: [30.5], customerName: SHOP })
  const sold = sales.at(-1)!.billNo
  // 40.00 from the sale and 30.50 collected make 7050 cents.
  expect(await inHandNow(page)).toBe(before + 7050)

  // A second context lets the office and the salesman stay signed in at the same time.
  const office = await (await browser.newContext({ ...test.info().project.use })).newPage()
  await openStaff(office, company)
  const open = cents(await amountIn(top(office).getByText(/^待交 .+元$/)))
  expect(open).toBe(before + 7050)
  await tick(office, sold)
  await tick(office, collected)
  await button(office, '交单并交款').tap()
  await agree(office, '本次交单并交款2个单据，确定交单并交款吗？')
  await says(office, '交单并交款成功2单')
  await expect(row(office, sold)).toContainText('已交款')
  await expect(row(office, sold)).toContainText('已交单')
  expect(cents(await amountIn(top(office).getByText(/^待交 .+元$/)))).toBe(before)
  expect(await inHandNow(page)).toBe(before)

  await tick(office, sold)
  await button(office, '更多撤销').tap()
  await office.getByRole('button', { name: '撤销交款' }).tap()
  await agree(office, '本次撤销交款1个单据，确定撤销交款吗？')
  await expect(row(office, sold)).toContainText('待交款')
  // Only the payment is taken back. The bill itself remains handed in.
  await expect(row(office, sold)).toContainText('已交单')
  // The 40.00 of the sale are his again, while the 30.50 stay paid.
  expect(await inHandNow(page)).toBe(before + 4000)
  await office.context().close()
})

test('of more bills than a page holds all are handed in but one', async ({ page, company }) => {
  await company.control({ collected: Array.from({ length: 20 }, () => 1), customerName: SHOP })
  await openStaff(page, company)
  await expect(rows(page).first()).toBeVisible()
  // With nothing ticked the app must ask for a choice and send nothing.
  await button(page, '交单并交款').tap()
  await says(page, '请先选择单据')
  await top(page).getByRole('switch').tap()
  // Goes down to the end mark, so that the last row drawn really is the last one of the list.
  await scrollTo(page, top(page).getByText('没有更多了'))
  await page.getByRole('checkbox', { name: '全选' }).tap()
  const last = rows(page).last()
  // The number, capitals and twelve digits, is kept to recognise the bill that remains.
  const [spared = ''] = /[A-Z]+\d{12}/.exec((await last.textContent())!)!
  await last.getByRole('checkbox').tap()
  // One bill left out is enough to take the tick from "all".
  await expect(page.getByRole('checkbox', { name: '全选' })).not.toBeChecked()
  await button(page, '交单并交款').tap()
  // The total isn't known exactly, as he may have other bills besides these twenty, but it has two
  // digits.
  await agree(page, /本次交单并交款\d\d个单据/)
  await says(page, /^交单并交款成功\d\d单$/)
  await expect(rows(page)).toHaveCount(1)
  await expect(rows(page)).toContainText(spared)
})

test('after a lost answer the list says what has become of a bill before it can be handed in again', async ({
  page,
  company,
}) => {
  const [billNo = ''] = await company.control<string[]>({ collected: [12], customerName: SHOP })
  await openStaff(page, company)
  await tick(page, billNo)
  // Two failures in a row: the booking arrives but its answer is lost, and then the list that
  // should tell the outcome fails as well.
  await company.control({ path: 'payAndBillBySalesman', isLost: true })
  await company.control({ path: 'checkoutDetailList', code: 'B0001', message: '稍后再试' })
  await button(page, '交单并交款').tap()
  await agree(page, '本次交单并交款1个单据')
  await expect(page.getByRole('dialog')).toBeHidden()
  // Neither bills nor figures, as long as nobody knows.
  await expect(rows(page)).toHaveCount(0)
  await expect(top(page).getByText('待交 –元')).toBeVisible()
  await button(page, '点击重试').tap()
  // The booking had gone through, and only the list that was loaded again can say so.
  await expect(row(page, billNo)).toContainText('已交款')
  // The old choice is dropped, so the same bill isn't handed in again by one more tap.
  await expect(top(page).getByText('已选0条')).toBeVisible()
})

test('on the older pages the owner settles collections, and prints the day', async ({ page, company }) => {
  // Has to be in place before the app loads, because the script runs when a page starts.
  await page.addInitScript(madeUpBluetooth)
  await company.control({ settings: { isNewCheckout: 'N' } })
  // 0.1 + 0.2 is 0.30000000000000004 in floating point, yet the question below must say 0.3.
  const billNos = await company.control<string[]>({ collected: [0.1, 0.2], customerName: SHOP })
  await company.signIn(page, 'boss')
  await openPage(page, '/pages/common/salesmanDetail?type=3')
  await page.getByRole('button', { name: '林小燕', exact: true }).last().tap()
  const total = await amountIn(button(page, /^合计/))
  const open = await amountIn(page.getByText(/^未上交/))

  await button(page, '结账').tap()
  // The first tap on settle lets the rows be chosen, here by the name of the shop, and the second
  // one sends them.
  for (const billNo of billNos) await row(page, billNo).getByText(SHOP).tap()
  await button(page, '结账').tap()
  await agree(page, '本次结账2个单据，结账金额0.3元，确定结账吗？')
  await says(page, '结账成功2单')
  await expect(row(page, billNos[0])).toContainText('已结')
  await page.goBack()
  // The difference is rounded to cents, so that the expected text has no stray decimals either.
  await expect(top(page).getByText(/^未上交/)).toHaveText(`未上交 ￥${cents(open - 0.3) / 100}`)

  await button(page, /^合计/).tap()
  // The calendar shows today's day of the month with its sum, which must equal the total read
  // before.
  await button(page, `${new Date().getDate()} ￥${total}`).tap()
  await expect(page.getByRole('heading', { name: '日期查询' })).toBeHidden()

  await page.getByText('往来账目').tap()
  // The tab has to show a number above zero behind its name.
  await page.getByRole('tab', { name: /^收款 ?[1-9]/ }).tap()
  await expect(row(page, billNos[0])).toBeVisible()
  await page.goBack()

  await button(page, '打印').tap()
  await button(page, '连接打印机').tap()
  await button(page, '演示打印机58mm').tap()
  await expect(button(page, '断开链接')).toBeVisible()
  // Only the button with just this word will do, as the name of the printer contains it too.
  await button(page, /^打印$/).tap()
  // The made-up printer shows its paper as a dialog, where the printed text can be read.
  const paper = page.getByRole('dialog').filter({ hasText: '撕下小票' })
  await expect(paper).toContainText('销售日报')
  await expect(paper).toContainText('业务员：林小燕')
})

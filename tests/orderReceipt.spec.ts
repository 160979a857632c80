/*
 * Brings delivered orders to their end: the customer signs for them in part, refuses them, or many
 * are signed for at once. openReceipt writes an order, signs the driver in and opens it; settle
 * then confirms the payment and waits until the list is back. In between, the tests change
 * quantities or go back and forth. At the end the stored bill tells the state, what was received
 * and what was paid.
 */
import type { Page } from '@playwright/test'
import type { Bill } from '../demo/company/book.ts'
import { agree, button, inTown } from './bill.ts'
import { expect, openPage, test, type Company } from './company.ts'

test.use(inTown)
test.beforeEach(() => test.slow())

const order = (page: Page, billNo: string) => page.getByRole('article').filter({ hasText: billNo })
/**
 * Looks the bill up by its number. If it isn't found, the value is undefined in spite of the type,
 * and the test fails at the first use.
 */
const saved = async (company: Company, billNo: string) =>
  (await company.control<Bill[]>({ savedBills: 'FX' })).find((bill) => bill.billNo === billNo)!

/** Finds one order in the driver's list, and opens it at the customer's door. */
async function openReceipt(page: Page, company: Company, discount: number) {
  // The order is in state 'D' and so ready to be signed for. It is written before the sign-in, so
  // the list has it when first read.
  const [billNo = ''] = await company.control<string[]>({ orders: 1, state: 'D', discount })
  await company.signIn(page, 'driver')
  await openPage(page, '/pages/manage/orderReceipt')
  await page.getByPlaceholder('请输入搜索内容').fill(billNo)
  await page.getByPlaceholder('请输入搜索内容').press('Enter')
  // The search has to be through before the card is tapped. One article is left, and it is the
  // order just written.
  await expect(page.getByRole('article')).toHaveCount(1)
  await order(page, billNo).getByText(billNo).tap()
  await expect(page.getByText('出库数量：5箱')).toBeVisible()
  return billNo
}
/**
 * Needs the payment page to be open and ends at the list of receipts, so the stored bill may be
 * read right after it.
 */
async function settle(page: Page) {
  await expect(page.getByText('欠款: ')).toBeVisible()
  // The pattern is anchored because other buttons contain the same word, such as 确认签收.
  await button(page, /^签收$/).tap()
  await agree(page, '你确定要提交么？', '提交')
  await expect(page.getByRole('status')).toHaveText('提交成功')
  await expect(page.getByRole('heading', { name: '订单签收' })).toBeVisible()
}

test('the office approves an order, and takes it back', async ({ page, company }) => {
  const [billNo = ''] = await company.control<string[]>({ orders: 1, state: 'A' })
  await company.signIn(page, 'boss')
  await openPage(page, '/pages/manage/promotionExamine?menuID=92')
  await order(page, billNo).getByRole('button', { name: '确认审核' }).tap()
  await agree(page, '确认审核么')
  await expect(page.getByRole('status')).toHaveText('审核成功')
  await expect(order(page, billNo)).toHaveCount(0)
  // The approval moves the order to another tab, and taking it back removes it from there again.
  await page.getByRole('tab', { name: /待出库/ }).tap()
  await order(page, billNo).getByRole('button', { name: '撤销审核' }).tap()
  await agree(page, /撤销审核/)
  await expect(order(page, billNo)).toHaveCount(0)
})

test('a customer signs for what came, and pays for no more', async ({ page, company }) => {
  const billNo = await openReceipt(page, company, 10)
  await page.getByText('出库数量：5箱').tap()
  // The quantities open after the tap, so their buttons are awaited before the field is filled.
  await button(page, '减少').first().waitFor()
  await page.getByRole('textbox', { name: '箱数量' }).fill('4')
  // What the page shows is another matter than what was typed.
  await button(page, '展示设置').tap()
  await page.getByRole('checkbox', { name: '库存' }).tap()
  await expect(page.getByRole('status')).toHaveText('保存成功')
  // The first step back leaves the display settings. The second would leave the order, and the
  // typed 4 makes the app ask; cancelling must keep it.
  await page.goBack()
  await page.goBack()
  await agree(page, '返回会清除已修改的签收内容', '取消')
  await expect(page.getByText('签收数量：4箱')).toBeVisible()
  await button(page, '确认签收').tap()
  await settle(page)
  // Nobody is asked about it when the office takes the receipt back.
  await expect.poll(() => page.evaluate(() => localStorage.unansweredReceipts)).toBe('{}')

  const { billStatus, signState, lines, delivery } = await saved(company, billNo)
  expect([billStatus, signState]).toEqual(['E', 'B'])
  expect(delivery!.lines).toMatchObject([{ salUnitQty: 4 }])
  // The discount is taken off in full after the missing box: with a line of 100, 4 of 5 boxes are
  // 80, less 10 is 70.
  expect(delivery!.payAmt).toBe((lines[0]!.totalAmt / 5) * 4 - 10)
})

test('who refuses an order with a discount pays nothing, and may still change his mind', async ({
  page,
  company,
}) => {
  const billNo = await openReceipt(page, company, 10)
  // Refuses the whole order and waits for the amount to be 0. It starts from the order's page, so
  // after each use the test goes back before trying something else.
  const refuse = async () => {
    await button(page, '更多操作').tap()
    await button(page, '整单拒收').tap()
    await expect(page.getByText('收款金额合计 0元')).toBeVisible()
  }
  await refuse()
  await page.goBack()
  await button(page, '确认签收').tap()
  // The space before the 0 matters: an amount such as 100元 also ends in 0元 and would wrongly count
  // as nothing to pay.
  await expect(page.getByText('收款金额合计')).not.toContainText(' 0元')
  await page.goBack()
  await refuse()
  await settle(page)
  const { billStatus, signState, delivery } = await saved(company, billNo)
  // A refused order ends in state 'E' as well, but with sign state 'C' in place of 'B', and no
  // delivery is stored at all.
  expect([billStatus, signState, delivery]).toEqual(['E', 'C', undefined])
})

test('two hundred orders are signed for at once, and none of them twice', async ({ page, company }) => {
  const billNos = await company.control<string[]>({ orders: 200, state: 'D' })
  await company.signIn(page, 'driver')
  // Who keeps his place to himself has his orders all the same.
  await page.context().clearPermissions()
  await openPage(page, '/pages/manage/orderReceipt')
  await agree(page, '是否允许获取您的定位', '取消')
  const calls: string[][] = []
  // Notes the numbers of each batch as it is sent. Listening to requests and not to answers also
  // catches the batch whose answer is lost, so it must be set up before the first tap.
  page.on('request', (request) => {
    if (request.url().includes('mobileBatchSignIn')) calls.push(request.postDataJSON().billNos)
  })
  const orders = page.getByRole('article')
  await expect(orders.first()).toBeVisible()
  const all = page.getByRole('checkbox', { name: '全选' })
  const signAll = async () => {
    await button(page, '批量签收').tap()
    await button(page, '现款').tap()
  }

  await all.tap()
  await expect(all).toBeChecked()
  // Taking one order out must clear the tick for all, and it leaves exactly that order for the
  // second round.
  await orders.first().getByRole('checkbox').tap()
  await expect(all).not.toBeChecked()
  await signAll()
  await expect(page.getByRole('status')).toHaveText('签收成功')
  // 199 of the 200 are gone, and the one that wasn't ticked is still there.
  await expect(orders).toHaveCount(1)

  await company.control({ path: 'mobileBatchSignIn', isLost: true })
  await all.tap()
  await signAll()
  // The list is empty although the answer was lost, so the app has learned the result without
  // signing again.
  await expect(page.getByText('暂无数据')).toBeVisible()
  const sent = calls.flat()
  // A set drops duplicates, so equal sizes mean that no number went out twice in either round. The
  // loop below then makes sure that none of the 200 was left out.
  expect(new Set(sent).size).toBe(sent.length)
  for (const billNo of billNos) expect(sent).toContain(billNo)
})

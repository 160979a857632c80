/*
 * Follows orders from the office that assigns a driver to the delivery at the customer's, with
 * some answers lost on the way. Each test has the company write its own orders first and finds
 * them by the returned numbers, so other orders in the list don't matter. The pages are checked
 * for what the user is told, and the company's book for what was really stored. A lost answer must
 * end in looking at the state, not in sending again.
 */
import type { Page } from '@playwright/test'
import type { Bill } from '../demo/company/book.ts'
import { agree, button } from './bill.ts'
import { expect, openPage, test, type Company } from './company.ts'

// Triples the time limit of every test here, set before each one begins.
test.beforeEach(() => test.slow())

const order = (page: Page, billNo: string) => page.getByRole('article').filter({ hasText: billNo })
const toast = (page: Page) => page.getByRole('status')
const write = (company: Company, orders: number, state: 'A' | 'B', billType = 'XSY') =>
  company.control<string[]>({ orders, state, billType })
/**
 * Keeps the order of the company's book, not that of the numbers asked for, and leaves out those
 * it doesn't find.
 */
const saved = async (company: Company, billNos: readonly string[]) =>
  (await company.control<Bill[]>({ savedBills: 'XSY' })).filter(({ billNo }) => billNos.includes(billNo))

/** Opens an order of the list, and does what a word of its menu says. */
async function operate(page: Page, billNo: string, word: string) {
  // The tap goes to the number, not to the middle of the card, which also holds a checkbox in some
  // lists.
  await order(page, billNo).getByText(billNo).tap()
  await button(page, '操作').tap()
  await page.getByRole('button', { name: word, exact: true }).tap()
}

test('the office says who brings an order', async ({ page, company }) => {
  const [billNo = ''] = await write(company, 1, 'A')
  await company.signIn(page, 'boss')
  await openPage(page, '/pages/functions/orderManagement')
  await operate(page, billNo, '指定车辆')
  await page.getByPlaceholder('请选择配送员').tap()
  await button(page, '张大勇').tap()
  // Nobody types the vehicle: it comes with the chosen driver.
  await expect(page.getByRole('textbox', { name: '配送车辆' })).toHaveValue('张大勇车仓')
  await button(page, '提交').tap()
  await agree(page, '确定要提交么？', '提交')
  await expect(toast(page)).toHaveText('指定车辆成功')
  // The order must leave this tab before it is looked for in the next, which shows that it moved
  // and isn't listed in both.
  await expect(order(page, billNo)).toHaveCount(0)
  await page.getByRole('tab', { name: /待配送/ }).tap()
  await expect(order(page, billNo)).toContainText('张大勇')
})

test('a driver delivers an order one box short, for cash', async ({ page, company }) => {
  // The const assertion keeps 'B' a literal and not any string. Both orders are written alike, so
  // that the second can be used for the lost answer.
  const beer = { itemName: '老榕树量贩装啤酒 纯生 330ml', billType: 'XSY', state: 'B' } as const
  const [billNo = '', other = ''] = await company.control<string[]>({ orders: 2, ...beer })
  await company.signIn(page, 'driver')
  await openPage(page, '/pages/functions/delivery/deliveryList')
  await page.getByRole('tab', { name: /待配送/ }).tap()
  // Who just looks into an order isn't asked at the next one.
  await operate(page, other, '转单')
  // The form starts with the ordered quantity of 5, which the delivery below reduces.
  await expect(page.getByRole('textbox', { name: '箱数量' })).toHaveValue('5')
  // Two steps back, out of the form and out of the order, since operate begins at the list.
  await button(page, '返回').tap()
  await button(page, '返回').tap()
  await operate(page, billNo, '转单')
  await page.getByRole('textbox', { name: '箱数量' }).fill('4')
  // Nobody gets the crate of the fifth box.
  await button(page, '物料明细').tap()
  await expect(page.getByText('4箱', { exact: true })).toBeVisible()
  // The crates follow the boxes: 4 delivered boxes need 4 crates, though 5 were ordered.
  await expect(page.getByRole('textbox', { name: /^数量：/ })).toHaveValue('4')
  await button(page, '确定').tap()
  await button(page, '提交').tap()
  await expect(page.getByRole('heading', { name: '结算' })).toBeVisible()
  await button(page, '现款优先').tap()
  await button(page, '提交').tap()
  await agree(page, '你确定要转单么？', '提交')
  await expect(toast(page)).toHaveText('提交成功')
  await expect(order(page, billNo)).toHaveCount(0)

  const [{ billStatus, lines, totalAmt, delivery }] = (await saved(company, [billNo])) as [Bill]
  // The order itself keeps its 5; what was handed over is stored apart, in its delivery.
  expect([billStatus, lines[0]!.salUnitQty]).toEqual(['C', 5])
  expect(delivery!.lines).toMatchObject([{ salUnitQty: 4, materials: [{ qty: 4 }] }])
  // One of five boxes is missing, so four fifths are paid: of a total of 100 that would be 80.
  // Paid in cash, nothing stays owed.
  expect([delivery!.payAmt, delivery!.arrearAmt]).toEqual([(totalAmt / 5) * 4, 0])

  // The answer to the next one gets lost, but the order's own page tells that the customer has it.
  await operate(page, other, '转单')
  await button(page, '提交').tap()
  await expect(page.getByRole('heading', { name: '结算' })).toBeVisible()
  // Ordered after the settlement page stands, right before the request whose answer should vanish.
  await company.control({ path: 'updateReceiptDeliveryOrderForMobile', isLost: true })
  await button(page, '提交').tap()
  await agree(page, '你确定要转单么？', '提交')
  // The app admits that it doesn't know the result. The way back then leads to the order's page,
  // which shows it as delivered.
  await agree(page, '提交结果未知')
  await button(page, '返回').tap()
  await button(page, '返回').tap()
  await expect(page.getByText('已发货')).toBeVisible()
})

test('a driver takes several orders at once, and none of them twice', async ({ page, company }) => {
  const billNos = await write(company, 3, 'A')
  await company.signIn(page, 'driver')
  await openPage(page, '/pages/functions/delivery/deliveryList')
  for (const billNo of billNos) await order(page, billNo).getByRole('checkbox').tap()
  await company.control({ path: 'updateDeliveryOrderForMobile', isLost: true })
  // The number in the button is that of the ticked orders, so it also proves that all three ticks
  // have counted.
  await button(page, '接单(3)').tap()
  await agree(page, '你确定要接单么？')
  // The answer was lost, but the list tells that they are his.
  await expect(order(page, billNos[0]!)).toHaveCount(0)
  await expect(button(page, '接单')).toBeVisible()
  await page.getByRole('tab', { name: /待配送/ }).tap()
  await expect(order(page, billNos[0]!)).toBeVisible()
  // All three were taken by the one request although its answer never came.
  expect((await saved(company, billNos)).map(({ billStatus }) => billStatus)).toEqual(['B', 'B', 'B'])

  // Of two that he takes and prints, one has no paper.
  const [sold = ''] = await write(company, 1, 'A')
  // An order of another type, which can be taken but not printed. It shares the selection with a
  // printable one.
  const [promised = ''] = await write(company, 1, 'A', 'FOD')
  await page.getByRole('tab', { name: /待调度/ }).tap()
  for (const billNo of [sold, promised]) await order(page, billNo).getByRole('checkbox').tap()
  await page.getByRole('checkbox', { name: '并打印' }).tap()
  await button(page, '接单(2)').tap()
  await agree(page, '你确定要接单么？')
  // The second question comes from the printing and is raised because of the FOD order; agreeing
  // skips that one and prints the other.
  await agree(page, '协议兑付单据、借还单据暂不支持打印，打印时将自动跳过')
  await expect(page.getByRole('region', { name: '小票' })).toHaveCount(1)
  await expect(page.getByRole('region', { name: '小票' })).toContainText(sold)
})

/*
 * Checks the three ways a store fee can end: set against the customer's debts, given in goods from
 * a vehicle, or refused. One server, one phone and one customer are made before the tests and
 * shared by them, so what a test books is still there for the next. Figures are therefore read
 * just before a call and compared with that reading, not with fixed sums.
 */
import { beforeAll, expect, test } from 'vitest'
import { CASH, GENERAL_BRAND, openAmt, smallestUnits } from './company/book.ts'
import { createDemoServer, type DemoServer } from './server.ts'
import { phoneOf } from './testPhone.ts'

const VEHICLE = '451'
const STORE_FEE = '/Account/feebillMobile/customerFeeMobile/addFeeBillMobile.html'
const DISPLAY = { typeID: '600301' }

let server: DemoServer
let sales: Awaited<ReturnType<typeof phoneOf>>
let customerID: string
beforeAll(async () => {
  server = createDemoServer()
  sales = await phoneOf(server, 'sales')
  const { customers, book } = server.company
  // More than one open bill is needed, or paying "the oldest first" would prove nothing.
  customerID = customers.find((each) => book.openDebtsOf(each.customerID).length > 1)!.customerID
}, 60_000)

/**
 * The fee is spread last, so a case can replace the display type, as the one with a type for
 * vehicles does.
 */
const pay = (fee: object) => sales(STORE_FEE, { ...DISPLAY, customerID, ...fee })

test('a fee that is set against debts pays the oldest bill first, under its own brand', async () => {
  const { book, financialBrands } = server.company
  const oldest = book.openDebtsOf(customerID)[0]!.bill
  const { arrearAmt } = book.balanceOf(customerID)
  const open = openAmt(oldest)
  const usedToday = async () =>
    (await sales('business/selectIndexData.html')).data.indexBusinessResponse.todayUseArrearAmt
  const used = await usedToday()
  const answer = await pay({ payType: 'C', arrearAmt: '0.5', brandID: GENERAL_BRAND })
  expect(answer.data).toMatchObject({ billType: 'FYD' })
  await pay({ payType: 'C', arrearAmt: '7', brandID: financialBrands[1]!.value })
  expect(book.balanceOf(customerID).arrearAmt).toBeCloseTo(arrearAmt - 7.5)
  // The balance falls by 0.5 + 7 = 7.5, but this bill only by 0.5: the 7 went under another brand
  // and must not touch it.
  expect(openAmt(oldest)).toBeCloseTo(open - 0.5)
  expect(await usedToday()).toBeCloseTo(used + 7.5)
})

test('goods in place of a fee leave the vehicle, as far as they lie there', async () => {
  const { goods, stock, book } = server.company
  // More than a whole box has to lie there, as the first fee takes one.
  const item = goods.find((each) => stock.qtyOf(VEHICLE, each) > each.salUnitConversion)!
  const before = stock.qtyOf(VEHICLE, item)
  const detailList = (salUnitQty: number) => JSON.stringify([{ ...item, salUnitQty }])
  const fee = { payType: 'B', payAmt: '30', warehouseID: VEHICLE }
  const { data } = await pay({ ...fee, detailList: detailList(1) })
  expect(stock.qtyOf(VEHICLE, item)).toBe(before - item.salUnitConversion)
  const bill = book.billWith(data.billNo)!
  // The bill is worth the 30 that was agreed, yet no money was paid.
  expect([bill.totalAmt, bill.payAmt, smallestUnits(bill.lines[0]!)]).toEqual([30, 0, item.salUnitConversion])
  expect((await pay({ ...fee, detailList: detailList(9999) })).code).not.toBe(0)
})

test.each([
  ['without an amount', { payType: 'A', accountID: CASH, payAmt: '' }],
  ['from an unknown account', { payType: 'A', accountID: '7', payAmt: '5' }],
  ['of a type that is for vehicles', { payType: 'A', accountID: CASH, payAmt: '5', typeID: '600201' }],
  ['paid in no known way', { payType: 'D', accountID: CASH, payAmt: '5' }],
])('a fee %s is refused', async (_, fee) => {
  const { book, today } = server.company
  const count = book.between(today, today).length
  expect((await pay(fee)).code).not.toBe(0)
  // A refusal must leave no bill behind, not merely answer with an error.
  expect(book.between(today, today)).toHaveLength(count)
})

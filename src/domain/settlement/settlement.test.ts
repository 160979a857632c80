/*
 * Checks the arithmetic of paying a bill, from single helpers for tails, discounts and spreading
 * up to whole settlements. Those start from a bill with three brands and two accounts, pass
 * through `netChanged` so that the money equals the net amount, and then have fields typed one
 * after another. The last test runs the same path with generated amounts and compares what would
 * be sent with the bill.
 */
import { expect, test } from 'vitest'
import { toFixedRe } from '@/domain/rounding'
import { boundDiscount, discountRate, tailDiscount, withDeposits, type Tail } from './amounts'
import { spread } from './spread'
import {
  accountChosen,
  addsUp,
  fieldLeft,
  GENERAL_BRAND,
  netChanged,
  netOf,
  newSettlement,
  paymentFields,
  tabChanged,
  type BrandRow,
  type Settlement,
} from './payment'

test.each([
  [1234.56, ['抹元', '抹角', '抹分'], [4.56, 0.56, 0.06]],
  [8.5, ['抹元'], [8.5]],
  [1230, ['抹元', '抹角', '抹分'], [0, 0, 0]],
  [0.3, ['抹分'], [0]],
] as [number, Tail[], number[]][])('%d without its tail', (total, tails, discounts) => {
  expect(tails.map((tail) => tailDiscount(total, tail))).toEqual(discounts)
})

test('a discount stays within the bill', () => {
  expect(boundDiscount('300', 250)).toBe(250)
  expect(boundDiscount('30', 250, 20)).toBe(20)
  expect([discountRate(200, 5), discountRate(0, 5), discountRate(200, '')]).toEqual(['2.5%', ' - ', ' - '])
})

test('with the deposits a customer pays more for goods, and gets less back', () => {
  expect([withDeposits(450, 440, 120), withDeposits(-100, 95, 20)]).toEqual([560, -75])
})

// Room below 0 is used in full and adds to what the others can take: 100 - 20 = 80. Of 100 over 30
// and 40, the last 30 stays unplaced, and an amount of 0 moves nothing even where a row is below
// 0.
test.each([
  ['in order', [30, 50, 40], 100, 1, [30, 50, 20]],
  ['a row that has to give makes room', [100, -20], 80, 0, [100, -20]],
  ['more than there is room for', [30, 40], 100, 0, [30, 40]],
  ['nothing', [30, -20], 0, 0, [0, 0]],
])('spread: %s', (_, caps, amount, first, shares) => {
  const rows = caps.map((cap, at) => ({ cap, isFirst: at === first }))
  expect(spread(rows, amount, { cap: (row) => row.cap, first: (row) => row.isFirst })).toEqual(shares)
})

const brand = (id: string, totalAmt: number, oldPrePayAmt = 0): BrandRow => ({
  financialBrandID: id,
  financialBrandName: id,
  totalAmt,
  oldPrePayAmt,
})
/**
 * The copy matters: `reverse` works in place and would also turn round the array that the other
 * two lists use.
 */
const settlement = (brands: BrandRow[], total: number): Settlement => ({
  ...newSettlement(total),
  brands: { debtAllList: [...brands].reverse(), debtList: brands, advanceList: brands },
  cashList: [
    { value: '1001', text: '现金', payAmt: 0 },
    { value: '5', text: '微信', payAmt: 0 },
  ],
})
const brands = [brand('A', 30, 30), brand(GENERAL_BRAND, 50, 20), brand('B', 40)]

test('an advance goes as far as the balances', () => {
  // The net of 120 would allow 80, so it is the balances, 30 + 20 + 0, that limit the advance to
  // 50.
  const after = fieldLeft(netChanged(settlement(brands, 120)), 'advanceAmt', '80')
  expect(after.advanceAmt).toBe(50)
  expect(after.brands!.advanceList.map((row) => row.prePayAmt)).toEqual([30, 20, 0])
})

test('the credit tab fills the brands from the other end', () => {
  // From this end A is last and gets the remaining 10; in the order of `brands`, B would be the
  // one left short.
  const { debtAllList } = tabChanged(settlement(brands, 100), 'credit').brands!
  expect(debtAllList.map((row) => [row.financialBrandID, row.arrearAmt])).toEqual([
    ['B', 40],
    [GENERAL_BRAND, 50],
    ['A', 10],
  ])
})

test('a discount begins the money anew and keeps credit and advances', () => {
  const typed = fieldLeft(netChanged(settlement(brands, 120)), 'debtAmt', 40)
  const after = fieldLeft(typed, 'discount', '12.5')
  // Money restarts at the new net of 107.5 while 40 stays on credit. That makes 147.5, so the bill
  // doesn't add up until the money is lowered.
  expect([netOf(after), after.cashAmt, after.debtAmt, addsUp(after)]).toEqual([107.5, 107.5, 40, false])
})

test('the chosen account keeps the money when the amount changes', () => {
  let bill = accountChosen(netChanged(settlement(brands, 120)), '5')
  bill = fieldLeft(bill, 'discount', 20)
  bill = fieldLeft(bill, 'cashAmt', 70)
  expect(bill.cashList.map((row) => row.payAmt)).toEqual([0, 70])
})

test('a supplier is paid without brands', () => {
  const { brands: _, ...bill } = netChanged(settlement([], 100))
  const paid = fieldLeft(fieldLeft(bill, 'cashAmt', 33.334), 'debtAmt', 66.67)
  expect(addsUp(paid)).toBe(true)
  expect(paymentFields(paid)).toMatchObject({
    ...{ isPayment: 'A', payAmt: 33.33, arrearAmt: 66.67, prePayAmt: 0, discountAmt: 0 },
    cashDetailList: [{ accountID: '1001', accountName: '现金', payAmt: 33.33 }, { payAmt: 0 }],
  })
  expect(addsUp(fieldLeft(paid, 'debtAmt', 50))).toBe(false)
  // With neither brands nor accounts, the typed `cashAmt` of 33.33 counts in place of the sum over
  // accounts.
  expect(addsUp({ ...paid, cashList: [] })).toBe(true)
  expect(paymentFields(tabChanged(paid, 'credit'))).toEqual({
    ...{ isPayment: 'B', payAmt: 0, arrearAmt: 100, prePayAmt: 0, discountAmt: 0 },
  })
})

test('what is sent adds up to the bill to the cent, however it is paid', () => {
  // A fixed sequence, so that a failure can be repeated.
  let seed = 7
  const random = (most: number) => {
    // The product stays far below 2^53, so the sequence is exact, and the seed never becomes 0,
    // which would stop it.
    seed = (seed * 48271) % 2147483647
    return toFixedRe((seed / 2147483647) * most)
  }
  for (let run = 0; run < 300; run++) {
    const rows = [
      brand('A', random(500), random(50)),
      brand(GENERAL_BRAND, random(900), random(90)),
      brand('B', -random(40)),
    ]
    // The brands' parts sum to the bill, so credit always has room for the whole net amount.
    const total = toFixedRe(rows.reduce((sum, row) => sum + Number(row.totalAmt), 0))
    if (total <= 0) continue
    let bill = netChanged(settlement(rows, total))
    // The discount goes first because it changes the net and resets the money. The advance is read
    // back afterwards, since the balances may have cut it, and the money comes last to take the
    // rest.
    bill = fieldLeft(bill, 'discount', random(total / 3))
    bill = fieldLeft(bill, 'advanceAmt', random(200))
    bill = fieldLeft(bill, 'debtAmt', random(netOf(bill) - bill.advanceAmt))
    bill = fieldLeft(bill, 'cashAmt', netOf(bill) - bill.advanceAmt - bill.debtAmt)
    if (run % 3 === 0) bill = tabChanged(bill, 'credit')

    expect(addsUp(bill)).toBe(true)
    const { discountAmt, ...payment } = paymentFields(bill)
    const details =
      'arrearAndPrepayDetail' in payment ? Object.values(payment.arrearAndPrepayDetail).flat() : []
    // Each kind of row has just one of these amounts here. `??` keeps a share of 0, where `||`
    // would go on to the next field.
    const shares = details.map((row) => Number(row.arrearAmt ?? row.prePayAmt ?? row.payAmt))
    shares.push(discountAmt)
    // Fractions of a cent have to be caught here, as the rounding below would hide them.
    expect(shares.filter((share) => Number(share.toFixed(2)) !== share)).toEqual([])
    const cents = shares.map((share) => Math.round(share * 100))
    // The discount is among the shares, so the sum is compared with the total before discount.
    expect(cents.reduce((sum, share) => sum + share)).toBe(Math.round(total * 100))
  }
})

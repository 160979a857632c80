/*
 * Checks that payments, discounts and advances stay consistent while bills are picked, typed on,
 * removed or read again. Each step takes a collection and returns a new one, so a test can try
 * several changes from the same state. Picked bills determine the total, whereas in a matched
 * collection the typed money is spread over them.
 */
import { expect, test } from 'vitest'
import {
  advancesRead,
  amountsOf,
  amountTyped,
  billRemoved,
  billsChosen,
  billsRead,
  billTyped,
  differencesOf,
  newCollection,
  spreadAdvances,
  type Collection,
} from './collection'

const debts = (...open: number[]) =>
  open.map((amount, id) => ({ id, arrearAmt: amount, billArrearBalance: amount }))
const paid = ({ bills }: Collection) => bills.map((row) => row.thisPayAmt)
const shares = ({ bills }: Collection) => bills.map((row) => row.thisDiscountAmt)
const picked = (...open: number[]) => billsChosen(newCollection(), debts(...open))

test('bills that the user picks say what is received', () => {
  let collection = picked(100, 200, -30)
  expect(amountsOf(collection)).toEqual({ totalAmt: 270, payAmt: 270, prePayAmt: 0, discountAmt: 0 })
  collection = billTyped(collection, 0, { thisDiscountAmt: 20 })
  // The discount leaves the settled 270 alone and lowers only the money: 270 - 20 - 50 = 200.
  collection = amountTyped(collection, 'prePayAmt', 50)
  expect(amountsOf(collection)).toEqual({ totalAmt: 270, payAmt: 200, prePayAmt: 50, discountAmt: 20 })
  expect(differencesOf(billRemoved(collection, 1))).toEqual({ difference: 0, discountDifference: 0 })
})

test.each([
  [100, 150, 100],
  [100, -5, 0],
  [-30, -50, -30],
  [-30, -10, -10],
])('of a bill with %d open, %d can be settled as %d', (open, typed, expected) => {
  expect(paid(billTyped(picked(open), 0, { thisPayAmt: typed }))).toEqual([expected])
})

test('a discount is a part of what is settled, whichever of them changes', () => {
  const discounted = billTyped(picked(100), 0, { thisDiscountAmt: 80 })
  expect(shares(billTyped(discounted, 0, { thisPayAmt: 50 }))).toEqual([50])
  expect(shares(billTyped(discounted, 0, { thisDiscountAmt: 150 }))).toEqual([100])
  // Choosing the same rows again starts them over, so the 80 they carry is cleared.
  expect(amountsOf(billsChosen(discounted, discounted.bills)).discountAmt).toBe(0)
})

test('a bill that was paid meanwhile is not settled again', () => {
  const [, part, other] = debts(100, 200, 300)
  // Bill 0 is absent from what is read, so its balance counts as 0, and bill 1 went from 200 to
  // 150. A changed balance clears the payment; bill 2 keeps its 300.
  const read = billsRead(picked(100, 200, 300), [{ ...part!, billArrearBalance: 150 }, other!])
  expect(read.bills.map((row) => [row.billArrearBalance, row.thisPayAmt])).toEqual([
    [0, 0],
    [150, 0],
    [300, 300],
  ])
})

// What was to be taken from two brands, what they have by now, and what is taken then.
test.each([
  ['stays as it was divided', [10, 40], [100, 60], 50, [10, 40]],
  ['is divided anew when a brand lacks its share', [10, 40], [100, 30], 50, [50, 0]],
  ['that is used up is none', [10, 40], [0, 40], 0, []],
  ['that another brand has overdrawn is none', [0, 50], [-50, 50], 0, []],
])('an advance %s', (_, shares, left, amount, expected) => {
  const rows = (amounts: number[]) =>
    amounts.map((prePayAmt, financialBrandID) => ({ financialBrandID, prePayAmt }))
  // The collection has to be a matched one: its total includes the advance, while a picked total
  // without bills is 0 and would drop it.
  const form = { ...amountTyped(newCollection(true), 'prePayAmt', 50), advances: rows(shares) }
  const open = left.map((customerPrePayAmt, financialBrandID) => ({ financialBrandID, customerPrePayAmt }))
  // Shares of 10 and 40 against balances of 100 and 30 cover only 40 of the 50, hence the new
  // division. In the last case the balances sum to 0, so the second brand's 50 doesn't help.
  const read = advancesRead(form, open)
  expect([read.prePayAmt, read.advances.map(({ prePayAmt }) => prePayAmt)]).toEqual([amount, expected])
})

test('nobody gets money for what he paid in advance', () => {
  const collection = { ...amountTyped(picked(100, 200), 'prePayAmt', 250), advances: [{ prePayAmt: 250 }] }
  expect(amountsOf(collection).payAmt).toBe(50)
  // The total falls to 200, below the advance of 250, which is then dropped whole and not cut to
  // 200.
  const lowered = billTyped(collection, 0, { thisPayAmt: 0 })
  expect([amountsOf(lowered), lowered.advances]).toEqual([
    { totalAmt: 200, payAmt: 200, prePayAmt: 0, discountAmt: 0 },
    [],
  ])
})

// Money, discount, what is open: what is settled, its discounts, and what is left over.
test.each<[number, number, number[], number[], number[], number, number]>([
  [100, 0, [60, 30, 40], [60, 30, 10], [0, 0, 0], 0, 0],
  [90, 0, [60, 30, 40], [60, 30, 0], [0, 0, 0], 0, 0],
  [100, 0, [60, -20, 50], [60, 0, 40], [0, 0, 0], 0, 0],
  [100, 0, [60, 30], [60, 30], [0, 0], 10, 0],
  [90, 10, [50, 30, 20], [50, 30, 20], [5, 3, 2], 0, 0],
  [29, 1, [10, 10, 10], [10, 10, 10], [0.33, 0.33, 0.34], 0, 0],
  [3.98, 0.02, [1, 1, 1, 1], [1, 1, 1, 1], [0.01, 0.01, 0.01, 0], 0, -0.01],
  [-50, 0, [60], [0], [0], -50, 0],
])('%d and a discount of %d over %j', (pay, discount, open, settled, parts, rest, discountRest) => {
  const typed = amountTyped(amountTyped(newCollection(true), 'payAmt', pay), 'discountAmt', discount)
  // Bills come after the amounts, because choosing them does the matching. With 0.02 over four
  // bills of 1, each share of 0.005 rounds up to 0.01; three of them make 0.03, which leaves
  // -0.01.
  const matched = billsChosen(typed, debts(...open))
  expect([paid(matched), shares(matched)]).toEqual([settled, parts])
  expect(differencesOf(matched)).toEqual({ difference: rest, discountDifference: discountRest })
})

test.each([
  [50, [80, 30], [50, 0]],
  [100, [60, 30, 50], [60, 30, 10]],
  [100, [60, -20, 50], [60, 0, 40]],
])('an advance of %d over brands with %j', (amount, balances, expected) => {
  const rows = balances.map((customerPrePayAmt) => ({ customerPrePayAmt, prePayAmt: 7 }))
  expect(spreadAdvances(rows, amount).map(({ prePayAmt }) => prePayAmt)).toEqual(expected)
})

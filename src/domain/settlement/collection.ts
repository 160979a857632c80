import { num, type Figure } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'
import { sumOf } from './amounts'
import { spread } from './spread'

/** What a unit still owes on a bill under one financial brand; below 0 it is a credit. */
export interface DebtRow {
  /** Beside the number: a bill has a row for each brand. */
  id: string | number
  /** What was owed at first, and what still is. */
  arrearAmt?: Figure
  billArrearBalance?: Figure
  /** How much of it is settled now, and how much of that is a discount. */
  thisPayAmt?: Figure
  thisDiscountAmt?: Figure
  [field: string]: unknown
}

/** What a unit has paid in advance under a financial brand, and how much of it is used now. The general brand is first. */
export interface AdvanceRow {
  financialBrandName?: string
  customerPrePayAmt?: Figure
  prePayAmt?: Figure
  [field: string]: unknown
}

/** Money for bills. Either the user picks the bills, and they say what is received; or he types that, and it is matched. */
export interface Collection {
  isMatched: boolean
  bills: readonly DebtRow[]
  /** What is typed where bills are matched; else the bills say it. */
  payAmt: number
  discountAmt: number
  /** Taken from what was paid in advance, and from which brands. */
  prePayAmt: number
  advances: readonly AdvanceRow[]
}

export const newCollection = (isMatched = false): Collection => ({
  isMatched,
  bills: [],
  payAmt: 0,
  discountAmt: 0,
  prePayAmt: 0,
  advances: [],
})

const MOST = 999_999
const bounded = (amount: number) => Math.max(-MOST, Math.min(MOST, toFixedRe(amount)))

const settled = ({ bills }: Collection) => sumOf(bills, (row) => row.thisPayAmt)
const shared = ({ bills }: Collection) => sumOf(bills, (row) => row.thisDiscountAmt)

export function amountsOf(collection: Collection) {
  const { isMatched, prePayAmt } = collection
  const discountAmt = isMatched ? collection.discountAmt : bounded(shared(collection))
  const totalAmt = isMatched
    ? toFixedRe(collection.payAmt + prePayAmt + discountAmt)
    : bounded(settled(collection))
  const payAmt = isMatched ? collection.payAmt : bounded(totalAmt - discountAmt - prePayAmt)
  return { totalAmt, payAmt, prePayAmt, discountAmt }
}

/** What the bills don't account for: of the whole, and of the discount. */
export function differencesOf(collection: Collection) {
  const { totalAmt, discountAmt } = amountsOf(collection)
  return {
    difference: toFixedRe(totalAmt - settled(collection)),
    discountDifference: toFixedRe(discountAmt - shared(collection)),
  }
}

/** No more than is open. A credit can be used in part. */
function boundedPay({ thisPayAmt, billArrearBalance }: DebtRow) {
  const open = num(billArrearBalance)
  const amount = num(thisPayAmt)
  return bounded(open < 0 ? Math.max(open, amount) : Math.min(open, Math.max(0, amount)))
}

/** What is taken off a bill is a part of what is settled of it. */
function boundedShare(share: number, paid: number) {
  const isPart = paid < 0 ? share >= paid && share <= 0 : share >= 0 && share <= paid
  return isPart ? share : paid
}

/** After each change: amounts stay within their bills, and nobody gets money for what he paid in advance. */
function checked(collection: Collection): Collection {
  const bills = collection.bills.map((row) => {
    const thisPayAmt = boundedPay(row)
    const share = bounded(num(row.thisDiscountAmt))
    return {
      ...row,
      thisPayAmt,
      thisDiscountAmt: collection.isMatched ? share : boundedShare(share, thisPayAmt),
    }
  })
  const next = { ...collection, bills }
  const { totalAmt, discountAmt } = amountsOf(next)
  const isTooMuch = next.prePayAmt > toFixedRe(totalAmt - discountAmt)
  return isTooMuch ? { ...next, prePayAmt: 0, advances: [] } : next
}

/** Shares of the discount by what is open, the last bill with the rest. A credit gets none. */
function discountShares(bills: readonly DebtRow[], discount: number): number[] {
  const open = sumOf(bills, (row) => row.billArrearBalance)
  const rate = discount > 0 ? discount / open : 0
  let left = discount
  return bills.map((row, at) => {
    if (left < 0 || num(row.arrearAmt) <= 0) return 0
    const share = at === bills.length - 1 ? left : toFixedRe(rate * num(row.billArrearBalance))
    left = toFixedRe(left - share)
    return share
  })
}

/** Spreads what was typed over the bills, in their order, as far as it goes. */
function matched(collection: Collection, bills: readonly DebtRow[]): Collection {
  const { totalAmt, discountAmt } = amountsOf(collection)
  const shares = discountShares(bills, discountAmt)
  let left = totalAmt
  const rows = bills.map((row, at) => {
    const thisPayAmt = Math.max(0, Math.min(left, num(row.billArrearBalance)))
    left = toFixedRe(left - thisPayAmt)
    return { ...row, thisPayAmt, thisDiscountAmt: shares[at] }
  })
  return checked({ ...collection, bills: rows })
}

/** Other bills: all that is open on them, or what was typed spread over them. */
export function billsChosen(collection: Collection, bills: readonly DebtRow[]): Collection {
  if (collection.isMatched) return matched(collection, bills)
  const whole = bills.map((row) => ({ ...row, thisPayAmt: num(row.billArrearBalance), thisDiscountAmt: 0 }))
  return checked({ ...collection, bills: whole })
}

/** `open`: what is owed by now. Of a bill that was paid meanwhile nothing more is settled, unless the user says so. */
export function billsRead(collection: Collection, open: readonly DebtRow[]): Collection {
  const rows = new Map(open.map((row) => [String(row.id), row]))
  const bills = collection.bills.map((former) => {
    const row = rows.get(String(former.id)) ?? { ...former, billArrearBalance: 0 }
    const isPaid = num(row.billArrearBalance) !== num(former.billArrearBalance)
    return isPaid ? { ...row, thisPayAmt: 0, thisDiscountAmt: 0 } : former
  })
  return checked({ ...collection, bills })
}

export const billRemoved = (collection: Collection, at: number): Collection =>
  checked({ ...collection, bills: collection.bills.filter((_, index) => index !== at) })

/** What the user typed on a bill. */
export const billTyped = (
  collection: Collection,
  at: number,
  typed: Pick<DebtRow, 'thisPayAmt' | 'thisDiscountAmt'>,
): Collection =>
  checked({
    ...collection,
    bills: collection.bills.map((row, index) => (index === at ? { ...row, ...typed } : row)),
  })

export const amountTyped = (
  collection: Collection,
  field: 'payAmt' | 'discountAmt' | 'prePayAmt',
  typed: number,
): Collection =>
  checked({ ...collection, [field]: field === 'prePayAmt' ? Math.max(0, bounded(typed)) : bounded(typed) })

const leftOf = ({ customerPrePayAmt }: AdvanceRow) => Math.max(0, num(customerPrePayAmt))

/** The brands that the advance is taken from, each as far as it goes. */
export function spreadAdvances(rows: readonly AdvanceRow[], amount: number): AdvanceRow[] {
  const shares = spread(rows, amount, { cap: leftOf })
  return rows.map((row, at) => ({ ...row, prePayAmt: shares[at]! }))
}

/**
 * `rows`: what is left of the advances by now. One that is used up isn't taken any more; as long as each brand still has
 * its share, it stays as the user divided it.
 */
export function advancesRead(collection: Collection, rows: readonly AdvanceRow[]): Collection {
  const { prePayAmt, advances } = collection
  // What is owed under one brand is taken off the others, as in the unit's balance.
  const left = sumOf(rows, (row) => row.customerPrePayAmt)
  if (!prePayAmt || prePayAmt > left) return { ...collection, prePayAmt: 0, advances: [] }
  const shares = new Map(advances.map((row) => [row.financialBrandID, num(row.prePayAmt)]))
  const kept = rows.map((row) => ({ ...row, prePayAmt: shares.get(row.financialBrandID) ?? 0 }))
  const isWhole = sumOf(kept, (row) => Math.min(row.prePayAmt, leftOf(row))) === prePayAmt
  return { ...collection, advances: isWhole ? kept : spreadAdvances(rows, prePayAmt) }
}

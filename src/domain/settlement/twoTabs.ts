import { num, type Figure } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'
import { boundDiscount, netAmt, sumOf } from './amounts'
import { spread } from './spread'

/** A financial brand of the customer: its part of this bill and its balances. */
export interface BrandRow {
  financialBrandID: string
  financialBrandName: string
  /** The part of the bill that falls to the brand. */
  totalAmt?: Figure
  oldArrearAmt?: Figure
  oldPrePayAmt?: Figure
  /** What this bill puts on credit, and takes from the advances. */
  arrearAmt?: Figure
  prePayAmt?: Figure
  [field: string]: unknown
}

export interface AccountRow {
  value: string
  text: string
  payAmt: number
}

export const GENERAL_BRAND = '2010010101010000000'
export const CASH = '1001'
export const ONLINE = '100290'
export const BANK_ONLINE = '100289'
export const isOnline = ({ value }: Pick<AccountRow, 'value'>) => value === ONLINE || value === BANK_ONLINE
const isGeneral = (row: BrandRow) => row.financialBrandID === GENERAL_BRAND

/** How a bill is paid: wholly on credit, or with money, credit and advances together. */
export interface Settlement {
  tab: 'credit' | 'cash'
  /** The amount of the bill, never below 0. */
  total: number
  /** The customer owes the amount; else the company does. */
  isReceivable: boolean
  discount: Figure
  cashAmt: number
  debtAmt: number
  advanceAmt: number
  /** The brands of the credit tab, and those of the credit and the advances in the cash tab. */
  debtAllList: BrandRow[]
  debtList: BrandRow[]
  advanceList: BrandRow[]
  cashList: AccountRow[]
  /** The account that the money goes to unless the user says otherwise. */
  defaultAccount: string
}

export const netOf = (settlement: Settlement) => netAmt(settlement.total, settlement.discount)

export function spreadDebt(rows: readonly BrandRow[], amount: number): BrandRow[] {
  const shares = spread(rows, amount, { cap: (row) => num(row.totalAmt), first: isGeneral })
  return rows.map((row, index) => ({ ...row, arrearAmt: shares[index]! }))
}

/** Advances go as far as there are any; where the company owes, the general brand takes them all. */
export function spreadAdvance(rows: readonly BrandRow[], amount: number, isReceivable: boolean): BrandRow[] {
  const cap = (row: BrandRow) => {
    if (isReceivable) return Math.max(0, num(row.oldPrePayAmt))
    return isGeneral(row) ? Infinity : 0
  }
  const shares = isReceivable
    ? spread(rows, amount, { cap, first: isGeneral })
    : rows.map((row) => (isGeneral(row) ? toFixedRe(amount) : 0))
  return rows.map((row, index) => ({ ...row, prePayAmt: shares[index]! }))
}

/** All the money on one account; where it is not offered, on cash, else on the first. */
export function onAccount(rows: readonly AccountRow[], account: string, amount: number): AccountRow[] {
  const row =
    rows.find(({ value }) => value === account) ?? rows.find(({ value }) => value === CASH) ?? rows[0]
  return rows.map((each) => ({ ...each, payAmt: each === row ? toFixedRe(amount) : 0 }))
}

/** The net amount is another one: money and credit begin anew with it, what was typed for the rest stays. */
export function netChanged(settlement: Settlement): Settlement {
  const net = netOf(settlement)
  return {
    ...settlement,
    cashAmt: net,
    debtAllList: spreadDebt(settlement.debtAllList, net),
    cashList: onAccount(settlement.cashList, settlement.defaultAccount, net),
  }
}

export function tabChanged(settlement: Settlement, tab: Settlement['tab']): Settlement {
  const { debtList, advanceList, isReceivable } = settlement
  if (tab === 'credit') return netChanged({ ...settlement, tab })
  return netChanged({
    ...settlement,
    tab,
    debtAmt: 0,
    advanceAmt: 0,
    debtList: spreadDebt(debtList, 0),
    advanceList: spreadAdvance(advanceList, 0, isReceivable),
  })
}

export type AmountField = 'discount' | 'cashAmt' | 'debtAmt' | 'advanceAmt'

/** A field was left: its amount is bounded and spread over its rows. */
export function fieldLeft(settlement: Settlement, field: AmountField, typed: Figure): Settlement {
  const net = netOf(settlement)
  const amount = Math.min(Math.max(0, toFixedRe(num(typed))), net)
  if (field === 'discount')
    return netChanged({ ...settlement, discount: boundDiscount(Math.max(0, num(typed)), settlement.total) })
  if (field === 'debtAmt')
    return { ...settlement, debtAmt: amount, debtList: spreadDebt(settlement.debtList, amount) }
  if (field === 'advanceAmt') {
    const advanceList = spreadAdvance(settlement.advanceList, amount, settlement.isReceivable)
    // No more than there is.
    return { ...settlement, advanceAmt: sumOf(advanceList, (row) => row.prePayAmt), advanceList }
  }
  const cashAmt = Math.max(0, toFixedRe(num(typed)))
  const { cashList, defaultAccount } = settlement
  return { ...settlement, cashAmt, cashList: onAccount(cashList, defaultAccount, cashAmt) }
}

/** What is entered on the tab in view, part by part. */
export function parts({ tab, debtAllList, debtList, advanceList, cashList }: Settlement) {
  if (tab === 'credit')
    return { payAmt: 0, prePayAmt: 0, arrearAmt: sumOf(debtAllList, (row) => row.arrearAmt) }
  return {
    payAmt: sumOf(cashList, (row) => row.payAmt),
    prePayAmt: sumOf(advanceList, (row) => row.prePayAmt),
    arrearAmt: sumOf(debtList, (row) => row.arrearAmt),
  }
}

/** The parts make up the net amount to the cent. */
export function addsUp(settlement: Settlement): boolean {
  const { payAmt, prePayAmt, arrearAmt } = parts(settlement)
  return toFixedRe(payAmt + prePayAmt + arrearAmt) === netOf(settlement)
}

const named = (row: BrandRow) => ({
  ...row,
  brandId: row.financialBrandID,
  brandName: row.financialBrandName,
})

/** The payment as the server is told of it. */
export function paymentFields(settlement: Settlement) {
  const { tab, discount, debtAllList, debtList, advanceList, cashList } = settlement
  const sums = { ...parts(settlement), discountAmt: num(discount) }
  if (tab === 'credit')
    return { ...sums, isPayment: 'B', arrearAndPrepayDetail: { arrearDetailList: debtAllList.map(named) } }
  return {
    ...sums,
    isPayment: 'A',
    arrearAndPrepayDetail: {
      arrearDetailList: debtList.map(named),
      prepayDetailList: advanceList.map(named),
      cashDetailList: cashList.map((row) => ({
        ...row,
        isFocus: false,
        accountID: row.value,
        accountName: row.text,
      })),
    },
  }
}

/** The amounts as they stand in the fields: the save of a whole bill holds them too. */
export const enteredAmounts = (settlement: Settlement) => {
  const { tab, cashAmt, debtAmt, advanceAmt } = settlement
  return { cashAmt, debtAmt, advanceAmt, ...(tab === 'cash' && { zgfPayAmt: onlineAmount(settlement) }) }
}

/** What the customer is to pay online. */
export const onlineAmount = ({ tab, cashList }: Settlement) =>
  tab === 'cash' ? sumOf(cashList.filter(isOnline), (row) => row.payAmt) : 0

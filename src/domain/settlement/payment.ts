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

/** What isn't paid with money, by financial brand: all of the credit tab, and the parts beside the money. */
export interface BrandLists {
  debtAllList: BrandRow[]
  debtList: BrandRow[]
  advanceList: BrandRow[]
}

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
  /** Suppliers have none: what is owed to them and paid ahead stands as it was entered. */
  brands?: BrandLists
  cashList: AccountRow[]
  /** The account that the money goes to, unless the user chose another one. */
  defaultAccount: string
  account?: string
}

export const newSettlement = (total: number): Settlement => ({
  tab: 'cash',
  total,
  isReceivable: true,
  discount: 0,
  cashAmt: 0,
  debtAmt: 0,
  advanceAmt: 0,
  cashList: [],
  defaultAccount: CASH,
})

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

const moneyChanged = (settlement: Settlement, cashAmt: number): Settlement => ({
  ...settlement,
  cashAmt,
  cashList: onAccount(settlement.cashList, settlement.account ?? settlement.defaultAccount, cashAmt),
})

export const accountsFound = (settlement: Settlement, accounts: readonly Omit<AccountRow, 'payAmt'>[]) =>
  moneyChanged(
    { ...settlement, cashList: accounts.map((each) => ({ ...each, payAmt: 0 })) },
    settlement.cashAmt,
  )

/** All the money goes to one account, now and after the amount has changed. */
export const accountChosen = (settlement: Settlement, account: string) =>
  moneyChanged({ ...settlement, account }, settlement.cashAmt)

/** The money is spread over accounts; one that has it all is the chosen one. */
export function accountsSplit(settlement: Settlement, amounts: ReadonlyMap<string, number>): Settlement {
  const cashList = settlement.cashList.map((row) => ({ ...row, payAmt: amounts.get(row.value) ?? 0 }))
  const used = cashList.filter((row) => row.payAmt)
  return { ...settlement, cashList, account: used.length === 1 ? used[0]!.value : settlement.account }
}

function debtChanged(settlement: Settlement, debtAmt: number): Settlement {
  const { brands } = settlement
  return {
    ...settlement,
    debtAmt,
    brands: brands && { ...brands, debtList: spreadDebt(brands.debtList, debtAmt) },
  }
}

/** Where brands hold the advances, no more can be used than there is. */
function advanceChanged(settlement: Settlement, advanceAmt: number): Settlement {
  const { brands, isReceivable } = settlement
  if (!brands) return { ...settlement, advanceAmt }
  const advanceList = spreadAdvance(brands.advanceList, advanceAmt, isReceivable)
  return {
    ...settlement,
    advanceAmt: sumOf(advanceList, (row) => row.prePayAmt),
    brands: { ...brands, advanceList },
  }
}

/** The net amount is another one: money and credit begin anew with it, what was typed for the rest stays. */
export function netChanged(settlement: Settlement): Settlement {
  const net = netOf(settlement)
  const { brands } = settlement
  return {
    ...moneyChanged(settlement, net),
    brands: brands && { ...brands, debtAllList: spreadDebt(brands.debtAllList, net) },
  }
}

export const tabChanged = (settlement: Settlement, tab: Settlement['tab']): Settlement =>
  netChanged(
    tab === 'credit' ? { ...settlement, tab } : advanceChanged(debtChanged({ ...settlement, tab }, 0), 0),
  )

/** The balances have come: what was typed is spread over the brands, as far as they go. */
export function brandsFound(settlement: Settlement, rows: readonly BrandRow[]): Settlement {
  const brands = {
    debtAllList: spreadDebt([...rows].reverse(), netOf(settlement)),
    debtList: [...rows],
    advanceList: [...rows],
  }
  const { debtAmt, advanceAmt } = settlement
  return advanceChanged(debtChanged({ ...settlement, brands }, debtAmt), advanceAmt)
}

export type AmountField = 'discount' | 'cashAmt' | 'debtAmt' | 'advanceAmt'

/** A field was left: its amount is bounded and spread over its rows. */
export function fieldLeft(settlement: Settlement, field: AmountField, typed: Figure): Settlement {
  const amount = Math.max(0, toFixedRe(num(typed)))
  if (field === 'discount')
    return netChanged({ ...settlement, discount: boundDiscount(amount, settlement.total) })
  if (field === 'cashAmt') return moneyChanged(settlement, amount)
  const bounded = Math.min(amount, netOf(settlement))
  return field === 'debtAmt' ? debtChanged(settlement, bounded) : advanceChanged(settlement, bounded)
}

/** What is entered on the tab in view, part by part. */
export function parts(settlement: Settlement) {
  const { tab, brands, cashList, debtAmt, advanceAmt } = settlement
  const debts = (rows: BrandRow[]) => sumOf(rows, (row) => row.arrearAmt)
  if (tab === 'credit')
    return { payAmt: 0, prePayAmt: 0, arrearAmt: brands ? debts(brands.debtAllList) : netOf(settlement) }
  return {
    // A supplier can be paid although the accounts could not be read.
    payAmt: cashList.length || brands ? sumOf(cashList, (row) => row.payAmt) : settlement.cashAmt,
    prePayAmt: brands ? sumOf(brands.advanceList, (row) => row.prePayAmt) : advanceAmt,
    arrearAmt: brands ? debts(brands.debtList) : debtAmt,
  }
}

/** The parts make up the net amount to the cent. */
export function addsUp(settlement: Settlement): boolean {
  const { payAmt, prePayAmt, arrearAmt } = parts(settlement)
  return toFixedRe(payAmt + prePayAmt + arrearAmt) === netOf(settlement)
}

export const accountFields = (rows: readonly AccountRow[]) =>
  rows.map((row) => ({ ...row, isFocus: false, accountID: row.value, accountName: row.text }))

const named = (row: BrandRow) => ({
  ...row,
  brandId: row.financialBrandID,
  brandName: row.financialBrandName,
})

/** The payment as the server is told of it. */
export function paymentFields(settlement: Settlement) {
  const { tab, discount, brands, cashList } = settlement
  const isCredit = tab === 'credit'
  const sums = { ...parts(settlement), discountAmt: num(discount), isPayment: isCredit ? 'B' : 'A' }
  const cashDetailList = accountFields(cashList)
  if (!brands) return isCredit ? sums : { ...sums, cashDetailList }
  return {
    ...sums,
    arrearAndPrepayDetail: isCredit
      ? { arrearDetailList: brands.debtAllList.map(named) }
      : {
          arrearDetailList: brands.debtList.map(named),
          prepayDetailList: brands.advanceList.map(named),
          cashDetailList,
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

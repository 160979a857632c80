import { ask } from '@/common/request'
import type { Figure } from '@/domain/bill/units'
import type { BillRow } from './billQuery'
import { ERP, records } from './calls'

/*
 * What customers owe the company and have paid it in advance, and the same between the company and its suppliers. To the
 * server both are "customers".
 */
const [CUSTOMERS, SUPPLIERS] = ['salreport/selectCustomer', 'purreport/selectSupplier']

const sums =
  <A>(path: string) =>
  (query: object) =>
    ask<A>(`${ERP}${path}.html`, { ...query, isPage: 'N' })

export interface BalanceSums {
  /** With how many something is open, and how much. */
  arrearCount?: Figure
  arrearTotalAmt?: Figure
  prePayCount?: Figure
  prePayTotalAmt?: Figure
}
export interface Balance {
  arrearTotalAmt?: Figure
  prePayTotalAmt?: Figure
}
export interface PartnerBalance extends Balance {
  customerID: string
  customerName: string
  /** Spelt so by the server. */
  brandAcountList?: (Balance & { brandName: string })[] | null
}

export const sumCustomerBalances = sums<BalanceSums>(`${CUSTOMERS}AccountSum`)
export const listCustomerBalances = records<PartnerBalance>(`${CUSTOMERS}AccountDetailList.html`)
export const sumSupplierBalances = sums<BalanceSums>(`${SUPPLIERS}AccountSum`)
export const listSupplierBalances = records<PartnerBalance>(`${SUPPLIERS}AccountDetailList.html`)

/** A bill and its part of a balance. */
export interface StatementBill extends BillRow {
  arrearStrikAmt?: Figure
  prePayStrikAmt?: Figure
  financialBrandName?: string
  /** How much of it is settled. */
  checkAmt?: Figure
}
export interface StatementMonth {
  year: Figure
  month: Figure
  addArrearAmt?: Figure
  /** With suppliers. */
  useArrearAmt?: Figure
  /** With customers. */
  checkArrearAmt?: Figure
  addPrePayAmt?: Figure
  usePrePayAmt?: Figure
}

export interface CustomerSums {
  addArrearAmt?: Figure
  useArrearAmt?: Figure
  arrearBalanceAmt?: Figure
  addPrePayAmt?: Figure
  usePrePayAmt?: Figure
  prePayBalanceAmt?: Figure
}
export const sumCustomerStatement = sums<CustomerSums>(`${CUSTOMERS}DetailSum`)
export interface SupplierSums {
  arrearStrikAmt?: Figure
  prePayStrikAmt?: Figure
}
export const sumSupplierStatement = sums<SupplierSums>(`${SUPPLIERS}DetailSum`)

/** The bills behind what is owed, those behind the advances, and both by month. */
export const customerStatement = {
  arrears: records<StatementBill>(`${CUSTOMERS}ArrearAmtDetailList.html`),
  advances: records<StatementBill>(`${CUSTOMERS}PrePayAmtDetailList.html`),
  months: records<StatementMonth>(`${CUSTOMERS}DetailMonthSum.html`),
}
export const supplierStatement: typeof customerStatement = {
  arrears: records<StatementBill>(`${SUPPLIERS}ArrearAccountList.html`),
  advances: records<StatementBill>(`${SUPPLIERS}PrePayAccountList.html`),
  months: records<StatementMonth>(`${SUPPLIERS}DetailMonthList.html`),
}

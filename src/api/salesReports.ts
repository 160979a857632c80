import { ask } from '@/common/request'
import type { Figure } from '@/domain/bill/units'
import type { BillRow } from './billQuery'
import { ERP, records } from './calls'

/** What all reports on sales are asked with. */
export const SALES_QUERY = { billSearchScope: '0', isExcel: 'N', isPage: 'Y', isFitterRed: 'N' } as const

/** A period, and ids in quotes that narrow it down. */
export interface SalesQuery {
  beginDate?: string
  endDate?: string
  itemID?: string
  customerID?: string
  salesmanID?: string
  [filter: string]: unknown
}

/** Answers everything at once. */
const whole =
  <A>(path: string) =>
  (query: SalesQuery) =>
    ask<A>(`${ERP}salreport/${path}`, { ...query, isPage: 'N', page: 1, size: 10 })

export interface SalesTotals {
  /** How many kinds of goods were sold. */
  itemNum?: Figure
  totalAmt?: Figure
  totalProfitAmt?: Figure
  saleProfitRate?: Figure
}
export const sumSales = whole<SalesTotals>('selectBillHeaderSum.html')

/** What was sold and what came back. */
export interface SalesFigures {
  /** The first less the second. */
  totalAmt?: Figure
  saleAmt?: Figure
  salQtyFormat?: string
  returnAmt?: Figure
  returnQtyFormat?: string
}

export interface GoodsSales extends SalesFigures {
  itemID: string
  itemName: string
  picUrl?: string
  invQtyFormat?: string
  invBarCode?: string
  salBarCode?: string
  salCostPrice?: Figure
  totalProfitAmt?: Figure
  saleProfitRate?: Figure
  salBackAmt?: Figure
  salBackQtyFormat?: string
}

interface Trader extends SalesFigures {
  phoneNumber?: string
  visitTimes?: Figure
  transTimes?: Figure
}
export interface CustomerSales extends Trader {
  customerID: string
  customerName: string
  image?: string
  classifyName?: string
  domainDescFormat?: string
  boss?: string
}
export interface SalesmanSales extends Trader {
  salesmanID: string
  salesmanName: string
}

export const listBillSales = records<BillRow>('salreport/selectBillHeaderCollectList.html')
export const listGoodsSales = records<GoodsSales>('salreport/selectSaleItemCollectList.html')
export const listCustomerSales = records<CustomerSales>('salreport/selectCustomerCollectList.html')
export const listSalesmanSales = records<SalesmanSales>('salreport/selectSalesmanCollectList.html')

/** How much was sold, given, taken back … in one way. */
export interface SaleTypeSum {
  billType: string
  /** "Z" sold, "L" given … */
  isLargess: string
  isLargessFormat: string
  totalAmt?: Figure
  totalQtyFormat?: string
  salQtyFormat?: string
  returnQtyFormat?: string
  salBackQtyFormat?: string
}
export const listSaleTypeSums = whole<SaleTypeSum[]>('selectItemSalTypeCollectList.html')

import { ask } from '@/common/request'
import type { BillRef } from '@/domain/bill/billMenu'
import type { Figure } from '@/domain/bill/units'
import type { Choice } from '@/domain/choice'
import type { Paging } from '@/domain/paging'
import { busy, ERP, firstPageBusy } from './calls'
import type { YesNo } from './enterprise'

/** The four kinds of bills that can be written as one: what each came to, and its status. */
export interface PartFigures {
  salTotalAmt?: Figure
  salBillStatus?: string
  salBillStatusStr?: string
  salReturnTotalAmt?: Figure
  returnBillStatus?: string
  returnBillStatusStr?: string
  salBackQtyFormat?: string
  backBillStatus?: string
  backBillStatusStr?: string
  salChangeQtyFormat?: string
  exchangeBillStatus?: string
  exchangeBillStatusStr?: string
}

/** A saved bill in a list; each kind fills some of it. */
export interface BillRow extends BillRef, PartFigures {
  billStatusStr?: string
  /** Where it was written, when not in the app. */
  billSourceStr?: string
  billDate?: string
  entryDateTime?: string
  createTime?: string
  entryUserName?: string
  customerName?: string
  salesmanName?: string
  remark?: string
  isPrintEd?: YesNo
  warehouseName?: string
  outWarehouseName?: string
  inWarehouseName?: string
  billQtyFormat?: string
  /** How much display material was brought or taken back. */
  cashNun?: Figure
  feeBillTypeName?: string
  /** The days that a fee is for. */
  billStartEndDate?: string
  /** The number of a vehicle run. */
  vehicleNo?: string
  /** What became of a visit-sale order, and what was taken of it. */
  billOrderStatus?: string
  billOrderStatusStr?: string
  signOrderStatus?: string
  signOrderStatusStr?: string
  signTotalAmt?: Figure
  /** The ways in which it sells. */
  isLargessList?: string[] | null
  signTime?: string
  deliverUserName?: string
  vehicleName?: string
  totalAmt?: Figure
  payAmt?: Figure
  arrearAmt?: Figure
  /** What is still owed of that. */
  arrearBalance?: Figure
  prePayAmt?: Figure
  discountAmt?: Figure
  diffPriceStatus?: string
  /** Paid online: "Y", and what is still to be paid so. */
  thirdPayStatus?: string
  zgfPayAmt?: Figure
}

export interface BillSums {
  billNum?: Figure
  totalAmt?: Figure
  itemQtyFormat?: string
}

/** The kind of bills that are looked for, and whatever narrows them down. */
export interface BillQuery {
  billType: string
  /** All bills of a visit. */
  billNo?: string
  [criterion: string]: unknown
}

type AskedPage = BillQuery & Paging

const PATH = `${ERP}customervisit/selectHeadOrder`

export const listBills = (query: AskedPage) =>
  ask<BillRow[]>(`${PATH}Report.html`, query, firstPageBusy(query))

/** How many bills each kind has, by its type. */
export const countBills = (query: AskedPage) =>
  ask<Record<string, number>>(`${PATH}CountReport.html`, query, busy)

export const sumBills = (query: AskedPage) =>
  ask<BillSums>(`${PATH}ReportTotal.html`, query, firstPageBusy(query))

/** What some kinds are made up of, by their type. */
export const listSubTypes = () => ask<Record<string, Choice[]>>(`${ERP}customervisit/selectBillTypeList.html`)

/** The tabs in the user's own order, as they were saved: "A" those of a visit, "B" all others. */
export const fetchTabOrder = (type: 'A' | 'B') =>
  ask<unknown>(`${ERP}mobile/bill/selectUserMenu.html`, { type })

export const saveTabOrder = (type: 'A' | 'B', tabs: readonly object[]) =>
  ask(`${ERP}mobile/bill/insertUserMenu.html`, { type, menu: JSON.stringify(tabs) })

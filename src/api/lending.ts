import { ask, askByGet, post } from '@/common/request'
import type { ClassicLine } from '@/domain/classic/line'
import type { Figure } from '@/domain/bill/units'
import type { Paging } from '@/domain/paging'
import { busy, ERP, firstPageBusy, records } from './calls'

/*
 * Goods that a salesman borrows from a shop, and brings back: a lend bill ("JHD") and its returns ("JRD"), some of them
 * brought as an order ("JOD").
 */

const LEND = `${ERP}lend/`
const form = { ...busy, formEncoded: true }

/** A lend bill in the list. */
export interface LendRow {
  id: string
  billNo: string
  /** "DRAFT", "REVIEW", "RED" or "CANCEL". */
  billStatus: string
  customerName: string
  image?: string
  totalAmt?: Figure
  billQtyStr?: string
  isPayOffStr?: string
  message?: string
}

export const listLendBills = records<LendRow>('lend/selectLendAndStill')

/** A line of a lend bill, or of a return. */
export interface LentLine extends ClassicLine {
  id: string
  itemSpecStr?: string
  billQtyStr?: string
  totalAmt?: Figure
  /** "Y": its cause stands behind its name, too. */
  montage?: string
  /** What is still to be brought back, and what has been. */
  notReSalQty?: Figure
  notReMidQty?: Figure
  notReInvQty?: Figure
  notReTotalAmt?: Figure
  notReQtyStr?: string
  reTotalAmt?: Figure
  reQtyStr?: string
}

interface LendingHead {
  id: string
  billNo: string
  billStatus: string
  billStatusStr?: string
  customerID: string
  customerName: string
  warehouseID: string
  warehouseName: string
  salesmanName?: string
  createDateTime?: string
  totalAmt?: Figure
  billQtyStr?: string
  message?: string
  remark?: string
  detailList: LentLine[]
}

export interface LendBill extends LendingHead {
  reDate?: string
  lendReason?: string
  /** "UN_SETTLED": settled although something is missing. */
  isPayOff?: string
  notReQtyStr?: string
}

export interface ReturnBill extends LendingHead {
  billType: string
  billOrderStatus?: string
  billOrderStatusStr?: string
  lendBillNo: string
}

/** One path for both: their ids never meet. */
const fetchLending =
  <B>() =>
  (bill: { id?: string | number; billNo?: string; billType?: 'JHD' }) =>
    ask<B>(`${LEND}selectLendAndStillDetail`, bill, form)
export const fetchLendBill = fetchLending<LendBill>()
export const fetchReturn = fetchLending<ReturnBill>()

/** A return in the history of its lend bill. */
export interface ReturnRow {
  id: string
  billNo: string
  billType: string
  billStatus: string
  billDate: string
  customerName?: string
  warehouseName?: string
  salesmanName?: string
  totalAmt?: Figure
  billQtyStr?: string
  remark?: string
}
export const listReturns = (lendBillNo: string) =>
  ask<ReturnRow[] | null>(`${LEND}selectStillHistory`, { lendBillNo }, busy).then((rows) => rows ?? [])

/** Fails when nothing can be returned now; the user has been told why. */
export const checkReturn = (billNo: string) => ask(`${LEND}isStill`, { billNo }, form)

export const saveLendBill = (bill: object, { isEdit }: { isEdit: boolean }) =>
  post(`${LEND}${isEdit ? 'updateLend' : 'addLend'}`, bill, busy)
export const saveReturn = (bill: object) => post(`${LEND}addStill`, bill, busy)

const change = (path: string) => (bill: object) => ask(LEND + path, bill, form)
export const approveLendBill = change('confirmLend')
export const cancelLendBill = change('cancelLend')
export const strikeLendBill = change('redLend')
export const endLending = change('terminationLend')
export const strikeReturn = change('redStill')

/** Why goods are borrowed. Bills know a reason by its name, the filter of their list by its code. */
export interface LendReason {
  name: string
  description: string
  code: string
  cname: string
}
export const listLendReasons = () => askByGet<LendReason[]>(`${ERP}enums/ELendReason`)

/** A lend bill in the office's report; "A" approved, "B" struck, "C" ended, "D" settled. */
export interface LoanOrder extends Pick<LendRow, 'billNo' | 'billStatus' | 'customerName'> {
  billStatusStr: string
  warehouseName: string
  salesmanName: string
  billDate: string
  totalAmt?: Figure
  billQtyStr?: string
  remark?: string
}
export const listLoanOrders = (query: object, paging: Paging) =>
  ask<{ pageData?: { records?: LoanOrder[] } } | null>(
    `${ERP}mobileLoanOrder/selectLoanOrderList`,
    { billType: 'FX', ...query, ...paging },
    firstPageBusy(paging),
  ).then((answer) => answer?.pageData?.records ?? [])

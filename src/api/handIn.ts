import { ask } from '@/common/request'
import type { BillRow } from '@/api/billQuery'
import type { Figure } from '@/domain/bill/units'
import type { Paging } from '@/domain/paging'
import { quotedIds } from '@/domain/quotedIds'
import { askMessage, busy, ERP, firstPageBusy, records } from './calls'

type Figures<Name extends string> = { [name in Name]?: Figure }

/** What is brought to the office, and what of it is still to come: money and bills. */
export type HandInSums = Figures<
  | 'handPaySum'
  | 'needHandPay'
  | 'handPayAmt'
  | 'handArrearAmt'
  | 'handPrePayAmt'
  | 'handBillSum'
  | 'needHandBill'
  | `${'sale' | 'return' | 'fee' | 'other'}${'Count' | 'TotalAmt'}`
>

/** One who brings bills and money. Of both 0 says that something is still to come. */
export interface StaffHandIn extends Figures<'handPaySum' | 'handPay' | 'handBillSum' | 'handBill'> {
  salesmanID: string
  salesmanName: string
  confirmCheckoutStatus?: number
  confirmBillStatus?: number
}

/** A page of rows, and the sums over all that was asked for. */
export interface Summed<R, S> {
  list?: R[] | null
  sum?: S | null
}

const summed =
  <A>(path: string) =>
  (query: object, { page: current, size }: Paging) =>
    ask<A>(
      `${ERP}checkoutMobile/${path}`,
      { ...query, current, size },
      firstPageBusy({ page: current, size }),
    )

export type StaffHandIns = Summed<StaffHandIn, HandInSums>
export const listStaffHandIns = summed<StaffHandIns>('checkoutSumList')

export type BillSums = HandInSums &
  Figures<'billTotalAmt' | 'payAmt' | 'discountAmt' | 'prePayAmt' | 'arrearAmt'>

/** A bill of the hand-in. */
export interface HandInBill extends Figures<
  'billTotalAmt' | 'payAmt' | 'discountAmt' | 'arrearAmt' | 'prePayAmt'
> {
  /** Of its hand-in, not of the bill. */
  id: string
  sourceBillNo: string
  billType: string
  billTypeStr?: string
  /** 1: it was struck. The bill's own status is another matter. */
  billStatus?: number
  sourceBillStatus?: string
  sourceID?: string
  confirmBillStatus?: number
  confirmCheckoutStatus?: number
  customerName?: string
  isChangePrice?: string
  isGift?: string
  isCashBillNo?: string
  isDiscount?: string
  billDate?: string
  entryDateTime?: string
  salesmanID?: string
  salesmanName?: string
  warehouseName?: string
  remark?: string
  payType?: string
  agreementUrl?: string
  meetType?: string
  orderMeetType?: string
  settlementCustomerBillNo?: string
}

export interface AccountMoney {
  skAccountName: string
  othersPayAmt?: Figure
}

export interface HandInBills extends Summed<HandInBill, BillSums> {
  moneyList?: AccountMoney[] | null
}
export const listHandInBills = summed<HandInBills>('checkoutDetailList')

/** "A" takes in, "B" gives back; "A" the bills, "B" the money, "C" both. */
export interface HandInOperation {
  operateType: 'A' | 'B'
  billType: 'A' | 'B' | 'C'
}

export const handIn = ({ billType, operateType }: HandInOperation, idList: readonly string[]) =>
  askMessage(`${ERP}checkoutMobile/payAndBillBySalesman`, { billType, operateType, idList })

/*
 * The older pages know one mark for a bill: its money is settled or not.
 */

/** Somebody's days. */
export interface HandInPeriod {
  beginDate: string
  endDate: string
  salesmanID: string
}

type Group<Name extends string> = Figures<Name> | null

/** What somebody collected, in groups of figures; an answer may leave some out. */
export interface Payments {
  handPayResponse?: Group<'sumHandPay' | 'handPay' | 'needHandPay'>
  /** By kind of bill. */
  capitalIOCollectResponse?: Group<string>
  /** What customers owe and have paid in advance. */
  balanceIOCollectResponse?: Group<string>
  /** Goods. */
  saleCollectResponse?: Group<string>
}
export const fetchPayments = (query: HandInPeriod & { enterpriseCode?: string }) =>
  ask<Payments>(`${ERP}mobile/selectHandinPayment.html`, query, busy)

export interface DaySum {
  calendarDate: string
  sumHandPay?: Figure
}
export const listDaySums = (query: {
  enterpriseCode?: string
  salesmanID: string
  calYear: number
  calMonth: number
}) => ask<DaySum[]>(`${ERP}mobile/selectCalendarByHandinList.html`, query, busy)

export interface DayBills extends Figures<'sumHandPay' | 'handPay' | 'needHandPay'> {
  billList?: BillRow[] | null
  /** How many there are of each kind. */
  billHeadMap?: Record<string, number> | null
}
export const listDayBills = (query: HandInPeriod & Paging & { billType: string; isNew: 'Y' }) =>
  ask<DayBills>(`${ERP}mobile/selectHandPayByDays.html`, query, firstPageBusy(query))

/** A bill as it is settled with the office. */
export interface CheckedBill extends Figures<
  'checkAmt' | 'totalAmt' | 'payAmt' | 'discountAmt' | 'arrearAmt' | 'prePayAmt'
> {
  billNo: string
  /** Told in place of its own number. */
  exchangeBillNo?: string
  billType?: string
  customerName?: string
  /** "Y": its money is settled. */
  checkStatus?: string
  checkStatusFormat?: string
  diffPriceStatus?: string
  billDate?: string
  entryDate?: string
  salesmanName?: string
  warehouseName?: string
  remark?: string
}
export const listCheckedBills = records<CheckedBill>('salCheckOut/selectCheckoutList.html')

/** Both hear which bills are settled already and which aren't. */
const settling = (path: string) => (bills: readonly CheckedBill[]) => {
  const numbers = (isSettled: boolean) =>
    quotedIds(bills.flatMap(({ billNo, checkStatus }) => ((checkStatus === 'Y') === isSettled ? billNo : [])))
  return askMessage(`${ERP}salCheckOut/${path}.html`, {
    checkBillNo: numbers(true),
    unCheckBillNo: numbers(false),
  })
}
export const settleBills = settling('useBillNoToUpdateCheckout')
export const unsettleBills = settling('useBillNoToUnCheckout')

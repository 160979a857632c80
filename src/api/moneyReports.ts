import { ask } from '@/common/request'
import type { Figure } from '@/domain/bill/units'
import { ERP, records } from './calls'

const sums =
  <A>(path: string) =>
  (query: object) =>
    ask<A>(`${ERP}${path}`, { ...query, isPage: 'N' })

/** Money that came into an account or left it. */
export interface Voucher {
  billNo: string
  billDate: string
  transTypeName: string
  /** "O" for what went out. */
  cashIOType?: string
  cashSumAmt: Figure
  /** Whom it came from or went to, and who wrote it down. */
  auxiliaryUnitName?: string
  entryUserName?: string
}
export interface CashSums {
  cashInSumAmt?: Figure
  cashOutSumAmt?: Figure
}
export const listVouchers = records<Voucher>('voucherreport/selectVoucherList.html', { isPage: 'Y' })
export const sumVouchers = sums<CashSums>('voucherreport/selectVoucherSum.html')

export interface Fee {
  billNo: string
  billDate: string
  typeName: string
  customerName?: string
  totalAmt: Figure
  handleName?: string
  payTypeName?: string
  remark?: string
}
export interface FeeTypeSum {
  /** "system" stands for all fees without a type of the company's own. */
  typeID: string
  typeName: string
  billNum?: Figure
  totalAmt?: Figure
}
export const listFees = records<Fee>('feereport/selectFeeList.html', { isPage: 'Y' })
export const sumFees = sums<FeeTypeSum[]>('feereport/selectFeeSum.html')

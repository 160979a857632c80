import { ask, askByGet } from '@/common/request'
import type { Figure } from '@/domain/bill/units'
import type { BillId } from './bills'
import { busy, ERP } from './calls'

/** "A": money that a customer pays in advance; "B": money for what he owes. */
export type CollectionKind = 'A' | 'B'

/** A bill that the money paid for, wholly or in part. */
export interface SettledBill {
  /** Its name. */
  billType?: string
  salesmanName?: string
  billNo: string
  entryDate?: string
  financialBrandName?: string
  payArrearAmt?: Figure
}

export interface SavedCollection {
  billNo: string
  billStatus?: string
  billStatusFormat?: string
  customerName?: string
  entryDateTime?: string
  salesmanName?: string
  financialBrandName?: string
  totalAmt?: Figure
  discountAmtTotalAmt?: Figure
  payTotalAmt?: Figure
  /** How it was paid, in words. */
  collectionInfo?: string
  remark?: string
  isPrintEd?: string
  arrearsList?: SettledBill[] | null
}

export const fetchCollection = (billNo: string, billType: CollectionKind) =>
  ask<SavedCollection>(
    `${ERP}settlementCustomer/selectArrearsDetailCustomer.html`,
    { billNo, billType },
    busy,
  )

/** The server wants "B" for both kinds. */
export const strikeCollection = ({ billNo }: Pick<BillId, 'billNo'>) =>
  askByGet(
    '/Account/salPayVue/salPayIsRedStrikMobile.html',
    { billNo, billType: 'B' },
    { ...busy, formEncoded: true, goodCode: 'success' },
  )

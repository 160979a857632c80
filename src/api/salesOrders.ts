import { ask, post } from '@/common/request'
import type { SavedRow } from '@/domain/classic/saved'
import type { BillId } from './bills'
import { busy, ERP } from './calls'

export interface SavedOrder {
  billNo: string
  billType: string
}

const ORDERS = '/Account/salOrderMobile/'
const form = { ...busy, formEncoded: true }

export const saveOrder = (order: object) =>
  post<SavedOrder>(`${ORDERS}addSalOrderForMobile.html`, order, form)

export const saveReturnOrder = (order: object) =>
  post<SavedOrder>(`${ORDERS}addReturnOrderForMobile.html`, order, form)

/** The lines of a saved order. The goods of a promotion stand in one line, with the quantities of one set. */
export const listOrderLines = ({ billType, billNo }: BillId) =>
  ask<{ detailList?: SavedRow[] | null }>(
    `${ERP}billdetail/selectSalOrderDetail.html`,
    { billType, billNo },
    busy,
  ).then(({ detailList }) => detailList ?? [])

/** How a customer usually pays: "A" to "D". */
export const fetchPayMethod = (customerID: string) =>
  ask<string>(`${ERP}pubcustomer/selectCustomerPayMethodById.html`, { customerCode: customerID })

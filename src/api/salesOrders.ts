import { ask, post } from '@/common/request'
import type { SavedRow } from '@/domain/classic/saved'
import type { BillId } from './bills'
import { askString, busy, ERP } from './calls'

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

/** An order as the customer gets it, which may be less or more than he ordered. It becomes the bill in the answer. */
export const saveDelivery = (delivery: object) =>
  post<SavedOrder>('/Account/salOrderForMobile/updateReceiptDeliveryOrderForMobile.html', delivery, form)

/** The lines of a saved order. The goods of a promotion stand in one line, with the quantities of one set. */
export const listOrderLines = ({ billType, billNo }: BillId) =>
  ask<{ detailList?: SavedRow[] | null }>(
    `${ERP}billdetail/selectSalOrderDetail.html`,
    { billType, billNo },
    busy,
  ).then(({ detailList }) => detailList ?? [])

/** How a customer usually pays: "A" to "D". */
export const fetchPayMethod = (customerID: string) =>
  askString(`${ERP}pubcustomer/selectCustomerPayMethodById.html`, { customerCode: customerID })

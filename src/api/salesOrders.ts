import { ask, post } from '@/common/request'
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

/** How a customer usually pays: "A" to "D". */
export const fetchPayMethod = (customerID: string) =>
  ask<string>(`${ERP}pubcustomer/selectCustomerPayMethodById.html`, { customerCode: customerID })

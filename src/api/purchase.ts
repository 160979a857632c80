import { ask, post } from '@/common/request'
import type { Figure } from '@/domain/bill/units'
import { busy, ERP } from './calls'

/** What the company owes a supplier, and has paid him in advance. */
export interface SupplierBalance {
  arrearAmt?: Figure
  customerPrePayAmt?: Figure
}

export const fetchSupplierBalance = (customerID: string) =>
  ask<SupplierBalance>(
    `${ERP}PurCustomerController/selectCustomerArrearsAndBalance.html`,
    { customerID },
    busy,
  )

export interface SavedPurchase {
  billNo: string
}

/** Saves a new bill; one that the server has already is written anew. */
const saveTo = (newPath: string, oldPath: string) => (bill: object, isEdit?: boolean) =>
  post<SavedPurchase>(ERP + (isEdit ? oldPath : newPath), bill, busy)

export const savePurchase = saveTo('mobilePurReceive/savePurReceive', 'mobilePurReceive/updatePurReceive')
export const savePurchaseReturn = saveTo('mobilePurReturn/savePurReturn', 'mobilePurReturn/updatePurReturn')

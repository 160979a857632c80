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

/** On the older pages a supplier has vouchers, too. */
export const fetchPaymentBalance = (customerID: string) =>
  ask<{ prePayAmt?: Figure; arrearAmt?: Figure; prizeAmt?: Figure }>(
    `${ERP}mobile/enterSearch/selectPurPayBalanceAmt.html`,
    { customerID },
    busy,
  )

/** How a bill of the older pages is saved: as a draft or posted, a new one or one that the server has already. */
interface OlderSave {
  isPosted: boolean
  isEdit?: boolean
}
const [BUYING, RETURNING] = ['purchaseInStockMobile', 'purchaseReturnStockMobile']

function olderPath(billType: string | undefined, { isPosted, isEdit }: OlderSave) {
  const deed = `${isEdit ? 'update' : 'add'}${isPosted ? 'RecordNew' : 'Receive'}ForMobile`
  if (billType === 'CGD') return `${BUYING}/${deed}`
  // New drafts of returns alone go another way.
  return isPosted || isEdit ? `${RETURNING}/${deed}` : 'purchaseReturnMobile/addReceiveReturnMobile'
}

export const saveOlderPurchase = (bill: { billType?: string }, way: OlderSave) =>
  post<SavedPurchase & { billType?: string }>(`/Account/${olderPath(bill.billType, way)}.html`, bill, {
    ...busy,
    formEncoded: true,
  })

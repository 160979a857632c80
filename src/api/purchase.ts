import { post } from '@/common/request'
import { busy, ERP } from './calls'

export interface SavedPurchase {
  billNo: string
}

export const savePurchase = (bill: object) =>
  post<SavedPurchase>(`${ERP}mobilePurReceive/savePurReceive`, bill, busy)

export const savePurchaseReturn = (bill: object) =>
  post<SavedPurchase>(`${ERP}mobilePurReturn/savePurReturn`, bill, busy)

import type { DeliveredOrder } from '@/business/salesOrder/delivery'

/** What a cart tells when its goods are to be settled. */
export interface Opening {
  /** Below 0 the company pays. */
  sum: number
  remark?: string
  /** 2: the goods were copied from a saved bill. */
  type?: number
  /** The order that is being delivered. */
  receiveParams?: DeliveredOrder
}

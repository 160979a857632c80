import type { CartSums } from '@/domain/classic/cart'
import { listText } from '@/domain/settlement/classicSettlement'
import { removeStored } from '@/platform/storage'
import { readUser } from '@/store/session'
import { readHead } from '@/use/classic/beginBill'
import { removeCart } from '@/use/classic/cart'

export const ORDER_CART = 'orderList'

/** The order that is being delivered with changes. */
export interface DeliveredOrder {
  billNo: string
  billType: string
  isDelivery: true
  billDate?: string
}

/** What the customer gets, as it is sent. `settled`: how it is paid, and all else that belongs to the bill as a whole. */
export function deliveryBody({ billNo, billType }: DeliveredOrder, { saleList }: CartSums, settled: object) {
  const { originSalesmanID, originSalesmanName } = readHead()
  const { id, userName } = readUser() ?? {}
  const headInfo = {
    ...settled,
    salesmanID: originSalesmanID || id,
    salesmanName: originSalesmanName || userName,
    deliverUserID: id,
    deliverUserName: userName,
  }
  return { billNo, billType, headInfo: JSON.stringify(headInfo), itemList: listText(saleList) }
}

/** The order is delivered: its goods are no beginning of another one. */
export function endDelivery() {
  removeCart(ORDER_CART)
  removeStored('wareHouse')
}

import { saveOrder, saveReturnOrder } from '@/api/salesOrders'
import type { CartSums } from '@/domain/classic/cart'
import { isSameId } from '@/domain/values'
import { readStored } from '@/platform/storage'
import { readVisit } from '@/store/visit'
import type { OrderHead } from '@/use/resumeOrder'

/** What the cart is told when it opens. */
export interface Opening extends OrderHead {
  /** 2: the lines were copied from a saved order. */
  type?: number
  remark?: string
}

/** What the user adds when he sends an order. */
export interface OrderNotes {
  /** What the customer pays with first: "A" cash, "B" on account, "C" from his advance. */
  payType: 'A' | 'B' | 'C'
  remark: string
}

/** The server words a customer's habit in letters of its own. */
export const priorityOf = (payMethod: string): OrderNotes['payType'] =>
  payMethod === 'C' ? 'C' : payMethod === 'D' ? 'B' : 'A'

/** An order from the visit page belongs to the visit, if that is still at the same shop. */
function visitNumber({ order, customerID }: OrderHead): string {
  const visit = readVisit()
  return !Number(order) && isSameId(visit.customerID, customerID) ? (visit.vehicleNo ?? '') : ''
}

/** The order of which the cart stands under the stored head. */
export function orderBody({ amt, qty, saleList }: CartSums, opening: Opening, notes: OrderNotes) {
  const head = readStored<OrderHead>('wareHouse') ?? {}
  const { warehouseID, customerID, billType, type = 1 } = opening
  const [billSalQty, billMedQty, billInvQty] = qty
  return {
    ...{ warehouseID, customerID },
    warehouseName: head.warehouseName,
    customerName: head.customerName,
    ...notes,
    type,
    isDelivery: false,
    billDate: '',
    ...{ totalAmt: amt, payAmt: amt, billSalQty, billMedQty, billInvQty },
    // Returns have a path of their own, and no type.
    ...(billType !== 'XTY' && { billType: billType === 'XSY' ? 'A' : 'B', billBackType: 'A' }),
    itemList: saleList.length ? JSON.stringify(saleList) : '',
    shopSalesBillNo: visitNumber({ ...head, customerID }),
  }
}

export const sendOrder = (body: object, billType?: string) =>
  billType === 'XTY' ? saveReturnOrder(body) : saveOrder(body)

import { saveOrder, saveReturnOrder } from '@/api/salesOrders'
import type { CartSums } from '@/domain/classic/cart'
import type { ClassicKind } from '@/domain/classic/kind'
import { listText } from '@/domain/settlement/classicSettlement'
import { readVisitNumber } from '@/store/visit'
import { readHead } from '@/use/classic/beginBill'
import type { CountedCart } from '@/use/classic/cart'
import type { OrderHead } from '@/use/resumeOrder'

/** What the cart is told when it opens. */
export interface Opening extends OrderHead {
  /** 2: the lines are those of a saved order. */
  type?: number
  remark?: string
  /** The saved order itself is delivered with them. */
  billNo?: string
  billDate?: string
}

export interface CartOfOrder {
  head: Opening
  kind: ClassicKind
  bill: CountedCart
}

/** What the user adds when he sends an order. */
export interface OrderNotes {
  /**
   * What the customer pays with first: "A" cash, "B" on account, "C" from his advance. Missing until that is known or
   * chosen; returns and exchanges go without.
   */
  payType?: 'A' | 'B' | 'C'
  remark: string
}

/** The server words a customer's habit in letters of its own. */
export const priorityOf = (payMethod: string): Required<OrderNotes>['payType'] =>
  payMethod === 'C' ? 'C' : payMethod === 'D' ? 'B' : 'A'

/** An order that was begun on the work-bench belongs to no visit. */
const visitNumber = ({ order, customerID }: OrderHead) =>
  (!Number(order) && readVisitNumber(customerID)) || ''

/** Whose order it is, and what it comes to. */
export function orderHead({ amt, qty }: CartSums, opening: Opening) {
  const { warehouseName, customerName } = readHead()
  const { warehouseID, customerID, billType, remark, type = 1 } = opening
  const [billSalQty, billMedQty, billInvQty] = qty
  return {
    ...{ warehouseID, warehouseName, customerID, customerName, billType, remark, type },
    ...{ isDelivery: !!opening.isDelivery, billNo: opening.billNo, billDate: opening.billDate ?? '' },
    ...{ totalAmt: amt, payAmt: amt, billSalQty, billMedQty, billInvQty },
  }
}

/** The order of which the cart stands under the stored head. */
export function orderBody(cart: CartSums, opening: Opening, notes: OrderNotes) {
  const { billType, billNo: _, ...head } = orderHead(cart, opening)
  return {
    ...head,
    ...notes,
    payType: notes.payType ?? 'A',
    // Returns have a path of their own, and no type.
    ...(billType !== 'XTY' && { billType: billType === 'XSY' ? 'A' : 'B', billBackType: 'A' }),
    itemList: listText(cart.saleList),
    shopSalesBillNo: visitNumber({ ...readHead(), customerID: opening.customerID }),
  }
}

export const sendOrder = (body: object, billType?: string) =>
  billType === 'XTY' ? saveReturnOrder(body) : saveOrder(body)

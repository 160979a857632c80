import type { ReturnKinds } from '@/api/visitOrders'
import { noteAgreementCustomer } from '@/business/agreement/customer'
import { noteLending } from '@/business/lending/begun'
import { BACK_PLACE, type OrderCart } from '@/business/visitOrder/cart'
import { placeBill } from '@/components/bill/entry/customerBill'
import { toast } from '@/platform/feedback'
import { readStored } from '@/platform/storage'
import { navigateTo } from '@/runtime/navigation'
import { noteMenu } from '@/use/rights'

const customerOf = ({ customerID, customerName }: OrderCart) => ({ customerID, customerName })
const warehouseOf = ({ warehouseID, warehouseName, isOverInv, isOverOut }: OrderCart) => ({
  ...{ warehouseID, warehouseName, isOverInv, isOverOut },
})

/** Opens a function of another menu, which finds its customer in storage. */
function open(route: string, menuID: number, note: () => void) {
  noteMenu(menuID)
  note()
  return navigateTo(route, { type: 1 })
}

function openBackOrder(order: OrderCart, isVisit: boolean) {
  const id = String(order.customerID)
  const begun = readStored<Record<string, OrderCart>>(BACK_PLACE.drafts)?.[id]
  placeBill(BACK_PLACE, {
    ...customerOf(order),
    // What is begun goes on, from its own warehouse if it has one.
    ...begun,
    ...(!begun?.warehouseID && warehouseOf(order)),
    ...(!begun?.billNo && { shopSalesBillNo: order.shopSalesBillNo }),
  })
  return navigateTo('/pages/newEntry/orderMeetBack/returnShopping', { id, menuID: isVisit ? 99 : 98 })
}

/** What else the customer of an order has to get or to give back; `kind` is how the server says that he has some. */
export const RETURN_LINKS: readonly {
  text: string
  kind: keyof ReturnKinds
  open(order: OrderCart, isVisit: boolean): unknown
}[] = [
  { text: '订还货', kind: 'orDocument', open: openBackOrder },
  {
    text: '借还货',
    kind: 'brDocument',
    open: (order) =>
      order.warehouseID
        ? open('/pages/functions/borrow/borrowIndex', 75, () =>
            noteLending({
              customerID: String(order.customerID),
              customerName: order.customerName ?? '',
              ...warehouseOf(order),
              type: 1,
            }),
          )
        : toast('请先选择库房'),
  },
  {
    text: '协议兑付',
    kind: 'pdDocument',
    open: (order) =>
      open('/pages/functions/contract/contractIndex', 76, () => noteAgreementCustomer(customerOf(order))),
  },
]

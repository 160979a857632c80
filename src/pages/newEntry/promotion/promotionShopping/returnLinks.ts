import type { ReturnKinds } from '@/api/visitOrders'
import { BACK_PLACE, type OrderCart } from '@/business/visitOrder/cart'
import { toast } from '@/platform/feedback'
import { readStored, writeStored } from '@/platform/storage'
import { hasPage, navigateTo } from '@/runtime/navigation'
import { noteMenu } from '@/use/rights'

interface ReturnLink {
  text: string
  /** By which the server says that the customer has some. */
  kind: keyof ReturnKinds
  open(order: OrderCart, isVisit: boolean): unknown
}

const headOf = ({
  customerID,
  customerName,
  warehouseID,
  warehouseName,
  isOverInv,
  isOverOut,
}: OrderCart) => ({
  ...{ customerID, customerName, warehouseID, warehouseName, isOverInv, isOverOut },
})

const BORROW = '/pages/functions/borrow/borrowIndex'
const AGREEMENTS = '/pages/functions/contract/contractIndex'

/** What else the customer of an order has to get or to give back. */
export const RETURN_LINKS: readonly ReturnLink[] = [
  {
    text: '订还货',
    kind: 'orDocument',
    open(order, isVisit) {
      const id = String(order.customerID)
      const drafts = readStored<Record<string, OrderCart>>(BACK_PLACE.drafts)
      const begun = drafts?.[id]
      // What is begun goes on, from its own warehouse if it has one.
      const next = { ...begun, ...(!begun?.warehouseID && headOf(order)) }
      if (order.shopSalesBillNo && !begun?.billNo) next.shopSalesBillNo = order.shopSalesBillNo
      writeStored(BACK_PLACE.drafts, { ...drafts, [id]: next })
      return navigateTo('/pages/newEntry/orderMeetBack/returnShopping', { id, menuID: isVisit ? 99 : 98 })
    },
  },
  {
    text: '借还货',
    kind: 'brDocument',
    open(order) {
      if (!order.warehouseID) return toast('请先选择库房')
      // Nothing is written for a page that isn't there yet.
      if (hasPage(BORROW)) {
        writeStored('borrowList', { list: [] })
        writeStored('borrowInfo', { ...headOf(order), type: 1 })
        noteMenu(75)
      }
      return navigateTo(BORROW, { type: 1 })
    },
  },
  {
    text: '协议兑付',
    kind: 'pdDocument',
    open({ customerID, customerName }) {
      if (hasPage(AGREEMENTS)) {
        noteMenu(76)
        writeStored('contractInfo', { customerID, customerName })
      }
      return navigateTo(AGREEMENTS, { type: 1 })
    },
  },
]

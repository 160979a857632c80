import { checkCopy, fetchBill, listSavedLines, type SavedBill } from '@/api/bills'
import { listOrderLines } from '@/api/salesOrders'
import { entriesOf, type SavedRow } from '@/domain/classic/saved'
import { isSameId } from '@/domain/values'
import { navigateTo } from '@/runtime/navigation'
import { hold } from '@/runtime/waiting'
import { readUser } from '@/store/session'
import type { BeforeCopy } from '@/use/bill'
import { beginBill, isBegun, placeDelivery, readHead } from '@/use/classic/beginBill'
import { emptyCart, writeCart } from '@/use/classic/cart'
import { askToResume } from '@/use/resumeOrder'
import { unansweredOrder } from '@/use/unansweredOrder'
import { endDelivery, ORDER_CART } from './delivery'

/** Only sales have promotions, which stand together there. */
const linesOf = (bill: SavedBill): Promise<SavedRow[]> =>
  bill.billType === 'XSY' ? listOrderLines(bill) : listSavedLines<SavedRow>(bill)

/** Opens the cart with the order that lies in it. */
async function openCart({ remark = '' }: SavedBill) {
  const { warehouseID, customerID, billType, isDelivery, billNo, billDate } = readHead()
  const opening = { warehouseID, customerID, billType, remark, type: 2 }
  const cart = await navigateTo('/pages/functions/order/orderExhibitionShopNew')
  cart.emit('defaultParams', isDelivery ? { ...opening, isDelivery, billNo, billDate } : opening)
}

/** A delivery whose answer was lost isn't unfinished any more once its order has left the road. */
async function endAnswered() {
  const { billNo = '', billType = '', isDelivery } = readHead()
  const unanswered = unansweredOrder(billNo)
  if (!isDelivery || !unanswered.value) return
  const { billStatus } = await fetchBill({ billNo, billType })
  if (billStatus === 'B') return
  unanswered.value = undefined
  endDelivery()
}

async function read(bill: SavedBill, isDelivery: boolean) {
  if (!isDelivery) await checkCopy(bill)
  await endAnswered()
  return linesOf(bill)
}

/** Puts an order into the cart: to be written again for the same customer, or to be delivered with changes. */
async function placeOrder(bill: SavedBill, isDelivery: boolean, first?: BeforeCopy) {
  const { billType, billNo, billDate, customerID = '', customerName = '' } = bill
  const rows = await hold(read(bill, isDelivery))
  if (!rows) return
  const { vehicleID = '', vehicleName = '', currentWarehouseID, currentWarehouseName } = bill
  const house = isDelivery ? [vehicleID, vehicleName] : [currentWarehouseID, currentWarehouseName]
  const [warehouseID, warehouseName] = house as string[]
  const delivery = isDelivery && {
    ...{ isDelivery, billNo, billDate },
    originSalesmanID: bill.salesmanID,
    originSalesmanName: bill.salesmanName,
    userID: readUser()?.id,
  }
  // A copy names no user: an order is neither resumed from it, nor does it go on with its lines.
  const head = { warehouseID, warehouseName, customerID, customerName, billType }
  if (!(await beginBill({ ...head, ...delivery }, { isCopy: true, first }))) return
  // Exchanged and owed goods are sent alike: only their lines tell which they are.
  const entries = entriesOf(
    rows.map((row) => ({ ...row, billType })),
    { isDelivery },
  )
  if (isDelivery) placeDelivery(ORDER_CART, entries)
  else writeCart(ORDER_CART, { list: entries })
  await openCart(bill)
}

export const copySalesOrder = (bill: SavedBill, first?: BeforeCopy) => placeOrder(bill, false, first)

/** Whether the cart still holds what its user noted for this order, but didn't send. */
function isBrokenOff({ billNo }: SavedBill) {
  const { isDelivery, billNo: begun, userID } = readHead()
  return isDelivery && begun === billNo && isSameId(userID, readUser()?.id) && isBegun()
}

/** The driver notes what the customer really gets. */
export async function changeDelivery(bill: SavedBill) {
  if (isBrokenOff(bill)) {
    const isResumed = await askToResume()
    if (isResumed === undefined) return
    if (isResumed) return openCart(bill)
    emptyCart(ORDER_CART)
  }
  await placeOrder(bill, true)
}

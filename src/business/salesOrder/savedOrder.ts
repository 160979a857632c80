import { checkCopy, fetchBill, type SavedBill } from '@/api/bills'
import { listOrderLines } from '@/api/salesOrders'
import { entriesOf, type SavedRow } from '@/domain/classic/saved'
import { writeStored } from '@/platform/storage'
import { navigateTo } from '@/runtime/navigation'
import { readUser } from '@/store/session'
import { beginBill } from '@/use/classic/beginBill'
import { ORDER_CART } from './delivery'

/** All that was ordered: the bill's own page may leave out what isn't in stock. */
async function linesOf(bill: SavedBill): Promise<SavedRow[]> {
  // Only sales have promotions, which stand together there.
  if (bill.billType === 'XSY') return listOrderLines(bill)
  const { billNo, billType } = bill
  const { detailList } = await fetchBill<{ detailList?: SavedRow[] | null }>({
    ...{ billNo, billType },
    filterInvItem: 'N',
  })
  return detailList ?? []
}

/** Puts an order into the cart: to be written again for the same customer, or to be delivered with changes. */
async function placeOrder(bill: SavedBill, isDelivery: boolean) {
  const { billType, billNo, billDate, customerID = '', customerName = '', remark = '' } = bill
  const rows = await linesOf(bill)
  const { vehicleID = '', vehicleName = '', currentWarehouseID, currentWarehouseName } = bill
  const house = isDelivery ? [vehicleID, vehicleName] : [currentWarehouseID, currentWarehouseName]
  const [warehouseID, warehouseName] = house as string[]
  const delivery = isDelivery && {
    ...{ isDelivery, billNo, billDate },
    originSalesmanID: bill.salesmanID,
    originSalesmanName: bill.salesmanName,
  }
  const head = { warehouseID, warehouseName, customerID, customerName, billType, userID: readUser()?.id }
  if (!(await beginBill({ ...head, ...delivery }, { isCopy: true }))) return
  writeStored(ORDER_CART, { list: entriesOf(rows, { isDelivery }) })

  const cart = await navigateTo('/pages/functions/order/orderExhibitionShopNew')
  const opening = { warehouseID, customerID, billType, remark, type: 2 }
  cart.emit('defaultParams', isDelivery ? { ...opening, isDelivery, billNo, billDate } : opening)
}

export async function copySalesOrder(bill: SavedBill) {
  await checkCopy(bill)
  await placeOrder(bill, false)
}

/** The driver notes what the customer really gets. */
export const changeDelivery = (bill: SavedBill) => placeOrder(bill, true)

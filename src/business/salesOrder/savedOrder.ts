import { checkCopy, type SavedBill } from '@/api/bills'
import { listOrderLines } from '@/api/salesOrders'
import { entriesOf, type SavedRow } from '@/domain/classic/saved'
import { writeStored } from '@/platform/storage'
import { navigateTo } from '@/runtime/navigation'
import { readUser } from '@/store/session'
import { beginBill } from '@/use/classic/beginBill'

/** Begins an order with what a saved one holds, for the same customer. */
export async function copySalesOrder(bill: SavedBill) {
  await checkCopy(bill)
  const { billType, customerID, customerName, remark = '', detailList } = bill
  // Only sales have promotions, which stand together there.
  const rows = billType === 'XSY' ? await listOrderLines(bill) : (detailList as SavedRow[] | undefined)
  const { currentWarehouseID: warehouseID, currentWarehouseName: warehouseName } = bill
  const head = { warehouseID, warehouseName, customerID, customerName, billType, userID: readUser()?.id }
  if (!(await beginBill(head, { isCopy: true }))) return
  writeStored('orderList', { list: entriesOf(rows ?? []) })

  const cart = await navigateTo('/pages/functions/order/orderExhibitionShopNew')
  cart.emit('defaultParams', { warehouseID, customerID, billType, remark, type: 2 })
}

/*
 * Turns a saved vehicle sale into a new one. The saved goods are read and priced first, then put
 * into the shared carts in place of the open visit, and only then is the cart page opened. A
 * failure while reading therefore leaves carts and visit as they were. Closing the page gives the
 * visit its carts back.
 */
import { fetchCopyMenu, type SavedBill } from '@/api/bills'
import { fetchEntryGoods } from '@/api/classicGoods'
import { fetchSoldGoods, type SoldGoods } from '@/api/vehicleSales'
import { asSold } from '@/domain/bill/line'
import { isSet, type CartEntry } from '@/domain/classic/cart'
import { withGoods } from '@/domain/classic/line'
import { entriesOf } from '@/domain/classic/saved'
import { navigateTo } from '@/runtime/navigation'
import { hold } from '@/runtime/waiting'
import type { BeforeCopy } from '@/use/bill'
import { closeCopy, placeCopy } from './carts'

/** What the customer was promised before is sold to him at today's price. */
async function soldAgain(entry: CartEntry, { customerID, currentWarehouseID }: SoldGoods) {
  // Sets, and lines not marked 'F', keep the price they were saved with.
  if (isSet(entry) || entry.isLargess !== 'F') return entry
  const { itemID } = entry
  const query = { itemID, customerID, warehouseID: currentWarehouseID, billType: 'XSD' }
  return withGoods(asSold(entry), await fetchEntryGoods(query))
}

async function read(bill: SavedBill) {
  // Awaited for its failure alone: if it rejects, no goods are fetched.
  await fetchCopyMenu({ ...bill, payType: bill.payType ?? '' })
  const sold = await fetchSoldGoods(bill)
  // In the order of the carts.
  const lists = [sold.salDetailList, sold.returnDetailList, sold.salChangeDetailList, sold.salBackDetailList]
  // Just the first list, the goods sold, is priced again. A missing list counts as empty, so the
  // others keep their places.
  const [sales = [], ...others] = lists.map((rows) => entriesOf(rows ?? []))
  // One price that can't be fetched rejects the whole copy.
  return { sold, lists: [await Promise.all(sales.map((entry) => soldAgain(entry, sold))), ...others] }
}

/** Begins a sale from the user's own vehicle with the goods of a saved one. */
export async function copySale(bill: SavedBill, first?: BeforeCopy) {
  const saved = await hold(read(bill))
  if (!saved) return
  const { sold, lists } = saved
  const { customerID, customerName, isOverInv, isOverOut } = sold
  const { currentWarehouseID: warehouseID, currentWarehouseName: warehouseName } = sold
  const sale = {
    ...{ warehouseID, warehouseName, customerID, customerName, isOverInv, isOverOut },
    salesmanID: sold.currentUserID,
    salesmanName: sold.currentUserName,
  }
  // The user may refuse to replace what waits for this shop; then no page opens.
  if (!(await placeCopy(sale, lists, first))) return

  const cart = await navigateTo('/pages/functions/car/carExhibitionShop')
  cart.onClose(closeCopy)
  const { billType, remark = '' } = bill
  cart.emit('defaultParams', { remark, type: 2, billType, warehouseID, customerID })
}

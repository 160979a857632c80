/*
 * Puts a saved purchase or return back into the older cart. Copying and reviewing share begin()
 * and differ in the lines they ask for and in the head fields they pass as `own`: a copy takes the
 * current warehouse and no number, a review keeps the bill's warehouse and number.
 */
import { listCopiedLines, listSavedLines, type SavedBill } from '@/api/bills'
import { settledLine, type ClassicLine } from '@/domain/classic/line'
import { navigateTo } from '@/runtime/navigation'
import { hold } from '@/runtime/waiting'
import type { BeforeCopy } from '@/use/bill'
import { cartOf, olderPurchase, type OlderPurchase } from './older'

/** Fills the older cart with a saved bill, and opens it there. */
async function begin(
  bill: SavedBill,
  listLines: typeof listSavedLines,
  own: OlderPurchase,
  first?: BeforeCopy,
) {
  const lines = await hold(listLines<ClassicLine>(bill))
  // Without lines the cart stays as it was.
  if (!lines) return
  const { customerID, customerName, billType } = bill
  // `own` comes last, so its fields win over those taken from the bill.
  const head = { customerID, customerName, billType, type: 2, ...own }
  // The page opens only once the bill has been placed; a type other than 'CGD' goes to the cart of
  // returns.
  if (!(await olderPurchase.place(head, cartOf(head), lines.map(settledLine), first))) return
  await navigateTo('/pages/functions/purchase/purchaseExhibitionShop')
}

export async function copyPurchase(bill: SavedBill, first?: BeforeCopy) {
  const { currentWarehouseID: warehouseID, currentWarehouseName: warehouseName } = bill
  await begin(bill, listCopiedLines, { warehouseID, warehouseName, isEdit: false, remark: '' }, first)
}

/** The office looks a draft over, and may change it before it is booked. */
export function reviewPurchase(bill: SavedBill) {
  const house = { warehouseID: bill.warehouseID as string | undefined, warehouseName: bill.warehouseName }
  // Files without a picUrl drop out: a, none, b gives "a,b", and no files give an empty text.
  const picStr = (bill.file ?? []).flatMap(({ picUrl }) => picUrl ?? []).join(',')
  const own = { ...house, isEdit: true, billNo: bill.billNo, remark: bill.remark ?? '', picStr }
  return begin(bill, listSavedLines, own)
}

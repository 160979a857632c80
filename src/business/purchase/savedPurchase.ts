import { checkCopy, listSavedLines, type SavedBill } from '@/api/bills'
import { settledLine, type ClassicLine } from '@/domain/classic/line'
import { navigateTo } from '@/runtime/navigation'
import type { BeforeCopy } from '@/use/bill'
import { cartOf, olderPurchase, type OlderPurchase } from './older'

/** Fills the older cart with a saved bill, and opens it there. */
async function begin(bill: SavedBill, own: OlderPurchase, first?: BeforeCopy) {
  const lines = await listSavedLines<ClassicLine>(bill)
  const { customerID, customerName, billType } = bill
  const head = { customerID, customerName, billType, type: 2, ...own }
  if (!(await olderPurchase.place(head, cartOf(head), lines.map(settledLine), first))) return
  await navigateTo('/pages/functions/purchase/purchaseExhibitionShop')
}

export async function copyPurchase(bill: SavedBill, first?: BeforeCopy) {
  await checkCopy(bill)
  const { currentWarehouseID: warehouseID, currentWarehouseName: warehouseName } = bill
  await begin(bill, { warehouseID, warehouseName, isEdit: false, remark: '' }, first)
}

/** The office looks a draft over, and may change it before it is booked. */
export function reviewPurchase(bill: SavedBill) {
  const house = { warehouseID: bill.warehouseID as string | undefined, warehouseName: bill.warehouseName }
  const picStr = (bill.file ?? []).flatMap(({ picUrl }) => picUrl ?? []).join(',')
  return begin(bill, { ...house, isEdit: true, billNo: bill.billNo, remark: bill.remark ?? '', picStr })
}

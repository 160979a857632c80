/*
 * Brings a saved transfer back to the phone to be copied or edited, and posts one after its
 * warehouses are confirmed. Copying and editing share one path, which splits by the user's power:
 * either the older cart is filled, or the one unfinished transfer in storage is replaced. The bill
 * is read before anything on the phone changes, and the entry page opens last, when the record it
 * reads is in place.
 */
import { checkCopy, listCopiedLines, listSavedLines, type SavedBill } from '@/api/bills'
import { approveTransfer, fetchTransferForm, type WarehousePair } from '@/api/transfers'
import { endPicks } from '@/components/bill/catalogue/keptPicks'
import type { ClassicLine } from '@/domain/classic/line'
import { readStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { navigateTo } from '@/runtime/navigation'
import { hold } from '@/runtime/waiting'
import { readPower } from '@/store/session'
import { askPage } from '@/use/askPage'
import type { BeforeCopy } from '@/use/bill'
import { keepTransfer, readTransfer, removeTransfer } from './draft'
import { pricedLine } from './line'
import { CART, movedLine, olderTransfer, type OlderTransfer } from './older'

/** Transfers are written in one menu and approved in another. */
const [LOADING, UNLOADING, APPROVING] = [18, 20, 21]

/**
 * With no menu stored this is NaN, which equals no menu, so callers fall through to their default.
 */
const menuInUse = () => Number(readStored<{ id?: string | number }>('menuID')?.id)

/** Fills the older cart with a saved transfer, and opens it there. */
async function beginOlder(bill: SavedBill, isEdit: boolean, first?: BeforeCopy) {
  const lines = await hold((isEdit ? listSavedLines : listCopiedLines)<ClassicLine>(bill))
  if (!lines) return
  const { inWarehouseID, inWarehouseName, outWarehouseID, outWarehouseName } = bill
  // Upper or lower case "M" means into a vehicle; anything else, a missing value included, counts
  // as back from one.
  const warehouseBilltype = bill.isOrderMove?.toUpperCase() === 'M' ? 1 : 2
  // An edit names the bill it replaces and keeps its salesman; a copy gets the current user and a
  // direction instead.
  const head: OlderTransfer = {
    ...{ inWarehouseID, inWarehouseName, outWarehouseID, outWarehouseName, isOverOut: 'Y' },
    ...{ type: 2, isEdit, remark: bill.remark ?? '' },
    ...(isEdit
      ? { cancelBillNo: bill.billNo, salesmanID: bill.salesmanID, salesmanName: bill.salesmanName }
      : { warehouseBilltype, salesmanID: bill.currentUserID, salesmanName: bill.currentUserName }),
  }
  if (!(await olderTransfer.place(head, CART, lines.map(movedLine), first))) return
  // Only a copy hands this menu on; an edit opens the page without one.
  const menuID = menuInUse() === APPROVING ? APPROVING : warehouseBilltype === 1 ? LOADING : UNLOADING
  await navigateTo('/pages/functions/allocation/allotExhibitionShop', isEdit ? {} : { menuID })
}

async function read(bill: SavedBill, isEdit: boolean) {
  // A copy that is refused here throws before the form is fetched.
  if (!isEdit) await checkCopy(bill)
  return fetchTransferForm(bill)
}

/** Fills the entry page with a saved transfer, and opens it there. */
async function begin(bill: SavedBill, deed: '复制' | '编辑', first?: BeforeCopy) {
  const { enterpriseVersion, isOpenNewInvMove } = readPower()
  const isEdit = deed === '编辑'
  if (isOpenNewInvMove !== 'Y') return beginOlder(bill, isEdit, first)

  const saved = await hold(read(bill, isEdit))
  if (!saved) return
  const { id, billNo, remark, detail, ...form } = saved
  const text = `有未提交的调拨单，${deed}后将被替换，是否继续？`
  // An unfinished transfer without lines is replaced without asking.
  const isBegun = !!readTransfer().itemList?.length
  if (isBegun && !(await confirm({ title: '提示', text, confirmText: '继续' }))) return
  // Runs only after the user has agreed; if it fails, the unfinished transfer is still untouched.
  await first?.()
  endPicks()

  const { outWarehouseID, outWarehouseName, inWarehouseID, inWarehouseName } = form
  // The record is written whole, so nothing of the former transfer lives on in it. Both deeds keep
  // the id, but only an edit keeps the number, by which dropEdit later recognises it. Lines are
  // priced anew from their own basis and the current edition.
  keepTransfer({
    ...{ outWarehouseID, outWarehouseName, outIsOverOut: 'Y' },
    ...{ inWarehouseID, inWarehouseName, inIsOverOut: 'Y' },
    itemList: (detail ?? []).map((line) => pricedLine(line, enterpriseVersion)),
    id,
    remark: remark ?? '',
    type: 2,
    isEdit,
    billNo: isEdit ? billNo : '',
  })
  const menuID = menuInUse() === APPROVING ? APPROVING : LOADING
  return navigateTo('/pages/newEntry/allocate/allocateShopping', { menuID })
}

export const copyTransfer = (bill: SavedBill, first?: BeforeCopy) => begin(bill, '复制', first)
export const editTransfer = (bill: SavedBill) => begin(bill, '编辑')

/** Posts a transfer once its warehouses are confirmed. Answers false when the user thinks again. */
export async function reviewTransfer({ billNo, ...bill }: SavedBill) {
  // Each side is offered as a list with one choice, the warehouse that the bill has now.
  const choice = (side: 'out' | 'in') => [
    { value: bill[`${side}WarehouseID`] ?? '', text: bill[`${side}WarehouseName`] ?? '' },
  ]
  const pair = await askPage(
    '/pages/define/item/setWarehouse',
    {},
    { wareHouseInfo: (confirmed: WarehousePair) => confirmed },
    ['defaultParams', { outWarehouseID: choice('out'), inWarehouseID: choice('in') }],
  )
  const question = { title: '操作', text: '你确定要审核单据么？', closeOnOverlay: false }
  // Leaving the warehouse page and declining the question both end in false; a posted transfer
  // ends in undefined, so callers have to compare with false.
  if (!pair || !(await confirm(question))) return false
  // The confirmed warehouses are sent, not those the bill came with.
  await approveTransfer({ ...pair, billNo })
}

/** What was being changed of a posted transfer can't be saved any more; any other one on this phone goes on. */
export function dropEdit({ billNo }: SavedBill) {
  const { isEdit, billNo: edited } = readTransfer()
  // A copy has an empty number and isEdit false, so it stays even if it was made from this very
  // bill.
  if (isEdit && edited === billNo) removeTransfer()
}

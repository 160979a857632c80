import { checkCopy, type SavedBill } from '@/api/bills'
import { approveTransfer, fetchTransferForm, type WarehousePair } from '@/api/transfers'
import { readStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { navigateTo } from '@/runtime/navigation'
import { readPower } from '@/store/session'
import { askPage } from '@/use/askPage'
import type { BeforeCopy } from '@/use/bill'
import { keepTransfer, readTransfer, removeTransfer } from './draft'
import { pricedLine } from './line'

/** Transfers are written in one menu and approved in another. */
const [LOADING, APPROVING] = [18, 21]

/** Fills the entry page with a saved transfer, and opens it there. */
async function begin(bill: SavedBill, deed: '复制' | '编辑', first?: BeforeCopy) {
  const { enterpriseVersion, isOpenNewInvMove } = readPower()
  // Companies that keep the older pages have their cart there.
  if (isOpenNewInvMove !== 'Y') return navigateTo('/pages/functions/allocation/allotExhibitionShop')

  const { id, billNo, remark, detail, ...form } = await fetchTransferForm(bill)
  const text = `有未提交的调拨单，${deed}后将被替换，是否继续？`
  const isBegun = !!readTransfer().itemList?.length
  if (isBegun && !(await confirm({ title: '提示', text, confirmText: '继续' }))) return
  await first?.()

  const isEdit = deed === '编辑'
  const { outWarehouseID, outWarehouseName, inWarehouseID, inWarehouseName } = form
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
  const menu = readStored<{ id?: string | number }>('menuID')?.id
  const menuID = Number(menu) === APPROVING ? APPROVING : LOADING
  return navigateTo('/pages/newEntry/allocate/allocateShopping', { menuID })
}

export async function copyTransfer(bill: SavedBill, first?: BeforeCopy) {
  await checkCopy(bill)
  return begin(bill, '复制', first)
}
export const editTransfer = (bill: SavedBill) => begin(bill, '编辑')

/** Posts a transfer once its warehouses are confirmed. Answers false when the user thinks again. */
export async function reviewTransfer({ billNo, ...bill }: SavedBill) {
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
  if (!pair || !(await confirm(question))) return false
  await approveTransfer({ ...pair, billNo })
  // What was being changed of it can't be saved any more; any other transfer on this phone goes on.
  const { isEdit, billNo: edited } = readTransfer()
  if (isEdit && edited === billNo) removeTransfer()
}

import { findOpenCount, listCountLines, type CountLine } from '@/api/entryChoosers'
import { readStored, writeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { navigateTo } from '@/runtime/navigation'

/** What was counted of one production date. */
const DATE_FIELDS = [
  'realQty',
  'realQtyFormat',
  'adjustQty',
  'onhandQty',
  'onhandQtyFormat',
  'adjustQty4Sal',
  'adjustQty4Mid',
  'adjustQty4Inv',
  'profitAndlossStatus',
  'salUnitQty',
  'midUnitQty',
  'invUnitQty',
  'remark',
]

/** A line of the bill as the stocktaking sheet has it. */
const sheetLine = (line: CountLine): CountLine => ({
  ...line,
  isNotEdit: true,
  availableQty: line.availableQtyShow,
  availableQtyFormat: line.availableQtyFormatShow,
  itemSpec: line.newItemSpec,
  productDateList: [
    {
      productionDate: line.productionDate,
      ...Object.fromEntries(DATE_FIELDS.map((field) => [field, line[field]])),
    },
  ],
})

/** The sheet in the making keeps what it has besides. */
async function openSheet(menuID: number, fields: object) {
  writeStored('invInfo', { ...readStored<object>('invInfo'), ...fields, remark: '' })
  await navigateTo('/pages/newEntry/inventory/invShopping', { menuID })
}

/** Opens the stocktaking sheet of a warehouse: an empty one, or the count that is under way there. */
export async function takeStock(menuID: number, warehouse: { warehouseID: string }) {
  const { isFreeze, billNo = '' } = await findOpenCount(warehouse.warehouseID)
  if (isFreeze !== 'Y') return openSheet(menuID, { ...warehouse, from: 'functions', billNo: '' })

  const dialog = { title: '提示', text: '当前库房正在盘点中...', closeOnOverlay: false }
  if (!billNo) return confirm({ ...dialog, showCancel: false, confirmText: '取消' })
  while (await confirm({ ...dialog, confirmText: '继续盘点' })) {
    // After a failure, of which the request client has told, the user may try again.
    const lines = await listCountLines(billNo).catch(() => undefined)
    if (lines) return openSheet(menuID, { ...warehouse, billNo, from: 'report', list: lines.map(sheetLine) })
  }
}

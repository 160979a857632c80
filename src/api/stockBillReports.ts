/*
 * Fetches reports on stock counts and on transfers between warehouses, which share one pattern of
 * paths. A prefix for each kind is joined with an ending that names the report, so the same
 * helpers serve both: `whole` for the totals, `lists` for bills, goods and warehouses.
 */
import { ask } from '@/common/request'
import type { BillRow } from './billQuery'
import { ERP, records } from './calls'

/** What was counted, or moved from one warehouse to another. */
const [COUNTS, TRANSFERS] = ['checkreport/selectCheck', 'movereport/selectMove']

/** Answers everything at once. */
const whole =
  <A>(path: string) =>
  (query: object) =>
    ask<A>(`${ERP}${path}.html`, { ...query, isPage: 'N', page: 1, size: 10 })

export interface CountTotals {
  billNum?: number
  itemNum?: number
  warehouseCheckNum?: number
  reduceItemNum?: number
  plusItemNum?: number
}
/**
 * The path becomes `checkreport/selectCheckBillHeaderSum`, to which `whole` adds `ERP` and
 * `.html`. Its paging fields come after the query and override any that the caller passes.
 */
export const sumCounts = whole<CountTotals>(`${COUNTS}BillHeaderSum`)

export interface TransferTotals {
  billNum?: number
  itemNum?: number
  inWarehouseNum?: number
  outWarehouseNum?: number
}
export const sumTransfers = whole<TransferTotals>(`${TRANSFERS}BillHeaderSum`)

export interface MovedGoods {
  itemName: string
  itemSpec?: string
  invBarCode?: string
  checkPlusQtyFormat?: string
  checkReduceQtyFormat?: string
  moveInQtyFormat?: string
  moveOutQtyFormat?: string
}

/** The server names what is missing or equal after transfers. */
export interface WarehouseRow {
  warehouseName: string
  plusItemNum?: number
  checkPlusQtyFormat?: string
  reduceItemNum?: number
  moveReduceQtyFormat?: string
  equalsItemNum?: number
  moveEqualsQtyFormat?: string
  moveInBillNum?: number
  moveInQtyFormat?: string
  moveOutBillNum?: number
  moveOutQtyFormat?: string
}

/**
 * Unlike `whole`, `records` is given the path without `ERP` and with `.html` written out.
 */
const lists = (path: string) => ({
  bills: records<BillRow>(`${path}BillHeaderCollectList.html`),
  goods: records<MovedGoods>(`${path}ItemCollectList.html`),
  warehouses: records<WarehouseRow>(`${path}WarehouseCollectList.html`),
})
/**
 * The `!` is for the type checker, which may count a destructured array element as possibly
 * undefined; both prefixes are set above.
 */
export const countLists = lists(COUNTS!)
export const transferLists = lists(TRANSFERS!)

import { ask, post } from '@/common/request'
import type { Paging } from '@/domain/paging'
import type { CountGoods, CountLine, OlderGoods } from '@/domain/stocktaking'
import { fetchBill, type BillId } from './bills'
import { busy, ERP, records } from './calls'
import type { YesNo } from './enterprise'
import { listCategoriesAt, searchPage, type GoodsQuery } from './saleEntry'

const CHECK = 'invCheck/'

/** Whether a count is open in the warehouse, and its bill. */
export const findOpenCount = (warehouseID: string) =>
  ask<{ isFreeze?: YesNo; billNo?: string }>(`${ERP}${CHECK}selectWarehouse`, { warehouseID }, busy)

/** From now on nothing moves in the warehouse. */
export const startCount = (warehouse: { warehouseID: string; warehouseName?: string }) =>
  ask<{ billNo: string }>(
    `${ERP}${CHECK}startCheckList`,
    { ...warehouse, invCheckWay: 'A', isFromVehicle: 'Y' },
    busy,
  )
export const giveUpCount = (count: { billNo: string; warehouseID: string }) =>
  ask(`${ERP}${CHECK}endCheckList`, count, busy)

/** A line of a saved count: some of what its page needs has other names there. */
export interface SavedCountLine extends CountLine {
  newItemSpec?: string
  availableQtyShow?: CountLine['availableQty']
  availableQtyFormatShow?: string
  onhandQtyStr?: string
  realQtyStr?: string
  adjustQtyStr?: string
}

export interface SavedCount extends BillId {
  warehouseID?: string
  warehouseName?: string
  billStatus?: string
  billStatusStr?: string
  billDate?: string
  entryUserID?: string
  entryUserName?: string
  entryDateTime?: string
  recordedUserName?: string
  recordedDateTime?: string
  salesmanID?: string
  salesmanName?: string
  file?: { picUrl?: string }[] | null
  remark?: string | null
  isPrintEd?: string
  /** How many lines gained, lost, and were as the books say. */
  plusCount?: number
  reduceCount?: number
  equalsCount?: number
  detailList?: SavedCountLine[] | null
}
export const fetchCount = (query: BillId) => fetchBill<SavedCount>(query)

const findGoods = searchPage<CountGoods & { onhandQtyQtyFormat?: string }>(`${CHECK}selectAPPItemList`)
/** Fields of a count, which the goods may have for other ends. */
const UNCOUNTED = { salUnitQty: '', midUnitQty: '', invUnitQty: '', remark: '', productDateList: [] }
export const listCountGoods = async (query: GoodsQuery, paging: Paging): Promise<CountLine[]> =>
  (await findGoods(query, paging)).map((row) => ({
    ...row,
    ...UNCOUNTED,
    onhandQtyFormat: row.onhandQtyQtyFormat,
  }))
export const listCountCategories = listCategoriesAt(`${CHECK}selectAppItemTypeList`)

/** The production dates of which the warehouse has some. */
export const listCountDates = (query: { itemID: string; warehouseID: string }) =>
  ask<{ dateResponseList?: { productionDate: string }[] | null }>(
    `${ERP}${CHECK}productionDateListAPP`,
    query,
    busy,
  ).then((data) => data.dateResponseList ?? [])

/** Whether a warehouse can't be counted on the older pages now, and why. */
export const findFreeze = (warehouseID: string) =>
  ask<{ isHaveUnCheckBill?: YesNo; freezeInfo?: string }>(
    '/Account/InvCheckVue/selectWareHouseFreezeStatus.html',
    { warehouseID, isFromVehicle: 'Y' },
    { formEncoded: true },
  )

const ENTRY = 'mobile/enterSearch/'

export interface OlderQuery {
  saleType: 'F'
  billType: string
  /** "Y": only goods in stock. */
  filterInvItem: YesNo
  warehouseID: string
  salesmanID?: string
  entryUserName?: string
  keyWords: string
  barCode: string
  brandID: string
  itemTypeID: string
}
/** Goods by production date, as the older pages count them. */
export const listOlderGoods = records<OlderGoods>(`${ENTRY}selectEnterItemList.html`)
export const listAllOlderGoods = (query: OlderQuery) =>
  ask<OlderGoods[]>(
    `${ERP}${ENTRY}selectEnterItemList.html`,
    { ...query, page: 1, size: 15, isPage: 'N' },
    busy,
  )
/** The same of all goods of a warehouse: what the books say now. */
export const listBooks = (warehouseID: string) =>
  listAllOlderGoods({
    ...{ saleType: 'F', billType: 'PKD', filterInvItem: 'N', warehouseID },
    ...{ keyWords: '', barCode: '', brandID: '', itemTypeID: '' },
  })
export const countOlderGoods = (query: OlderQuery) =>
  ask<number>(`${ERP}${ENTRY}selectInvCheckItemCount.html`, query)
export const fetchCountedGoods = (query: { itemID: string; warehouseID: string; billType: string }) =>
  ask<OlderGoods>(`${ERP}${ENTRY}selectEnterItemDetail.html`, query, busy)

const DRAFTS = '/Account/mobileInvCheckVue/'
const POSTED = '/Account/InvCheckMobile/'
/** `isPosted`: the books follow at once. `isEdit`: the server has the count already. */
export const saveCount = (count: object, { isPosted = false, isEdit = true }) =>
  post<BillId>(
    isPosted
      ? `${POSTED}${isEdit ? 'updateRecordCheck' : 'addInvCheckRecord'}.html`
      : `${DRAFTS}${isEdit ? 'update' : 'add'}MobileInvCheck.html`,
    count,
    { ...busy, formEncoded: true },
  )

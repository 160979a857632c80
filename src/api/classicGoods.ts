import { ask } from '@/common/request'
import type { GoodsRow } from '@/domain/classic/cart'
import type { ClassicLine, OfferedLine } from '@/domain/classic/line'
import type { OfferedPlan } from '@/domain/classic/sets'
import type { UnitNames } from '@/domain/bill/units'
import { busy, ERP, records } from './calls'
import type { Category } from './saleEntry'

const SEARCH = 'mobile/enterSearch/'

/** Whom a classic bill is for and where its goods lie. What is ordered at a meeting lies nowhere yet. */
export interface BillHead {
  warehouseID?: string
  warehouseName?: string
  /** Of a transfer: from where to where the goods go, and whose it is. */
  outWarehouseID?: string
  inWarehouseID?: string
  salesmanID?: string
  customerID?: string
  customerName?: string
  billType?: string
}

export interface GoodsQuery extends BillHead {
  /** The business whose goods are listed, and which of them: all, those bought before … */
  saleType: string
  searchType: string
  keyWords: string
  barCode: string
  brandID: string
  itemTypeID: string
}

export interface ListedGoods extends GoodsRow {
  itemID: string
  itemName: string
  itemSpec?: string
  picUrl?: string
  isExpire?: string
  isBigDate?: string
  availableQtyFormat?: string
  /** Of the warehouse that receives a transfer. */
  caronhandQtyFormat?: string
  /** "Y": it comes in several flavours. */
  hasSubCompany?: string
  /** What was promised to the customer, and in which bill. */
  cashBillNo?: string
  cashMaterialContext?: string
  salOrderMeetName?: string
  isLargessFormat?: string
  orderMeetInvQtyFormat?: string
  /** Listed for an order that is being delivered. */
  isDelivery?: boolean
}

export const listEntryGoods = records<ListedGoods>(`${SEARCH}selectEnterItemList.html`)
/** Goods with the quantities in which they were sold, or came back, on some days: all at once. */
export const listTradedGoods = (query: Partial<GoodsQuery> & { beginDate: string; endDate: string }) =>
  ask<ClassicLine[]>(`${ERP}${SEARCH}selectEnterItemList.html`, query, busy)
export const listPlans = records<OfferedPlan>(`${SEARCH}selectPromotionPlanListNew.html`)
/** Goods that the customer is still to get for display materials that he gave back. */
export const listPromisedGoods = records<ListedGoods>('mobile/materialRecovery/selectReceivableOrderDetail')

/** The goods of one set. */
export const listPlanGoods = (query: { planID: string; planDesc: string; warehouseID?: string }) =>
  ask<ClassicLine[]>(`${ERP}${SEARCH}selectPromotionPlanItemList.html`, query, busy)

export interface DetailQuery extends Partial<Pick<BillHead, 'warehouseID' | 'customerID' | 'billType'>> {
  itemID: string
  inWarehouseID?: string
  /** Of a line that is there already. */
  productionDate?: string
  salOrderMeetID?: string
  isLargess?: string
  cashBillId?: string
  saleType?: string
  searchType?: string
}

/** A goods with its prices, units and stock: what a line begins as. */
export const fetchEntryGoods = (query: DetailQuery, { showLoading = true } = {}) =>
  ask<ClassicLine>(`${ERP}${SEARCH}selectEnterItemDetail.html`, query, { showLoading })

/** The brands with their categories; rows without any stand for lists of another kind, such as what was bought before. */
export async function listEntryCategories(
  query: Pick<GoodsQuery, 'warehouseID' | 'searchType' | 'saleType' | 'billType'>,
): Promise<Category[]> {
  const rows = await ask<(Category & { subList?: Category[] | null })[]>(
    `${ERP}${SEARCH}selectItemTypeSmalNoAllList.html`,
    { isSelectItemNumber: 'Y', isShowAll: 'Y', ...query },
    busy,
  )
  return rows.map(({ subList, ...row }) => ({ ...row, secondList: subList }))
}

/** What the enterprise wants noted on every line of a bill. */
export const fetchUsualRemark = () =>
  ask<unknown>(`${ERP}recordRemarkController/selectRemarkList.html`).then((remark) =>
    typeof remark === 'string' ? remark : '',
  )

export interface SaleTypeQuery extends Pick<UnitNames, 'salUnitName' | 'midUnitName' | 'invUnitName'> {
  customerID: string
  itemID: string
  billType: string
  isShowGiveaway: 'Y' | 'N'
  forMobileSearch: 'Y'
  onlyShowNormalAndLargess: 'Y' | 'N'
}

/** A way of selling with its prices; its fields take the place of those of the line. */
export type SaleTypeRow = Partial<ClassicLine> & { text: string }

export const listSaleTypesByRight = (query: SaleTypeQuery) =>
  ask<SaleTypeRow[]>('/Account/mobileSearch/selectSalTypeListByAuth.html', query, {
    ...busy,
    formEncoded: true,
  })

/** A goods for a customer, with the units in which its prices are told. */
export type PriceQuery = Pick<
  SaleTypeQuery,
  'customerID' | 'itemID' | 'salUnitName' | 'midUnitName' | 'invUnitName'
>

/** The prices of a grade, named by `priceType`. */
export const listPriceGrades = (query: PriceQuery) =>
  ask<OfferedLine[]>(`${ERP}${SEARCH}selectItemPriceGradeList.html`, query, busy)

/** What the customer bought of the goods before, and at which prices. */
export const listEarlierLines = (query: PriceQuery) =>
  ask<(OfferedLine & { recordedDate?: string })[]>(`${ERP}common/selectItemhistoryList.html`, query, busy)

/** The meetings at which the customer ordered the goods, each with its prices and what is still to come. */
export const listMeetingPrices = (query: PriceQuery) =>
  ask<ListedGoods[]>(`${ERP}${SEARCH}selectOrderMeetList.html`, query, busy)

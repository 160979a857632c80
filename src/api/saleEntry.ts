import { ask, askByGet } from '@/common/request'
import type { CompositeCart } from '@/domain/bill/compositeCart'
import type { BillLine, Goods } from '@/domain/bill/line'
import type { Plan } from '@/domain/bill/plans'
import type { Figure } from '@/domain/bill/units'
import { withFixedMaterials } from '@/domain/lineMaterials'
import { quotedIds } from '@/domain/quotedIds'
import type { Paging } from '@/domain/paging'
import { busy, busyWhole, ERP, firstPageBusy } from './calls'
import type { YesNo } from './enterprise'

/** The kinds of bill that a menu may write, each switched on or off. */
export const listBillParts = (menuID: number) =>
  askByGet<{ businessType?: { businessType: string; businessTypeDesc?: string; isSelected: YesNo }[] }>(
    `${ERP}userMenuBusiness/selectMobileMenuBusiness/${menuID}`,
  ).then((data) => data.businessType ?? [])

/** The warehouses that a new bill begins with, one for each slot of the record. */
export const fetchDefaultWarehouses = (isVisit: boolean) =>
  isVisit
    ? ask<CompositeCart>(`${ERP}saleMobile/selectSynthesizeWarehouseDetailNew`, { functionID: 10 })
    : ask<CompositeCart>(`${ERP}saleMobile/selectSynthesizeWarehouseDetail`)

export interface BillingSetting {
  code: string
  /** "0" the default, "2" what was chosen last, "1" what `remark` names. */
  value?: string
  remark?: string | number
  remarkName?: string
}

export const listBillingSettings = (functionID: number) =>
  ask<{ contentList?: BillingSetting[] }>(
    `${ERP}entrySettings/selectBillingSettings.html`,
    { functionID, type: 4 },
    { keepsNull: true },
  ).then((data) => data.contentList ?? [])

export const saveBillingSettings = (functionID: number, content: readonly BillingSetting[]) =>
  ask(`${ERP}entrySettings/saveBillingSettings.html`, { functionID, type: 4, content })

export interface Column {
  prop: string
  label: string
  /** "Y" or "N"; the bar code has the unit whose code is shown: "S", "M" or "I". */
  isShow: string
}

/** What a list shows, chosen by the user; each list has a code. */
export const listColumns = (funcCode: number) =>
  ask<Column[]>(`${ERP}common/selectNewColumnByFuncCode.html`, { funcCode }, busyWhole)

export const saveColumns = (funcCode: number, columns: readonly Column[]) =>
  ask(
    `${ERP}common/saveNewColAndAuthByFuncCode.html`,
    { funcCode, customSetInfo: JSON.stringify(columns) },
    busy,
  )

export interface SortOption {
  value: string
  name: string
  icon?: string
  remark?: number | string
}

export const fetchItemSort = (functionID: string) =>
  ask<{ sortList?: SortOption[]; tickValue?: string }>(
    `${ERP}entrySettings/selectItemSort.html`,
    { functionID },
    busy,
  )

export const saveItemSort = (functionID: string, sortList: readonly SortOption[]) =>
  ask(`${ERP}entrySettings/saveItemSort.html`, { functionID, sortList })

export interface GoodsQuery {
  customerID?: string
  warehouseID?: string
  /** Goods that are moved have two warehouses. */
  outWarehouseID?: string
  inWarehouseID?: string
  billType: string
  itemSort: string
  /** "Y": only goods in stock. */
  filterInvItem: YesNo
  keyWords: string
  firstType: string
  firstValue: string
  secondType: string
  secondValue: string
  /** Only promotions of this plan. */
  planID?: string
  /** Only goods owed from this order meeting. */
  salOrderMeetID?: string
}

export interface Category {
  value: string
  text: string
  type?: string
  /** The first-level row that a second-level one belongs to. */
  firstId?: string
  secondList?: readonly Category[] | null
}

export const listCategoriesAt = (path: string) => (query: GoodsQuery) =>
  ask<Category[]>(ERP + path, { inWarehouseID: query.warehouseID, ...query, levelType: 3 }, busy)

export const listSaleCategories = listCategoriesAt('itemType/selectAppItemTypeList.html')

const search = async <R>(path: string, request: object, options = busy) =>
  (await ask<{ itemSearchList?: R[] | null }>(ERP + path, request, options)).itemSearchList ?? []

/** A path that finds goods for a bill, page by page. */
export const searchPage =
  <R>(path: string) =>
  (query: GoodsQuery, { page, size }: Paging) =>
    search<R>(path, { ...query, current: page, size }, firstPageBusy({ page, size }))

/** The category that holds promotions in place of goods; below it stand the plans. */
const PROMOTIONS = 'CX'
/** What can be sold to a customer: goods, or the promotions of one plan or of all. */
export function searchOffers(goodsPath: string, plansPath: string) {
  const searchGoods = searchPage<Goods>(goodsPath)
  const searchPlans = searchPage<Plan>(plansPath)
  return async (query: GoodsQuery, paging: Paging): Promise<(Goods | Plan)[]> => {
    if (query.firstValue !== PROMOTIONS) return (await searchGoods(query, paging)).map(withFixedMaterials)
    const plans = await searchPlans({ ...query, planID: query.secondValue }, paging)
    return plans.map((plan) => ({ ...plan, itemList: plan.itemList?.map(withFixedMaterials) }))
  }
}
export const listOffers = searchOffers('sale/selectItemListAPP', 'sale/selectPromotionItemListAPP')

/** An order meeting with what the customer still has to come from it. */
export interface OrderMeet {
  salOrderMeetID: string
  salOrderMeetName?: string
  orderItemTypeStr?: string
  onhandQty?: string | number
  largessOnhandQty?: string | number
  onhandAmt?: Figure
}

/** `billType` where the bill holds nothing else. */
export const listOrderMeets = (customerID: string, billType?: string) =>
  ask<OrderMeet[]>(`${ERP}salOrderBackHead/meetListAPP`, { customerID, billType }, busy)

const listMeetGoods = searchPage<Goods>('salOrderBackHead/meetItemListAPP')
export const listOwedGoods = (query: GoodsQuery, salOrderMeetID: string, paging: Paging) =>
  listMeetGoods({ ...query, salOrderMeetID }, paging)

export interface LineContext {
  customerID: string
  warehouseID: string
  billType: string
}

const searchAgain = <R>(path: string, ids: object, context: LineContext) =>
  search<R>(path, { ...context, ...ids, current: 1, size: 20, isPage: 'N', filterInvItem: 'N' })

export const rereadGoodsAt = (path: string) => (itemIDs: readonly string[], context: LineContext) =>
  searchAgain<Goods>(path, { itemIDs: quotedIds(itemIDs) }, context)
/** The goods of lines that are in the cart, as they stand now. */
export const rereadGoods = rereadGoodsAt('sale/selectItemListAPP')

/** A goods as its buyer can give it back; nothing when he can't. */
export const fetchReturnGoods = async (itemID: string, context: LineContext) => {
  const query = { itemIDs: quotedIds([itemID]), itemSort: 'A', filterInvItem: 'N', current: 1, size: 1 }
  return (await search<Goods>('sale/selectItemListAPP', { ...context, ...query }))[0]
}

export const rereadPlans = (planIDs: readonly string[], context: LineContext) =>
  searchAgain<{ planID: string; itemList: BillLine[] }>(
    'sale/selectPromotionItemListAPPNew',
    { planID: quotedIds(planIDs) },
    context,
  )

export interface DateStock {
  productionDate: string
  availableQty: Figure
  availableQtyFormat: string
}

/** The stock of a goods by production date, and altogether. */
export const listProductionDates = (itemID: string, warehouseID: string) =>
  ask<{ dateResponseList?: DateStock[]; availableQtySum?: Figure; availableQtySumFormat?: string }>(
    `${ERP}saleMobile/productionDateListAPP`,
    { itemID, warehouseID },
  )

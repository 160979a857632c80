/*
 * Reads and changes the records of goods on the server, with their category tree, price columns,
 * bound materials and the first brand. Nothing is kept between calls, so a caller that adds,
 * updates or disables goods has to fetch again to see the result. Missing lists of goods become
 * empty arrays here, and the answer to a new category is reshaped into Refusals, while the other
 * answers are passed on much as they come. The detail call names its key "id"; enabling and
 * materials name theirs "itemID".
 */
import { ask } from '@/common/request'
import type { Branch, Choice } from '@/domain/choice'
import type { Paging } from '@/domain/paging'
import type { UnitPrices } from '@/domain/unitPrices'
import { busy, busyWhole, ERP, firstPageBusy } from './calls'
import type { Refusals } from './masterRecords'

/** The newer file of goods. */
const ITEM = `${ERP}item/`

/**
 * Holds no paging: listGoodsFiles adds it from its second argument.
 */
export interface GoodsFileQuery {
  keyWords: string
  isPage: 'Y'
  financialBrandIDs: string
  firstValue: string | null
  secondValue: string | null
  itemSort: string
  isPicUrl: string
  isEnabled: string
  filterInvItem?: string
}

export interface GoodsFileRow {
  itemID: string
  itemName: string
  picUrl?: string
  itemSpec?: string
  convertUnit?: string
  availableQtyFormat?: string
  salBarCode?: string
  midBarCode?: string
  invBarCode?: string
  isMoreCode?: string
  isMaterial?: string
  isBatch?: string
  salUnitPrice?: number | string
  midUnitPrice?: number | string
  invUnitPrice?: number | string
  salUnitName?: string
  midUnitName?: string
  invUnitName?: string
}

/**
 * The paging is spread in last, so it wins over fields of the same name in the query: page 3 of 20
 * rows goes out as current 3, size 20. A missing or null list gives an empty array, so callers can
 * loop without a check.
 */
export const listGoodsFiles = (query: GoodsFileQuery, { page, size }: Paging) =>
  ask<{ list?: GoodsFileRow[] }>(
    `${ITEM}selectItemList`,
    { ...query, current: page, size },
    firstPageBusy({ page, size }),
  ).then(({ list }) => list ?? [])

interface CategoryRow extends Branch {
  /**
   * May be missing, and then the count in the tree is undefined, which isn't the same as 0.
   */
  itemNumber?: number
}
/** With the numbers of goods that a query leaves in each. The first row stands for all. */
export const listGoodsTree = (query: object): Promise<Branch[]> =>
  ask<CategoryRow[]>(`${ITEM}selectItemTypeList`, query).then((rows) =>
    rows.map(({ itemNumber, ...row }) => ({ ...row, count: itemNumber })),
  )

interface CategoryRefusals {
  code: number | string
  errorList?: { error: string }[]
}
/** On the upper level, or under one of it. */
export const addGoodsCategory = async (itemTypeName: string, parent?: Choice): Promise<Refusals> => {
  // An existing parent is sent with its id, and the new name becomes its only child. Without a
  // parent the new name takes the parent's place itself, marked as a brand: "Tea" alone gives
  // parent "Tea", while "Tea" under "Drinks" gives parent "Drinks" and child "Tea".
  const { code, errorList } = await ask<CategoryRefusals>(
    `${ERP}mobile/itemType/insertItemType.html`,
    parent
      ? { parent: { itemTypeName: parent.text, id: parent.value }, child: [{ itemTypeName }] }
      : { parent: { itemTypeName, isBrand: 'Y' } },
  )
  // refusalsOf reads "msg", whereas this answer says "error". A missing errorList stays undefined,
  // and refusalsOf then supplies its own message for code 1.
  return { code, errorList: errorList?.map(({ error }) => ({ msg: error })) }
}

interface PriceColumn {
  fieldColumn: string
  fieldIsShow: string
}
export interface PriceColumns {
  /** The prices of the goods, then those by the grade of the customer. */
  priceColumnList1?: PriceColumn[] | null
  priceColumnList2?: PriceColumn[] | null
  allowCostPrice?: 'Y' | 'N'
}
/**
 * The empty object holds the place of the body, since the options are the third argument of ask.
 */
export const listPriceColumns = () =>
  ask<PriceColumns>(`${ERP}common/selectItemPriceColumnList.html`, {}, busy)

/**
 * Prices per unit for one named column. A GoodsFile has two lists of them, numbered like the lists
 * of PriceColumns.
 */
export type StoredPrices = UnitPrices & { columnName: string }
export interface Flavour {
  description: string
  salItemCode: string
  midItemCode: string
  itemCode: string
}

export interface GoodsFile {
  id?: string
  itemName: string
  itemSpec: string
  itemCode: string
  /**
   * The brand proper. The plain brandID below is the big category.
   */
  itemBrandID: string
  itemBrandName: string
  /** The big category, and the small one in it. */
  brandID: string
  brandName: string
  itemTypeID: string
  itemTypeName: string
  /**
   * This and the other fields that allow text or null must be converted before they are used in
   * sums.
   */
  itemWeight: string | number | null
  weightUnitCode: string
  validDays: string | number | null
  validName: string
  /** "N" new, "Z" recommended; joined. */
  label: string
  visitAlert: string | number | null
  safetyPeriod: string | number | null
  invUnitName: string
  salUnitName: string
  midUnitName: string
  conversion: string | number | null
  midConversion: string | number | null
  invBarCode: string
  salBarCode: string
  midBarCode: string
  /** "S", "M", "I" or none. */
  salDefaultUnit: string
  giftDefaultUnit: string
  returnDefaultUnit: string
  imgUrlList: string[] | null
  flavorInfoList: Flavour[] | null
  isMoreCodeManagerInv: 'Y' | 'N'
  priceInfoList1?: StoredPrices[] | null
  priceInfoList2?: StoredPrices[] | null
  convertUnit?: string
  onhandQtyFormat?: string
  isEnabled?: string
  returnList?:
    | { itemName: string; entryDate: string; entryUserName: string; sourceReturnCauseBillNo: string }[]
    | null
  batchList?: { batchData: string; entryUserName: string; batchName: string }[] | null
  materialList?: { message: string }[] | null
}

export const fetchGoodsFile = (id: string) => ask<GoodsFile>(`${ITEM}selectItemMasterByID`, { id }, busyWhole)
export const addGoods = (goods: object) => ask(`${ITEM}addItemMaster`, goods, busy)
export const updateGoods = (goods: object) => ask(`${ITEM}updateItemMaster`, goods, busy)
/**
 * The flag picks the path and isn't sent itself: true goes to enableItem, false to cancelItem.
 */
export const setGoodsEnabled = (itemID: string, isEnabled: boolean) =>
  ask(ITEM + (isEnabled ? 'enableItem' : 'cancelItem'), { itemID }, busy)
export const changeCostPrice = (change: object) => ask(`${ITEM}updateItemCostPrice`, change, busy)

export interface BoundMaterials {
  itemName?: string
  convertUnit?: string
  list?: { materialName: string; costPrice: number; investRecoverPrice: number; message: string }[]
}
export const fetchMaterials = (itemID: string) => ask<BoundMaterials>(`${ITEM}materialList`, { itemID }, busy)

/**
 * Asks for ten rows and keeps the first. An empty list resolves to undefined, which the type
 * doesn't show, so callers should check.
 */
export const fetchFirstBrand = () =>
  ask<Choice[]>(`${ERP}common/selectBrandComboList.html`, { page: 1, size: 10 }).then(([first]) => first)

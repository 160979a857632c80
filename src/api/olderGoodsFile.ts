/*
 * Reads, adds and updates goods in the older file of goods, and fetches what goes with them:
 * checks on names, the category tree, factories to choose from and the rule for bar codes. The
 * functions hold no state and need no order among themselves; each sends one request and passes
 * its answer on, and only the factories are reshaped on the way.
 */
import { ask } from '@/common/request'
import type { Choice } from '@/domain/choice'
import { busy, busyWhole, ERP } from './calls'
import type { Flavour, StoredPrices } from './goodsFile'

/** The older file of goods. */
const FILE = `${ERP}pubitemMaster/`

export interface OlderGoods {
  id?: string
  itemName: string
  itemSpec: string
  itemCode: string
  itemBrandID: string
  itemBrandName: string
  brandID: string
  brandName: string
  itemTypeID: string
  itemTypeName: string
  invUnitName: string
  salUnitName: string
  /**
   * Can be text or a number, like the other figures here, so convert it before counting: "12" + 1
   * gives "121", not 13.
   */
  conversion: string | number
  midUnitName: string
  midConversion: string | number
  invBarCode: string
  salBarCode: string
  midBarCode: string
  validDays: string | number
  validName: string
  itemWeight: string | number
  weightUnitCode: string
  visitAlert: string | number
  picUrl: string
  unitCount?: number
  onhandQtyFormat?: string
  /**
   * May be missing or null as well as a list, and nothing here evens that out, so callers have to
   * allow for all three.
   */
  priceInfoList1?: StoredPrices[] | null
  priceInfoList2?: StoredPrices[] | null
  flavorInfoList?: (Flavour & { id?: string })[] | null
}

export const fetchOlderGoods = (id: string) =>
  ask<OlderGoods>(`${FILE}selectItemMasterByID.html`, { id }, busyWhole)
export const addOlderGoods = (goods: object) => ask(`${FILE}addItemMaster.html`, goods, busy)
export const updateOlderGoods = (goods: object) => ask(`${FILE}updateItemMaster.html`, goods, busy)

export interface NameChecks {
  /** Stands over the form; without it there are no checks. */
  msg?: string
  list?: { checkChar: string; messageInfo: string }[]
}
export const fetchNameChecks = () => ask<NameChecks>(`${ERP}common/getItemNameCheckList.html`)

/**
 * Two levels at most: the entries of `subList` are plain choices without a `subList` of their own.
 */
export type CategoryBranch = Choice & { subList?: Choice[] | null; productFactoryID?: string }
export const listCategoryTree = (isShowAll: 'Y' | 'N') =>
  ask<CategoryBranch[]>(`${ERP}common/selectItemTypeTreeComboList.html`, { isShowAll }, busy)

/**
 * Turns rows into choices, so { id: "7", customerName: "North" } becomes { value: "7", text:
 * "North" }.
 */
export const listFactories = () =>
  ask<{ id: string; customerName: string }[]>(`${ERP}Account/supplierDefineVue/selectSupplierList.html`, {
    ...{ isPage: 'N', isEnabled: 'Y' },
  }).then((rows) => rows.map(({ id, customerName }): Choice => ({ value: id, text: customerName })))

interface CategoryAnswer {
  /**
   * Number or text, so a strict comparison with just one of them can miss.
   */
  code: number | string
  errorList?: { isBrand?: string; name?: string; error: string }[]
}
export const addCategories = (categories: object) =>
  ask<CategoryAnswer>(`${ERP}mobile/itemType/insertItemType.html`, categories, busy)

/** How goods without a bar code get one. */
export interface BarCodeRule {
  isAutomatic: 'Y' | 'N'
  factorCode: string
  initCode: string
}
const busyForm = { ...busy, formEncoded: true }
/**
 * The empty object is the body; it has to stand there because the options come third.
 */
export const fetchBarCodeRule = () =>
  ask<BarCodeRule>('/Account/itemCode/selectItemCode.html', {}, { ...busyForm, keepsNull: true })
export const saveBarCodeRule = (rule: BarCodeRule) =>
  ask('/Account/itemCode/bingItemCodeByAuto.html', rule, busyForm)

/*
 * Describes purchases and returns to a supplier as two plain objects of one shape, so that the
 * cart, the cost right and the direct save work for either without asking which it is. Settings
 * common to both stand in `line` and HISTORY and are spread into each kind. The rest of an object
 * holds what differs: its goods, its storage key, its right, its save call and its pages.
 */
import type { Envelope } from '@/common/request'
import { savePurchase, savePurchaseReturn, type SavedPurchase } from '@/api/purchase'
import {
  countPurchases,
  listPurchaseCategories,
  listPurchaseGoods,
  listPurchaseReturnCauses,
  listPurchases,
  listPurchaseTypes,
  listReturnCategories,
  listReturnGoods,
} from '@/api/purchaseGoods'
import type { CatalogueSource } from '@/components/bill/catalogue/catalogue'
import type { OfferRow } from '@/components/bill/catalogue/picks'
import type { GoodsHistory, LineKind } from '@/domain/bill/lineKind'
import type { CostPriceCode } from '@/use/rights'

/** A bill with a supplier. */
export interface PurchaseKind {
  menuID: number
  /**
   * A blank cart takes its billType from here, and useCostRight hands it out without money until
   * the right is known.
   */
  line: LineKind
  /** Where the unfinished bills lie, one for each supplier. */
  drafts: string
  goods: CatalogueSource<OfferRow>
  /** Without this right the user sees no prices, and the bill is saved without a settlement. */
  costRight: CostPriceCode
  /** `isEdit`: the server has the bill already. */
  save(bill: object, isEdit?: boolean): Promise<Envelope<SavedPurchase>>
  /** With a warehouse system the bill can't be paid at once. */
  isCreditFixed: boolean
  /**
   * Goes to printing as the bill type there, and isn't the one of `line`: a purchase is 'CG' in
   * the cart but 'CGDD' here.
   */
  printType: string
  pages: { catalogue: string; settlement: string }
}

const HISTORY: GoodsHistory = {
  tabs: ['采购汇总', '采购历史'],
  // Any type but 'CG' gets the mark of a return.
  markOf: (billType) => (billType === 'CG' ? ['采', 'var(--orange)'] : ['退', 'var(--red)']),
  hasSalesman: false,
  hasPrices: true,
  count: countPurchases,
  list: listPurchases,
}

/** Where a purchase is found again. */
export const LISTED_IN = '“采购管理”'

/**
 * Spread before a kind's own fields, which would win over a field of the same name; a change here
 * reaches both kinds.
 */
const line = {
  hasPrices: true,
  hasAmount: true,
  hasFlavours: false,
  isStockOpen: true,
  startsUndated: true,
  history: HISTORY,
}

export const PURCHASE: PurchaseKind = {
  menuID: 22,
  line: {
    ...line,
    billType: 'CG',
    text: '采购',
    types: { label: '采购形式', list: ({ itemID }, supplierID) => listPurchaseTypes(itemID, supplierID) },
    hasGifts: () => true,
    hasFreeDate: () => true,
    batch: 'entry',
  },
  drafts: 'purchaseAllInfo',
  goods: {
    columns: { goods: 621 },
    sort: '14',
    load: listPurchaseGoods,
    categories: listPurchaseCategories,
  },
  costRight: 'isPurchaseRecord',
  save: savePurchase,
  isCreditFixed: true,
  printType: 'CGDD',
  pages: {
    catalogue: '/pages/newEntry/purchase/purchaseOrder',
    settlement: '/pages/newEntry/purchase/purchaseSettlement',
  },
}

/**
 * Its drafts have their own key, so a supplier can have an unfinished purchase and an unfinished
 * return side by side.
 */
export const PURCHASE_RETURN: PurchaseKind = {
  menuID: 47,
  line: {
    ...line,
    billType: 'TG',
    text: '采购退货',
    causes: { label: '退货原因', isOptional: true, list: listPurchaseReturnCauses },
    hasGifts: () => false,
    // Goods without the field count as not 'Y', so their date is free as well.
    hasFreeDate: ({ isEnableProductDate }) => isEnableProductDate !== 'Y',
    batch: 'list',
  },
  drafts: 'purchaseReturnAllInfo',
  goods: { columns: { goods: 622 }, sort: '15', load: listReturnGoods, categories: listReturnCategories },
  costRight: 'isPurchaseReturn',
  save: savePurchaseReturn,
  isCreditFixed: false,
  printType: 'CGTD',
  pages: {
    catalogue: '/pages/newEntry/purchaseReturn/purchaseReturnOrder',
    settlement: '/pages/newEntry/purchaseReturn/purchaseReturnSettlement',
  },
}

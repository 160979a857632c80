import { ask } from '@/common/request'
import type { ItemUnits } from '@/domain/itemFormat'
import type { Paging } from '@/domain/paging'
import type { Choice } from '@/domain/choice'
import { busy, ERP, records } from './calls'

export type GoodsChoice = ItemUnits & {
  value: string
  text: string
  id: string
  itemName: string
  itemSpec?: string
  picUrl?: string
  salBarCode?: string
  midBarCode?: string
  invBarCode?: string
}

/** The newest first. */
const NEWEST = { isPage: 'Y', sortBy: 'DESC', sortField: 'entryDate', isEnabled: 'Y' }

const goodsList = (path: string) => {
  const list = records<GoodsChoice>(path, NEWEST)
  return async (query: object, paging: Paging) =>
    (await list(query, paging)).map((row) => ({ ...row, value: row.id, text: row.itemName }))
}

export const listGoods = goodsList('common/selectItemInfoDetailListWithPage.html')

/** The goods file. */
export const listGoodsFile = goodsList('pubitemMaster/selectItemListWithPage.html')

/** The big categories beside the goods, or the small ones of one big category, whose id comes quoted. */
export const listGoodsGroups = (parentItemTypeID?: string) =>
  parentItemTypeID
    ? ask<Choice[]>(
        `${ERP}common/selectItemTypeListComboList.html`,
        { currentdepth: 3, isPage: 'N', parentItemTypeID },
        busy,
      )
    : ask<Choice[]>(`${ERP}common/selectItemTypeListComboList.html`, { currentdepth: 2, isPage: 'N' })

const CATEGORIES = 'common/selectItemTypeInfoComboList.html'
export const listItemTypes = records(CATEGORIES, { isPage: 'Y', currentdepth: 2 })
export const listItemSmallTypes = records(CATEGORIES, { isPage: 'Y', currentdepth: 3 })

export interface Brand {
  value: string
  text: string
  /** "Y": balances are kept for this brand; "N": together with others. Only goods brands tell. */
  isUseThisBrand?: 'Y' | 'N'
  /** What a customer owes for it. */
  arrearAmt?: number | string
}

export const listFinancialBrands = records<Brand>('common/selectFinancialBrandComboList.html')
export const listBrands = records<Brand>('common/selectBrandComboList.html')
export const listBrandsForAdvances = records<Brand>('common/selectBrandComboListNew.html')
export const listBrandsWithArrears = records<Brand>('common/selectBrandPreAndArrearComboList.html')

export const addBrand = (brand: { financialBrandName: string; isUseThisBrand: 'Y' | 'N'; remark: string }) =>
  ask(`${ERP}mobile/financialBrand/insertFinancialBrand.html`, brand, busy)

/** In what state goods lie in stock. All come at once. */
export const listStockStatuses = (causeDesc: string) =>
  ask<Choice[]>(`${ERP}pubReturn/selectInvStatusList.html`, { causeDesc }, busy)

export const listSaleForms = records('common/selectSaleTypeInfoComboListWithPage.html')
/** The same sale form comes once for each plan, told apart by `planID`. */
export const listSaleFormsByPlan = records('common/selectSaleTypeInfoPlainIdComboListWithPage.html')

export interface BatchAnswer {
  batchList?: { batchName: string }[]
  /** All that match, not just this page. */
  count?: number
  itemMasterModel?: { itemName?: string }
}

/** The batch numbers on record for one goods. */
export const listBatches = (itemID: string, keyWords: string | null, { page, size }: Paging) =>
  ask<BatchAnswer>(`${ERP}batch/selectBatchListAPP`, { size, current: page, keyWords, itemID }, busy)

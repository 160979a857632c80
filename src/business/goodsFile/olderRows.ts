import { listPriceColumns } from '@/api/goodsFile'
import type { OlderGoods } from '@/api/olderGoodsFile'
import { getCostPricePower } from '@/use/rights'
import { COST, priceRows } from './prices'

/** What every goods has a price for. */
export async function loadPriceColumns() {
  const [{ allowCostPrice }, columns] = await Promise.all([
    getCostPricePower('isItemDefine'),
    listPriceColumns(),
  ])
  return {
    /** The prices of a goods, and those by grade. Whoever may not see costs has them all the same: a save sends them back. */
    rowsOf: (goods: Pick<OlderGoods, 'priceInfoList1' | 'priceInfoList2'>) => ({
      main: priceRows(columns.priceColumnList1, goods.priceInfoList1),
      grades: priceRows(columns.priceColumnList2, goods.priceInfoList2),
    }),
    isHidden: (columnName: string) => columnName === COST && allowCostPrice === 'N',
  }
}

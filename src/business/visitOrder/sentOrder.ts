import { flatSales } from '@/domain/bill/parts'
import type { Photo } from '@/use/previewPhotos'
import type { OrderCart } from './cart'

/** An order as the server takes it: the goods of promotions stand in their place, and all lines in one list. */
export function sentOrder(order: OrderCart) {
  const { saleItemList = [], returnItemList = [], exchangeItemList = [], ...rest } = order
  const { warehouseID, warehouseName, former: _, unanswered: __, ...head } = rest
  const sales = flatSales(saleItemList, ({ qty, billType, billPromotionType }) => ({
    groupCount: qty,
    billType,
    billPromotionType,
  }))
  const kinds = { A: sales, B: returnItemList, C: exchangeItemList }
  return {
    ...head,
    billSource: 'A',
    saleWarehouseID: warehouseID,
    saleWarehouseName: warehouseName,
    itemList: Object.values(kinds).flat(),
    promotionType: Object.entries(kinds)
      .filter(([, lines]) => lines.length)
      .map(([kind]) => kind)
      .join(''),
  }
}

/** The photos that a saved order brings along, */
export const photosOf = ({ accessoryList = [] }: OrderCart): Photo[] =>
  accessoryList.flatMap(({ picUrl }) => picUrl || [])
/** and all that go with the order, as the server takes them. */
export const sentPhotos = (urls: readonly Photo[]) => urls.map((picUrl) => ({ accessoryType: 'B', picUrl }))

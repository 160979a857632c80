/*
 * Builds the two lists of display materials that travel with a composite bill, those put and those
 * recovered. Counted sale lines go through dividedMaterials, which gives back the lines along with
 * the materials that belong to them; what the cart holds without goods is appended after these.
 * Both sources share one set of customer, salesman and date.
 */
import type { CompositeCart } from '@/domain/bill/compositeCart'
import type { BillLine } from '@/domain/bill/line'
import {
  dividedMaterials,
  IN_CASH,
  placementOf,
  withGoodsInWords,
  type MaterialParties,
  type Recycling,
} from '@/domain/lineMaterials'
import { FOR_MONEY, materialSums, recycledLine } from '@/domain/materials'
import { sumOf } from '@/domain/settlement/amounts'

/** What comes back without any goods, as a bill of its own. */
function recycled(cart: CompositeCart, { customerID, customerName, billDate }: MaterialParties): Recycling[] {
  const lines = cart.materialRecoveryItemList ?? []
  // An empty list gives no record at all, not one with zero sums.
  if (!lines.length) return []
  const { convertType, convertTypeName, materialAttribute, materialAttributeName } = cart
  // Each line counts in the quantity, but only those converted for money count in the amount.
  // Pieces of 1 and 3 worth 2.5 and 7, with only the first paid back, give invQty 4 and totalAmt
  // 2.5.
  const paidBack = lines.filter((line) => line.convertType === FOR_MONEY)
  return [
    {
      ...{ queryType: 'A', customerID, customerName },
      warehouseName: cart.materialRecoveryWarehouseName,
      warehouseID: cart.materialRecoveryWarehouseID,
      billDate,
      invQty: sumOf(lines, ({ recoveryNum }) => recoveryNum),
      totalAmt: materialSums(paidBack, true).totalAmt,
      materialDetail: withGoodsInWords(lines.map(recycledLine)),
      ...{ convertType, convertTypeName, materialAttribute, materialAttributeName, ...IN_CASH },
    },
  ]
}

/**
 * The display materials of a composite bill as the server takes them, beside its sold goods. `lines` are counted, with
 * promotions spread into their goods.
 */
export function compositeMaterials(
  cart: CompositeCart,
  lines: readonly BillLine[],
  date: string,
  user: { id?: string; userName?: string },
) {
  const parties: MaterialParties = {
    ...{ customerID: cart.customerID, customerName: cart.customerName, billDate: date },
    ...{ salesmanID: user.id, salesmanName: user.userName },
  }
  const house = { warehouseID: cart.saleWarehouseID, warehouseName: cart.saleWarehouseName }
  // `lines` no longer hold the promotions themselves, so what is recorded on a promotion has to be
  // taken from the cart.
  const promotions = (cart.saleItemList ?? []).filter(({ planID }) => planID)
  const sold = dividedMaterials(lines, promotions, parties, { from: house, into: house })
  // Materials put without goods have a warehouse of their own, apart from that of the sale.
  const from = { warehouseID: cart.materialPutWarehouseID, warehouseName: cart.materialPutWarehouseName }
  return {
    saleItemList: sold.lines,
    materialPutList: [
      ...sold.materialPutList,
      ...placementOf('A', cart.materialPutItemList ?? [], from, parties),
    ],
    materialRecoveryList: [...sold.materialRecoveryList, ...recycled(cart, parties)],
  }
}

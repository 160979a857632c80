import { toFixedRe } from '@/domain/rounding'
import type { LineKind } from './lineKind'
import {
  num,
  UNITS,
  type Figure,
  type PriceField,
  type Prices,
  type Quantities,
  type UnitNames,
} from './units'

/** Quantities times prices, over the three units. */
export const amountOf = (line: Quantities & Prices) =>
  toFixedRe(UNITS.reduce((sum, unit) => sum + num(line[unit.qty]) * num(line[unit.price]), 0))

/**
 * The three prices after one of them was set. The others follow through the smallest unit's price, which is
 * rounded first: 10 for 12 bottles is 0.8333 a bottle, and 4.9998 for 6 of them.
 */
export function pricesFrom(
  goods: UnitNames & Prices,
  field: PriceField,
  price: number,
): Record<PriceField, number> {
  const large = num(goods.salUnitConversion)
  const middle = num(goods.midUnitConversion)
  const size = { salUnitPrice: large, midUnitPrice: middle, invUnitPrice: 1 }[field]
  const smallest = toFixedRe(price / size, 4)
  // Goods without a middle unit keep what stands there.
  const keepsMiddle = field === 'salUnitPrice' && !(goods.midUnitName && middle)
  return {
    salUnitPrice: toFixedRe(smallest * large, 4),
    midUnitPrice: keepsMiddle ? num(goods.midUnitPrice) : toFixedRe(smallest * middle, 4),
    invUnitPrice: smallest,
    [field]: price,
  }
}

interface Reference {
  salUnitPrice?: Figure
  salItemDefinePrice?: Figure
  salLastPrice?: Figure
}

/** How far the price lies from the one it is measured by: none ("N"), the defined one ("A"), else the last one. */
export function priceDifference(line: Reference, diffReferencePrice?: string): number {
  if (diffReferencePrice === 'N') return 0
  const reference = diffReferencePrice === 'A' ? line.salItemDefinePrice : line.salLastPrice
  return num(line.salUnitPrice) - num(reference)
}

export interface PriceRights {
  /** Spelt so by the server. */
  isUpdatePirce?: string
  isUpdateSalOrderPrice?: string
  isUpdateReturnPrice?: string
  isUpdateOrderReturnOrderPrice?: string
  isUpdateDeliveryPrice?: string
}

/** Whether the prices of a line are only shown. */
export function isPriceLocked(
  line: { isLargess?: unknown; orderItemType?: unknown; priceRatio?: unknown },
  { priceRight, isOwed }: Pick<LineKind, 'priceRight' | 'isOwed'>,
  rights: PriceRights,
): boolean {
  return (
    String(line.priceRatio) === '0' ||
    (line.isLargess === 'Z' && priceRight !== undefined && rights[priceRight] === 'N') ||
    (!!isOwed && line.orderItemType !== 'C')
  )
}

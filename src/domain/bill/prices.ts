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

interface Way {
  isLargess?: unknown
  priceRatio?: unknown
}

/** Goods cost nothing where the factor of their price says so; where none is told, as in saved bills, gifts do. */
export const isFree = ({ priceRatio, isLargess }: Way) =>
  (priceRatio ?? '') === '' ? isLargess === 'L' : Number(priceRatio) === 0

/** The prices of a sale type. One that it doesn't name is the goods' own; but a gift costs nothing. */
export const pricesOf = (way: Way & Prices, goods: Prices) =>
  Object.fromEntries(
    UNITS.map(({ price }) => [price, num(way[price]) || (isFree(way) ? 0 : num(goods[price]))]),
  ) as Prices

interface Offered extends Way, Prices {
  isLargessFormat?: string
  uniqueKey?: unknown
}

/** Goods tell the price of their usual sale type; each other one has its own. */
export const hasOwnPrice = (line: Way, goods: Way) =>
  !isFree(line) && (line.isLargess ?? 'Z') !== (goods.isLargess ?? 'Z')

/** The line at new prices, those of its own sale type. Who isn't offered that one buys the goods in their usual way. */
export function repriced<L extends Offered>(line: L, goods: Offered, types: readonly Offered[]): L {
  if (isFree(line)) return line
  if (!hasOwnPrice(line, goods)) return { ...line, ...pricesOf({}, goods) }
  const type = types.find(({ isLargess }) => isLargess === line.isLargess)
  const { isLargess = 'Z', isLargessFormat = '正常', priceRatio = 1 } = type ?? goods
  const way = { isLargess, isLargessFormat, priceRatio, uniqueKey: type?.uniqueKey ?? '' }
  return { ...line, ...way, ...pricesOf(type ?? {}, goods) }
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
  line: Way & { orderItemType?: unknown },
  { priceRight, isOwed }: Pick<LineKind, 'priceRight' | 'isOwed'>,
  rights: PriceRights,
): boolean {
  return (
    isFree(line) ||
    (line.isLargess === 'Z' && priceRight !== undefined && rights[priceRight] === 'N') ||
    (!!isOwed && line.orderItemType !== 'C')
  )
}

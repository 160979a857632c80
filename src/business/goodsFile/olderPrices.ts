/*
 * Turns the prices, conversions and bar codes of a goods into texts for display, and its prices
 * into the JSON text that a save takes. In all of these the unit names decide what comes out: a
 * unit without a name gets no entry.
 */
import type { StoredPrices } from '@/api/goodsFile'
import type { OlderGoods } from '@/api/olderGoodsFile'
import { num } from '@/domain/bill/units'
import type { UnitPrices } from '@/domain/unitPrices'

type Units = Pick<OlderGoods, 'invUnitName' | 'salUnitName' | 'midUnitName'>

/** A price in each named unit, as "￥36/箱"; nothing for none. */
export const priceTexts = (prices: UnitPrices, { salUnitName, invUnitName, midUnitName }: Units): string[] =>
  (
    [
      [prices.salUnitPrice, salUnitName],
      [prices.invUnitPrice, invUnitName],
      [prices.midUnitPrice, midUnitName],
    ] as const
  ).flatMap(([price, unit]) => (unit && price !== '' && price !== 0 ? [`￥${price}/${unit}`] : []))

/** "1箱=24瓶，1提=6瓶" */
export const conversionText = ({
  invUnitName,
  salUnitName,
  conversion,
  midUnitName,
  midConversion,
}: Partial<Units & Pick<OlderGoods, 'conversion' | 'midConversion'>>): string =>
  [
    salUnitName && conversion && invUnitName && `1${salUnitName}=${conversion}${invUnitName}`,
    midUnitName && midConversion && invUnitName && `1${midUnitName}=${midConversion}${invUnitName}`,
  ]
    .filter(Boolean)
    .join('，')

/** Codes with their units, the smallest first: "690…/瓶". */
export const codeTexts = (
  [smallest, large, middle]: readonly [string?, string?, string?],
  { invUnitName, salUnitName, midUnitName }: Units,
): string[] =>
  (
    [
      [smallest, invUnitName],
      [large, salUnitName],
      [middle, midUnitName],
    ] as const
  ).flatMap(([code, unit]) => (code && unit ? [`${code}/${unit}`] : []))

/**
 * One shared object, so whoever fills in prices spreads it into a new one instead of assigning to
 * it. Its empty texts are left out by priceTexts, just as 0 is.
 */
export const NO_PRICES: UnitPrices = { salUnitPrice: '', midUnitPrice: '', invUnitPrice: '' }

/** The price columns that the server always wants. */
const COLUMNS =
  'SalPrice SalPrice1 SalPrice2 SalPrice3 SalPrice4 SalPrice6 minPrice maxPrice SalPrice5 retailPrice costPrice'

/** All prices as a save takes them: a row for each named unit, with a field for each column. */
export function olderPriceInfo(prices: readonly StoredPrices[], units: Units, itemID?: string): string {
  // The later spread wins: each column starts as an empty text, and the given rows then put their
  // price for this unit over it. With a single row, retailPrice at 36 per large unit, the S row
  // carries 36 there and '' in the other ten columns. A columnName outside COLUMNS is sent as a
  // further field.
  const rowOf = (isInvOrSal: string, field: keyof UnitPrices) => ({
    ...(itemID && { itemID }),
    isInvOrSal,
    ...Object.fromEntries(COLUMNS.split(' ').map((name) => [name, ''])),
    ...Object.fromEntries(prices.map((row) => [row.columnName, row[field]])),
  })
  return JSON.stringify([
    ...(units.invUnitName ? [rowOf('I', 'invUnitPrice')] : []),
    ...(units.salUnitName ? [rowOf('S', 'salUnitPrice')] : []),
    ...(units.midUnitName ? [rowOf('M', 'midUnitPrice')] : []),
  ])
}

export const counted = (number: unknown, unit: string) => `${num(number as string) || 0}${unit}`

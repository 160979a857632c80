import { num, type Figure } from './bill/units'

/** What one of a goods' units costs, in each of them. An empty text until something is entered. */
export interface UnitPrices {
  salUnitPrice: Figure
  midUnitPrice: Figure
  invUnitPrice: Figure
}
export type PriceField = keyof UnitPrices

/** Smallest units in a large and in a middle one, as they are typed. */
export interface Conversions {
  conversion: Figure
  midConversion: Figure
}

const round4 = (price: number) => (Number.isFinite(price) ? Math.round(price * 10_000) / 10_000 : 0)
const LARGEST = 99_999_999.9999

/** A typed price with no more than four decimals; one that is out of all bounds counts as 0. */
export function cleanPrice(typed: Figure): number {
  const price = num(typed)
  if (!Number.isFinite(price) || Math.abs(price) > LARGEST) return 0
  const [whole = '', decimals = ''] = String(typed).split('.')
  return Number(`${whole.slice(0, 8) || 0}.${decimals.slice(0, 4) || 0}`)
}

/**
 * All prices of a goods after that of one unit was typed. They follow from the smallest unit's, already rounded: plainly,
 * or as the business rounds its money.
 */
export function pricesBy(
  field: PriceField,
  typed: Figure,
  { conversion, midConversion }: Conversions,
  { clean = cleanPrice, round = round4 } = {},
): UnitPrices {
  const price = clean(typed)
  const [large, middle] = [num(conversion), num(midConversion)]
  if (field === 'invUnitPrice')
    return { salUnitPrice: round(price * large), midUnitPrice: round(price * middle), invUnitPrice: price }
  const smallest = round(price / (field === 'salUnitPrice' ? large : middle))
  return {
    salUnitPrice: field === 'salUnitPrice' ? price : round(smallest * large),
    midUnitPrice: field === 'midUnitPrice' ? price : round(smallest * middle),
    invUnitPrice: smallest,
  }
}

/**
 * The prices after a unit holds another number of smallest ones. Its price follows theirs; where it was typed last
 * itself, it stays, and the others follow.
 */
export function convertedPrices<P extends UnitPrices & { typed?: PriceField }>(
  prices: P,
  unit: 'salUnitPrice' | 'midUnitPrice',
  conversions: Conversions,
): P {
  if (prices.invUnitPrice === '') return prices
  const all = pricesBy('invUnitPrice', prices.invUnitPrice, conversions)
  return prices.typed === unit
    ? { ...prices, ...pricesBy(unit, prices[unit], conversions) }
    : { ...prices, [unit]: all[unit] }
}

/** What is kept of a typed number with so many digits before and after the point. */
export function cutNumber(typed: string, whole: number, decimals: number): string {
  const text = typed.replace(/[^\d.]/g, '').replace(/^\./, '0.')
  const [digits = '', rest] = text.split('.')
  const kept = digits.slice(0, whole)
  return rest === undefined || !decimals ? kept : `${kept}.${rest.slice(0, decimals)}`
}

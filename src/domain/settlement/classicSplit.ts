import { num, type Figure } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'
import { sumOf } from './amounts'
import { isGeneralBrand } from './classicParts'
import type { BrandRow } from './payment'

/**
 * Money that goes to two places: what one of them gets, and what is left for the other. `isPaidBack`: the amount is
 * below 0, and so are its parts.
 */
export function splitMoney(sum: number, typed: Figure, isPaidBack = false): [typed: number, other: number] {
  const amount = num(typed)
  if (!sum) return [0, 0]
  if (Math.abs(amount) >= Math.abs(sum)) return [sum, 0]
  const taken = isPaidBack ? Math.min(0, amount) : Math.max(0, amount)
  // The amount may have more decimals than money.
  const rest = toFixedRe(sum - taken, 4)
  return [taken, isPaidBack ? rest : Math.max(0, rest)]
}

/** Which of a brand's amounts is divided. */
export type BrandField = 'arrearAmt' | 'prePayAmt'

/**
 * The brands after the share of one was typed; the general brand takes what the others leave. `over`: there was not
 * as much.
 */
export function splitBrands(
  rows: readonly BrandRow[],
  index: number,
  typed: Figure,
  { field, sum, cap = Infinity }: { field: BrandField; sum: number; cap?: number },
): { rows: BrandRow[]; over: boolean } {
  const amount = toFixedRe(Math.min(num(typed), cap))
  const withShare = (isMeant: (row: BrandRow, at: number) => boolean, share: number) =>
    rows.map((row, at) => {
      const own = at === index ? amount : row[field]
      return { ...row, [field]: (isMeant(row, at) ? Math.max(0, toFixedRe(share)) : own) || '0' }
    })
  const others = sumOf(
    rows.filter((_, at) => at !== index),
    (row) => row[field],
  )
  const special = sumOf(
    rows.map((row, at) => (isGeneralBrand(row) ? 0 : at === index ? amount : row[field])),
    (share) => share,
  )
  return special > sum
    ? { rows: withShare((_, at) => at === index, sum - others), over: true }
    : { rows: withShare(isGeneralBrand, sum - special), over: false }
}

import { num, type Figure } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'

/** What is left of a bill after the discount. */
export const netAmt = (total: number, discount: Figure) => toFixedRe(total - num(discount))

/**
 * What changes hands for goods, of which `net` is left after the discount, and for the deposits on display materials.
 * Below 0 the company pays.
 */
export const withDeposits = (goods: number, net: number, deposits: number) =>
  toFixedRe((goods < 0 ? -net : net) + deposits)

/** What may be left off the end of an amount, and the step that remains. */
export const TAILS = { 抹元: 10, 抹角: 1, 抹分: 0.1 } as const
export type Tail = keyof typeof TAILS

/** The discount that makes the amount end on a round figure: 1234.56 without its yuan is 1230. */
export function tailDiscount(total: number, tail: Tail): number {
  const cents = Math.round(total * 100)
  return (cents % (TAILS[tail] * 100)) / 100
}

/** A discount is never more than the bill, nor more than the user may give. */
export const boundDiscount = (discount: Figure, total: number, max = Infinity) =>
  Math.min(toFixedRe(num(discount)), total, max)

export const discountRate = (total: number, discount: Figure) =>
  discount && total ? `${toFixedRe((num(discount) / total) * 100)}%` : ' - '

export const sumOf = <R>(rows: readonly R[], amountOf: (row: R) => Figure) =>
  toFixedRe(rows.reduce((sum, row) => sum + num(amountOf(row)), 0))

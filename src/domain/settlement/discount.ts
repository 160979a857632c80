import type { Figure } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'

/** What is taken off a total, as an amount and in percent. */
export interface Discount {
  discount: number
  rate: Figure
  /** Why it is not what the user typed. */
  problem?: string
}

export const rateOf = (total: number, discount: number) => toFixedRe(Math.abs((100 * discount) / total))

/** A part of a total below 0 is below 0, too. */
export const isWithin = (total: number, part: number) =>
  total < 0 ? part >= total && part <= 0 : part >= 0 && part <= total

/** `rate`: it was typed in percent. `max`: the most that this user may take off. */
export function discountOf(
  total: number,
  typed: number,
  { rate, max = Infinity }: { rate?: Figure; max?: number } = {},
): Discount {
  // 7 % of 100 is 7.000000000000001, which is no more than 7.
  const asked = toFixedRe(typed)
  if (isWithin(total, asked) && asked <= max) return { discount: asked, rate: rate ?? rateOf(total, asked) }
  const discount = total < 0 || asked < 0 ? 0 : toFixedRe(Math.min(total, max))
  const problem = Math.min(asked, total) > max ? '优惠金额不能大于最大折扣' : '优惠金额不能大于总金额'
  return { discount, rate: rateOf(total, discount), problem }
}

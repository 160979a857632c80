import { member } from '@/domain/bill/plans'
import { num, UNITS, type Figure } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'
import type { PromotionSet } from './cart'
import type { ClassicLine } from './line'

/** A promotion as the classic lists offer it, with the goods of one set. */
export interface OfferedPlan {
  planID: string
  planDesc: string
  endDate?: string
  /** Days left. */
  distanceEndDate?: Figure
  /** Price of one set. */
  totalAmt?: Figure
  remark?: string
  itemList?: ClassicLine[] | null
}

/** So many sets of a plan, or of an entry that is in the cart already. What they cost is their price, times their number. */
export const setsOf = (plan: OfferedPlan | PromotionSet, totalNum: number): PromotionSet => ({
  ...plan,
  totalNum,
  totalAmt: num(plan.totalAmt),
  amt: toFixedRe(num(plan.totalAmt) * totalNum),
  itemList: (plan.itemList ?? []).map((goods) => member(goods, totalNum)),
})

/** What a goods of a plan costs and how much of it there is: "￥45x2箱 ￥3x1瓶". */
export const memberText = (goods: Partial<ClassicLine>) =>
  UNITS.filter((unit) => goods[unit.name] && num(goods[unit.qty]))
    .map((unit) => `￥${num(goods[unit.price])}x${num(goods[unit.qty])}${goods[unit.name]}`)
    .join(' ')

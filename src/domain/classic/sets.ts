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

const unitsIn = (goods: Partial<ClassicLine>) =>
  UNITS.filter((unit) => goods[unit.name] && num(goods[unit.qty])).map((unit) => ({
    name: goods[unit.name],
    qty: num(goods[unit.qty]),
    price: num(goods[unit.price]),
  }))

/** What a goods of a plan costs and how much of it there is: "￥45x2箱 ￥3x1瓶". */
export const memberText = (goods: Partial<ClassicLine>) =>
  unitsIn(goods)
    .map(({ name, qty, price }) => `￥${price}x${qty}${name}`)
    .join(' ')
/** The same apart: "2箱 1瓶", and "45元/箱 3元/瓶". */
export const memberQty = (goods: ClassicLine) =>
  unitsIn(goods)
    .map(({ name, qty }) => `${qty}${name}`)
    .join(' ')
export const memberPrices = (goods: ClassicLine) =>
  unitsIn(goods)
    .map(({ name, price }) => `${price}元/${name}`)
    .join(' ')

import { member } from '@/domain/bill/plans'
import { num, UNITS, type Figure } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'
import type { PromotionSet } from './cart'
import { withCounted, type ClassicLine } from './line'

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
  /** Offered for an order that is being delivered; `isOldBill`: it was ordered. */
  isDelivery?: boolean
  isOldBill?: boolean
}

/** What is handed over of a goods when the customer gets so many sets of those that were ordered. */
function delivered(goods: ClassicLine, sets: number, ordered: number): ClassicLine {
  const { salUnitQty, midUnitQty, invUnitQty } = member(goods, ordered)
  const all = member(goods, sets)
  return {
    ...all,
    ...{ salUnitQty, midUnitQty, invUnitQty, isDelivery: true },
    consignSalUnitQty: all.salUnitQty,
    consignMidUnitQty: all.midUnitQty,
    consignInvUnitQty: all.invUnitQty,
  }
}

/** So many sets of a plan, or of an entry that is in the cart already. What they cost is their price, times their number. */
export function setsOf(plan: OfferedPlan | PromotionSet, sets: number): PromotionSet {
  const { isDelivery, isOldBill } = plan
  const ordered = 'totalNum' in plan ? num(plan.totalNum) : 0
  return {
    ...plan,
    ...(isDelivery ? { consignTotalNum: sets } : { totalNum: sets }),
    totalAmt: num(plan.totalAmt),
    amt: toFixedRe(num(plan.totalAmt) * sets),
    itemList: (plan.itemList ?? []).map((goods) =>
      // Nobody has ordered what the driver adds.
      isDelivery ? delivered(goods, sets, isOldBill ? ordered : sets) : member(goods, sets),
    ),
  }
}

function unitsIn(goods: Partial<ClassicLine>) {
  const line = withCounted(goods)
  return UNITS.filter((unit) => line[unit.name] && num(line[unit.qty])).map((unit) => ({
    name: line[unit.name],
    qty: num(line[unit.qty]),
    price: num(line[unit.price]),
  }))
}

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

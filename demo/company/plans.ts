import dayjs from 'dayjs'
import { smallestUnits, type BillLine } from './book.ts'
import { isBestseller, pricesOf, type Goods, type Prices } from './goods.ts'

/** Goods of one set of a promotion. */
interface PlanGoods {
  goods: Goods
  isLargess: 'Z' | 'L'
  salUnitQty: number
  invUnitQty: number
  prices: Prices
}

/** Goods that are sold together for a time, with a gift. */
export interface Plan {
  planID: string
  planDesc: string
  endDate: string
  /** Of one set. */
  totalAmt: number
  items: PlanGoods[]
}

/** Whole yuan for a large unit: then any part of a set comes to whole cents too. */
function planPrices(goods: Goods): Prices {
  const salUnitPrice = Math.round(goods.salUnitPrice * 0.9)
  const smallest = salUnitPrice / goods.salUnitConversion
  const price = (units: number) => Math.round(smallest * units * 1e4) / 1e4
  return { salUnitPrice, midUnitPrice: price(goods.midUnitConversion), invUnitPrice: price(1) }
}

/** A dozen, of two to four goods each. */
export function createPlans(allGoods: readonly Goods[], today: string): Plan[] {
  const offered = allGoods.filter(
    (goods) =>
      isBestseller(goods) &&
      goods.isEnabled === 'Y' &&
      goods.salUnitConversion > 1 &&
      !goods.moreCodeList.length,
  )
  return Array.from({ length: 12 }, (_, at) => {
    const chosen = offered.slice(at * 4, at * 4 + 2 + (at % 3))
    const gift = chosen.pop()!
    const items: PlanGoods[] = chosen.map((goods, place) => ({
      goods,
      isLargess: 'Z',
      salUnitQty: place ? 1 : 2,
      invUnitQty: 0,
      prices: planPrices(goods),
    }))
    const free = { isLargess: 'L', salUnitQty: 0, invUnitQty: 2, prices: pricesOf(gift, 0) } as const
    return {
      planID: String(7001 + at),
      planDesc: `${chosen[0]!.brandName}${chosen[0]!.smallTypeName}组合，送${gift.smallTypeName}`,
      endDate: dayjs(today)
        .add(10 + at * 5, 'day')
        .format('YYYY-MM-DD'),
      totalAmt: items.reduce((sum, { salUnitQty, prices }) => sum + salUnitQty * prices.salUnitPrice, 0),
      items: [...items, { goods: gift, ...free }],
    }
  })
}

/** How many sets the goods of a posted line come from, which names their promotion. */
export function setsOf(plans: readonly Plan[], planID: unknown, line: BillLine): BillLine['plan'] {
  const plan = plans.find((each) => each.planID === planID)
  const item = plan?.items.find((each) => each.goods === line.goods && each.isLargess === line.isLargess)
  if (!plan || !item) return undefined
  return {
    planID: plan.planID,
    sets: smallestUnits(line) / smallestUnits({ ...line, ...item, midUnitQty: 0 }),
  }
}

/** The lines of a bill that were sold in sets: what a page shows of each promotion, and its goods. */
export function setsIn(plans: readonly Plan[], lines: readonly BillLine[], today: string) {
  const ids = new Set(lines.flatMap(({ plan }) => plan?.planID ?? []))
  return [...ids].map((planID) => {
    const goods = lines.filter(({ plan }) => plan?.planID === planID)
    const { planDesc, totalAmt, endDate } = plans.find((each) => each.planID === planID)!
    const groupCount = goods[0]!.plan!.sets
    const shown = {
      ...{ planID, planDesc, planTotalAmt: totalAmt, planEndDate: endDate, groupCount },
      distanceEndDate: dayjs(endDate).diff(today, 'day'),
    }
    return { shown, goods }
  })
}

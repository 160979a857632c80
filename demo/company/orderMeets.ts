import type { Random } from '../random.ts'
import type { BillLine } from './book.ts'
import type { Customer } from './customers.ts'
import { isBestseller, type Goods } from './goods.ts'
import { sum } from './money.ts'

/** Goods that a customer ordered and paid at an order meeting, and that are still to come. */
export interface OwedGoods {
  goods: Goods
  isLargess: 'Z' | 'L'
  /** In smallest units. */
  qty: number
}

export interface OrderMeet {
  salOrderMeetID: string
  salOrderMeetName: string
  /** "A" at the price of the meeting, "C" at a price that is agreed when they come. */
  orderItemType: 'A' | 'C'
  items: OwedGoods[]
}

/** Nobody has ordered at the last one yet. Users add further ones. */
export const MEETS: Omit<OrderMeet, 'items'>[] = [
  { salOrderMeetID: '31', salOrderMeetName: '春季饮料订货会', orderItemType: 'A' },
  { salOrderMeetID: '32', salOrderMeetName: '中秋礼盒订货会', orderItemType: 'C' },
  { salOrderMeetID: '33', salOrderMeetName: '年货节订货会（全渠道·预付返利）', orderItemType: 'A' },
]

export const addMeet = (salOrderMeetName: string) =>
  MEETS.push({ salOrderMeetID: String(31 + MEETS.length), salOrderMeetName, orderItemType: 'A' })

/** What a customer has to get of a goods from a meeting. Who orders it there for the first time has none yet. */
export function owedGoodsOf(
  orderMeets: Map<string, OrderMeet[]>,
  customerID: string,
  { goods, isLargess, salOrderMeetID }: BillLine,
  isOrdered: boolean,
): OwedGoods | undefined {
  const meets = orderMeets.get(customerID) ?? []
  let meet = meets.find((each) => each.salOrderMeetID === salOrderMeetID)
  let item = meet?.items.find((each) => each.goods === goods && each.isLargess === isLargess)
  if (item || !isOrdered) return item
  if (!meet) {
    const kind = MEETS.find((each) => each.salOrderMeetID === salOrderMeetID)
    if (!kind) return undefined
    meet = { ...kind, items: [] }
    orderMeets.set(customerID, [...meets, meet])
  }
  item = { goods, isLargess: isLargess === 'L' ? 'L' : 'Z', qty: 0 }
  meet.items.push(item)
  return item
}

/** One customer in four was at the first meeting, one in eight at the second too. */
export function createOrderMeets(random: Random, customers: Customer[], allGoods: Goods[]) {
  const offered = allGoods.filter((goods) => isBestseller(goods) && goods.isEnabled === 'Y')
  const meet = (kind: (typeof MEETS)[number]): OrderMeet => {
    const first = random.int(0, offered.length - 4)
    const items = offered.slice(first, first + 4).map((goods, at): OwedGoods => {
      const isGift = at === 3
      return {
        goods,
        isLargess: isGift ? 'L' : 'Z',
        qty: random.int(1, isGift ? 2 : 6) * goods.salUnitConversion,
      }
    })
    return { ...kind, items }
  }
  return new Map(
    customers
      .filter((_, at) => at % 4 === 0)
      .map(({ customerID }, at) => [customerID, MEETS.slice(0, 2 - (at % 2)).map(meet)]),
  )
}

/** In large units, as far as goods of several kinds can be counted together. */
export const owedUnits = (items: readonly OwedGoods[], isLargess: OwedGoods['isLargess']) =>
  sum(items, (item) => (item.isLargess === isLargess ? item.qty / item.goods.salUnitConversion : 0))

/** At today's price of a large unit, in which they are ordered. */
export const owedAmount = (items: readonly OwedGoods[]) =>
  sum(items, ({ goods, isLargess, qty }) =>
    isLargess === 'Z' ? (qty / goods.salUnitConversion) * goods.salUnitPrice : 0,
  )

import type { Company } from '../company.ts'
import type { Random } from '../random.ts'
import { isBooked, kindOf } from './billKinds.ts'
import { CASH, paid, smallestUnits, type BillLine, type Book } from './book.ts'
import type { Customer } from './customers.ts'
import { isBestseller, pricesOf, type Goods } from './goods.ts'
import { money, sum } from './money.ts'
import { amountOf } from './postedLines.ts'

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

/** The bills that made a customer's owed goods more, or handed some over, with their lines from one meeting; the latest first. */
export const owedMoves = (book: Book, customerID: string, isAsked: (line: BillLine) => boolean) =>
  book.billsWith(customerID).flatMap((bill) => {
    const { owedGoods: sign } = kindOf(bill)
    const lines = sign && isBooked(bill) ? bill.lines.filter(isAsked) : []
    return sign && lines.length ? { bill, lines, sign } : []
  })

/** What a shop had ordered of a goods when the books begin: so much that there was always enough to hand over. */
function orderedBefore(book: Book, customerID: string, salOrderMeetID: string, item: OwedGoods): BillLine {
  const { goods, isLargess } = item
  const isSame = (line: BillLine) =>
    line.salOrderMeetID === salOrderMeetID && line.goods === goods && line.isLargess === isLargess
  let left = 0
  const moves = owedMoves(book, customerID, isSame).reverse()
  const least = Math.min(0, ...moves.map(({ lines, sign }) => (left += sign * sum(lines, smallestUnits))))
  const salUnitQty = Math.ceil(Math.max(item.qty - left, -least) / goods.salUnitConversion)
  item.qty = left + salUnitQty * goods.salUnitConversion
  const prices = pricesOf(goods, isLargess === 'L' ? 0 : 1)
  const totalAmt = money(salUnitQty * prices.salUnitPrice)
  return { goods, isLargess, salUnitQty, midUnitQty: 0, invUnitQty: 0, totalAmt, prices, salOrderMeetID }
}

const told = new WeakSet<Book>()
/** The orders from before the books begin, told once: with them the bills come to what is still to be handed over. */
export function recallOrders(company: Company, book: Book, orderMeets: ReadonlyMap<string, OrderMeet[]>) {
  if (told.has(book)) return
  told.add(book)
  const [date = company.today] = book.byDate.keys()
  const owner = company.staff[0]!.id
  for (const [customerID, meets] of orderMeets)
    for (const { salOrderMeetID, items } of meets) {
      const ordered = items.map((item) => orderedBefore(book, customerID, salOrderMeetID, item))
      const lines = ordered.filter(({ salUnitQty }) => salUnitQty)
      if (!lines.length) continue
      book.add({
        ...{
          billType: 'DHD',
          date,
          time: '08:00',
          customerID,
          lines,
          postings: [paid(CASH, amountOf(lines))],
        },
        userID: company.customerWith(customerID).salesmanID,
        ...{ billTakenBy: owner, moneyTakenBy: owner },
      })
    }
}

/** In large units, as far as goods of several kinds can be counted together. */
export const owedUnits = (items: readonly OwedGoods[], isLargess: OwedGoods['isLargess']) =>
  sum(items, (item) => (item.isLargess === isLargess ? item.qty / item.goods.salUnitConversion : 0))

/** At today's price of a large unit, in which they are ordered. */
export const owedAmount = (items: readonly OwedGoods[]) =>
  sum(items, ({ goods, isLargess, qty }) =>
    isLargess === 'Z' ? (qty / goods.salUnitConversion) * goods.salUnitPrice : 0,
  )

import type { Company } from '../company.ts'
import { kindOf } from './billKinds.ts'
import { smallestUnits, type BillLine } from './book.ts'
import type { Goods } from './goods.ts'
import { sum } from './money.ts'
import type { Change } from './posting.ts'

/** Fractions of a cent count: a bottle has its share of the carton's price. */
const exact = (price: number) => Math.round(price * 1e8) / 1e8

const isPurchase = ({ billType }: Change['bill']) => billType === 'CGD' || billType === 'CGT'

/** What the goods of a line add to the worth of the stock, or take from it. */
function worthOf({ bill, sign }: Change, line: BillLine) {
  const { lines = [], totalAmt } = bill
  const listed = sum(lines, (each) => each.totalAmt)
  // The discount of a purchase is a part of each price.
  if (isPurchase(bill)) return line.totalAmt * (listed ? (totalAmt ?? listed) / listed : 1)
  const { costPrice } = line.goods
  return smallestUnits(line) * (sign > 0 ? costPrice : (line.costPrice ?? costPrice))
}

/**
 * The moving average: what goods cost once some bills have moved them. It is worked out before they move. Purchases
 * bring their price, and what was sold and comes back with a struck bill what it had cost then.
 */
export function costsAfter({ stock }: Company, changes: readonly Change[]): Map<Goods, number> {
  const lying = new Map<Goods, { qty: number; worth: number }>()
  for (const change of changes) {
    const way = kindOf(change.bill).goods
    // What is exchanged, moved or counted is worth what it was.
    if (!way || way === 'both' || change.bill.billType === 'PKD') continue
    const sign = change.sign * (way === 'in' ? 1 : -1)
    for (const line of change.bill.lines ?? []) {
      const { goods } = line
      const qty = Math.max(0, stock.qtyOfAll(goods))
      const now = lying.get(goods) ?? { qty, worth: qty * goods.costPrice }
      now.qty += sign * smallestUnits(line)
      now.worth += sign * worthOf(change, line)
      lying.set(goods, now)
    }
  }
  const costs = [...lying].flatMap(([goods, { qty, worth }]) =>
    // Of nothing there is no average.
    qty > 0 && worth >= 0 ? [[goods, exact(worth / qty)] as const] : [],
  )
  return new Map(costs)
}

import dayjs from 'dayjs'
import type { Company } from '../company.ts'
import { isBooked, kindOf } from './billKinds.ts'
import { billsMatching } from './billsMatching.ts'
import { type Bill, type BillLine, type Book } from './book.ts'
import type { Goods } from './goods.ts'
import { money } from './money.ts'
import { movesOf } from './posting.ts'
import type { Move } from './stock.ts'
import { ISSUED, isIssued } from './warehouseBills.ts'

/*
 * What lay where on any day: counted back from today's stock, by all that has moved since. What the books tell of the
 * past moved nothing when it was made up, so it is told here, too, from the bills themselves.
 */

/** Goods that came into a warehouse or, below 0, left it, and the bill that tells why. */
export interface Movement extends Move {
  /** yyyy-mm-dd hh:mm */
  time: string
  bill: Bill
}

/** A bill and the time at which it moved its goods; `carried` where that wasn't the bill itself, but a keeper for it. */
interface Cause {
  time: string
  bill: Bill
  carried?: { lines: readonly BillLine[]; from?: string; into?: string }
}

/** Approved bills have moved their goods then; others when they were written. */
const bookedAt = (bill: Bill) =>
  (!kindOf(bill).booked.includes('A') && bill.reviewTime) || `${bill.date} ${bill.time}`

/** What was carried for orders before somebody signed for it: out of a warehouse, onto a vehicle, and back. */
function carriages({ warehouseBills }: Company, book: Book, day: string): Cause[] {
  const loadings = new Map(
    warehouseBills.loadings.flatMap(({ bills, time }) => bills.map((bill) => [bill, time] as const)),
  )
  const told = warehouseBills.bills.flatMap((each): Cause[] => {
    const { type, status, order: bill, moved: lines, warehouseID, vehicleID, movedAt: time } = each
    if (status === 'A' || status === 'D' || !isIssued(bill)) return []
    if (type === 'RK') return [{ time, bill, carried: { lines, from: vehicleID, into: warehouseID } }]
    const issue = { time, bill, carried: { lines, from: warehouseID } }
    const loaded = { time: loadings.get(each) ?? time, bill, carried: { lines, into: vehicleID } }
    return status === 'B' ? [issue] : [issue, loaded]
  })
  // Of older orders the warehouse has no bills any more.
  const orders = billsMatching(book, {
    types: ISSUED,
    from: day && dayjs(day).subtract(10, 'day').format('YYYY-MM-DD'),
    where: (order) => !!order.delivery && !warehouseBills.of(order),
  })
  const older = orders.map((bill): Cause => {
    const { date, outWarehouseID: into } = bill.delivery!
    return { time: `${date} 07:30`, bill, carried: { lines: bill.lines, from: bill.outWarehouseID, into } }
  })
  return [...told, ...older]
}

function movesFor(company: Company, { bill, carried }: Cause): Move[] {
  if (!carried) return movesOf(company, bill)
  const { lines, from, into } = carried
  return movesOf(company, { billType: 'DBD', lines, outWarehouseID: from, inWarehouseID: into })
}

/** Why goods have moved on this day and since, the latest first. What was undone has moved nothing. */
function causesSince(company: Company, book: Book, day: string): Cause[] {
  const causes = carriages(company, book, day)
  for (const bills of book.byDate.values())
    for (const bill of bills)
      if (kindOf(bill).goods && isBooked(bill)) causes.push({ time: bookedAt(bill), bill })
  return causes
    .filter(({ time }) => time >= day)
    .sort((a, b) => (a.time < b.time ? 1 : a.time > b.time ? -1 : 0))
}

/** All that has moved on this day and since, the latest first. */
export const movementsSince = (company: Company, day = ''): Movement[] =>
  causesSince(company, company.book, day).flatMap((cause) =>
    movesFor(company, cause).flatMap((move) =>
      move.qty ? { ...move, time: cause.time, bill: cause.bill } : [],
    ),
  )

/** In smallest units. */
export interface Flow {
  before: number
  into: number
  out: number
  after: number
}

interface Period {
  beginDate?: string
  endDate?: string
}
const isUntil = (endDate: string | undefined, { time }: Movement) => !endDate || time.slice(0, 10) <= endDate

export const movementsIn = (company: Company, { beginDate, endDate }: Period) =>
  movementsSince(company, beginDate).filter((movement) => isUntil(endDate, movement))

/** What lay in a warehouse before a period and after it, and what came and went meanwhile. */
export function flowsIn(company: Company, { beginDate, endDate }: Period) {
  const keyOf = (warehouseID: string, { itemID }: Goods) => `${warehouseID} ${itemID}`
  const moved = new Map<string, { into: number; out: number; since: number }>()
  for (const movement of movementsSince(company, beginDate)) {
    const { warehouse, goods, qty } = movement
    const key = keyOf(warehouse.warehouseID, goods)
    let sums = moved.get(key)
    if (!sums) moved.set(key, (sums = { into: 0, out: 0, since: 0 }))
    if (!isUntil(endDate, movement)) sums.since += qty
    else if (qty > 0) sums.into += qty
    else sums.out -= qty
  }
  return (warehouseID: string, goods: Goods): Flow => {
    const { into, out, since } = moved.get(keyOf(warehouseID, goods)) ?? { into: 0, out: 0, since: 0 }
    const after = money(company.stock.qtyOf(warehouseID, goods) - since)
    return { before: money(after - into + out), into: money(into), out: money(out), after }
  }
}

const told = new WeakSet<Book>()
/** There was never less than nothing: where the past would say so, more lies there today. */
export function recallStock(company: Company, book: Book) {
  if (told.has(book)) return
  told.add(book)
  const places = new Map<string, Move & { date: string; most: number }>()
  for (const cause of causesSince(company, book, '')) {
    const date = cause.time.slice(0, 10)
    for (const { warehouse, goods, qty } of movesFor(company, cause)) {
      const key = `${warehouse.warehouseID} ${goods.itemID}`
      let since = places.get(key)
      if (!since) places.set(key, (since = { warehouse, goods, date, qty: 0, most: 0 }))
      if (since.date !== date) since.most = Math.max(since.most, since.qty)
      since.date = date
      since.qty += qty
    }
  }
  for (const { warehouse, goods, qty, most } of places.values())
    company.stock.raiseTo(warehouse, goods, Math.max(most, qty))
}

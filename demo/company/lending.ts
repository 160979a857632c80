import dayjs from 'dayjs'
import type { Company } from '../company.ts'
import { Random } from '../random.ts'
import { Refusal } from '../route.ts'
import { isBooked, isUndone } from './billKinds.ts'
import { billsMatching } from './billsMatching.ts'
import { smallestUnits, type Bill, type BillLine, type BillStatus, type Book, type Draft } from './book.ts'
import { isBestseller } from './goods.ts'
import { matchLines } from './lineMatching.ts'
import { money, sum } from './money.ts'
import { inUnits } from './stocktaking.ts'

/*
 * Goods that salesmen borrow from shops ("JHD") and bring back: at once ("JRD") or as an order ("JOD"). What is
 * borrowed is neither bought nor sold, so its bills carry no money.
 */

/** What only the bill of borrowed goods knows. */
export interface LendFacts {
  /** The name of its reason. */
  reason: string
  /** When it wants to be back; yyyy-mm-dd or nothing. */
  reDate: string
  /** What went back, the first return first; struck ones too. */
  returns: Bill[]
  /** The office doesn't wait for the rest. */
  isEnded?: boolean
}
export type LendBill = Bill & { lend: LendFacts; customerID: string; inWarehouseID: string }

export const LEND_REASONS = [
  { code: 'A', cname: '缺货借货', name: 'OUT_OF_STOCK', description: '缺货借货' },
  { code: 'B', cname: '客户急需', name: 'URGENT', description: '客户急需' },
  { code: 'C', cname: '调换口味', name: 'FLAVOUR', description: '调换口味' },
]

export const isLendBill = (bill?: Bill): bill is LendBill => !!bill?.lend

const validReturns = ({ lend }: LendBill) => lend.returns.filter((bill) => !isUndone(bill))

/** What went back of a line, by all returns that count; of an order what was signed for, once that is known. */
export const returnedLines = (bill: LendBill, line: BillLine) =>
  validReturns(bill).flatMap(({ lines, delivery = { lines } }) =>
    delivery.lines.filter(({ lentLine }) => lentLine === bill.lines.indexOf(line)),
  )

/** The lines that were signed for of an order; of borrowed goods each with the line that it gives back. */
export function givingBack(order: Bill, signed: readonly BillLine[]): BillLine[] {
  if (!order.lendBillNo) return [...signed]
  const { found } = matchLines(order.lines, signed)
  const lentLines = new Map([...found].map(([{ lentLine }, line]) => [line, lentLine]))
  return signed.map((line) => ({ ...line, lentLine: lentLines.get(line) }))
}

/** Whether what is missing is no longer asked for: the office said so, or a return that still counts. */
export const isForced = (bill: LendBill) =>
  !!bill.lend.isEnded || validReturns(bill).some(({ settlesRest }) => settlesRest)

/** What is owed of a line, in smallest units. */
export const owedOf = (bill: LendBill, line: BillLine) =>
  isBooked(bill) && !isForced(bill)
    ? money(smallestUnits(line) - sum(returnedLines(bill, line), smallestUnits))
    : 0

/** The lines with what is still owed of them. */
export const owedLines = (bill: LendBill): BillLine[] =>
  bill.lines.map((line) => ({ ...line, ...inUnits(line.goods, owedOf(bill, line)) }))

/** Whether a shop has ever lent something. */
export const hasLent = ({ book }: Company, customerID: string) => book.billsWith(customerID).some(isLendBill)

/** Nothing is left to be brought back, or to be decided. */
export const isSettled = (bill: LendBill) =>
  isUndone(bill) || (isBooked(bill) && !bill.lines.some((line) => owedOf(bill, line)))

export function checkOwed(bill: LendBill) {
  if (!isBooked(bill)) throw new Refusal('借货单未审核或已作废，不能还货')
  if (isSettled(bill)) throw new Refusal('借货单已还清，不能还货')
}

/** Refuses more than is owed, whatever the units, and all lines of the return together. */
export function checkReturn(bill: LendBill, lines: readonly BillLine[]) {
  checkOwed(bill)
  for (const [at, lent] of bill.lines.entries()) {
    const back = sum(
      lines.filter(({ lentLine }) => lentLine === at),
      smallestUnits,
    )
    if (back > owedOf(bill, lent)) throw new Refusal(`“${lent.goods.itemName}”的还货数量超过待还数量`)
  }
}

const house = ({ warehouses }: Company, userID: string) =>
  warehouses.find(({ salesmanID }) => salesmanID === userID)?.warehouseID ?? '401'

const lendDraft = (bill: Pick<Draft, 'date' | 'userID'> & Partial<Draft>, at: number): Draft => ({
  billType: 'JHD',
  time: '09:20',
  totalAmt: 0,
  lend: { reason: LEND_REASONS[at % LEND_REASONS.length]!.name, reDate: '', returns: [] },
  ...bill,
})

/** What became of the bills of the past months: their state, and how much went back how. */
const STORIES: readonly {
  state: BillStatus
  returns?: readonly { part: number; isStruck?: boolean; settlesRest?: boolean }[]
  isEnded?: boolean
}[] = [
  { state: 'A' },
  { state: 'B' },
  { state: 'B', returns: [{ part: 0.5 }] },
  { state: 'B', returns: [{ part: 0.5 }, { part: 0.5 }] },
  { state: 'B', returns: [{ part: 1, isStruck: true }] },
  { state: 'B', returns: [{ part: 0.5, settlesRest: true }] },
  { state: 'C' },
  { state: 'B', isEnded: true },
  { state: 'D' },
]
const COUNT = 36

const told = new WeakSet<Book>()

/** What was borrowed in the past, told once; also for each old order what it brings back. */
export function recallLending(company: Company, book: Book) {
  if (told.has(book)) return
  told.add(book)
  billsMatching(book, { types: ['JOD'] }).forEach((order, at) => lendBefore(company, book, order, at))
  for (let at = 0; at < COUNT; at++) tellStory(company, book, at)
}

function lendBefore(company: Company, book: Book, order: Bill, at: number) {
  const { userID, customerID, lines } = order
  const date = dayjs(order.date).subtract(3, 'day').format('YYYY-MM-DD')
  const lent = lines.map(({ lentLine: _, ...line }) => line)
  const bill = book.add(
    lendDraft({ date, userID, customerID, lines: lent, inWarehouseID: house(company, userID) }, at),
  )
  lines.forEach((line, index) => (line.lentLine = index))
  for (const back of [order, order.delivery ?? order]) back.lendBillNo = bill.billNo
  bill.lend!.returns.push(order)
}

function tellStory(company: Company, book: Book, at: number) {
  const random = new Random(600 + at)
  const { state: billStatus, returns = [], isEnded } = STORIES[at % STORIES.length]!
  const { customerID, salesmanID: userID } = random.pick(company.customers)
  const day = (before: number) => dayjs(company.today).subtract(before, 'day').format('YYYY-MM-DD')
  const goods = company.goods.filter(isBestseller)
  const lines = Array.from({ length: random.int(1, 3) }, (): BillLine => {
    const item = random.pick(goods)
    const salUnitQty = 2 * random.int(1, 3)
    const totalAmt = money(salUnitQty * item.salUnitPrice)
    return { goods: item, isLargess: 'Z', salUnitQty, midUnitQty: 0, invUnitQty: 0, totalAmt }
  })
  const warehouseID = house(company, userID)
  const head = { userID, customerID, time: '10:40' }
  const bill = book.add(
    lendDraft({ ...head, date: day(at + 4), billStatus, lines, inWarehouseID: warehouseID }, at),
  )
  bill.lend!.isEnded = isEnded
  for (const [index, { part, isStruck, settlesRest }] of returns.entries())
    bill.lend!.returns.push(
      book.add({
        ...head,
        billType: 'JRD',
        billStatus: isStruck ? 'C' : 'B',
        date: day(at + 3 - index),
        lines: lines.map((line, lentLine) => ({
          ...line,
          lentLine,
          salUnitQty: line.salUnitQty * part,
          totalAmt: money(line.totalAmt * part),
        })),
        totalAmt: 0,
        outWarehouseID: warehouseID,
        lendBillNo: bill.billNo,
        settlesRest,
      }),
    )
}

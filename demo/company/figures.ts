/*
 * Adds up booked bills into the figures of reports on sales, money, balances and stock. spans
 * turns a date into a period and the one before it, bookedBetween fetches the bills of a period,
 * and compare runs the same summing function over both periods and subtracts. The exported
 * functions for sales, money and balances hand compare their sums and rename the result.
 * stockFigures reads one period without a comparison, and orderStates works on whatever orders its
 * caller passes. Nothing here changes the book.
 */
import dayjs from 'dayjs'
import type { Company } from '../company.ts'
import { isBooked } from './billKinds.ts'
import { ACCOUNTS, costOf, smallestUnits, type Bill, type BillType, type Book } from './book.ts'
import { money, sum } from './money.ts'
import { gain, loss } from './moneyMoves.ts'

export type PeriodType = 'Day' | 'Month' | 'Year'
type Span = [from: string, to: string]

/** The period that holds this date, and the one before it. */
function spans(type: PeriodType, date: string): { now: Span; before: Span } {
  // The names of PeriodType in lower case are units of dayjs, so a new period type has to be one
  // of those too.
  const unit = type.toLowerCase() as 'day' | 'month' | 'year'
  const span = (day: dayjs.Dayjs): Span => [
    day.startOf(unit).format('YYYY-MM-DD'),
    day.endOf(unit).format('YYYY-MM-DD'),
  ]
  // Both spans are whole periods, even when the date lies in the middle. dayjs shortens a day that
  // the earlier month lacks, so the 31st of March goes back to the end of February and not into
  // March again.
  return { now: span(dayjs(date)), before: span(dayjs(date).subtract(1, unit)) }
}

/** The bills that count. */
export const bookedBetween = (book: Book, [from, to]: Span) => book.between(from, to).filter(isBooked)

/** The figures of a period, each beside its change against the period before. */
function compare<T extends string>(
  book: Book,
  type: PeriodType,
  date: string,
  figures: (bills: Bill[]) => Record<T, number>,
): { now: Record<T, number>; change: Record<T, number> } {
  const { now, before } = spans(type, date)
  const current = figures(bookedBetween(book, now))
  const former = figures(bookedBetween(book, before))
  // The copy supplies the keys, and the loop overwrites its values: 120 now against 150 before
  // gives a change of -30.
  const change = { ...current }
  for (const key in change) change[key] = money(current[key] - former[key])
  return { now: current, change }
}

export const ofType = (bills: readonly Bill[], ...types: BillType[]) =>
  bills.filter(({ billType }) => types.includes(billType))
/** What a customer has bought or ordered, for reports on visits. */
export const salesIn = (bills: readonly Bill[]) => ofType(bills, 'XSD', 'XSY', 'FX')
const total = (bill: Bill) => bill.totalAmt

/**
 * Returns lower the sales and give their cost back to the margin. With 1000 sold that cost 700,
 * and 100 returned that cost 70, sales are 900 and the margin is 900 - 700 + 70 = 270. Expenses of
 * 50 then leave a profit of 220.
 */
export function profitOf(bills: Bill[]) {
  const sold = ofType(bills, 'XSD')
  const returned = ofType(bills, 'XST')
  const sales = money(sum(sold, total) - sum(returned, total))
  const margin = money(sales - sum(sold, costOf) + sum(returned, costOf))
  // Not the cost of the goods, which the margin has already taken off, but the totals of these two
  // kinds of bills.
  const cost = sum(ofType(bills, 'FYD', 'FHD'), total)
  return { sales, margin, cost, profit: money(margin - cost) }
}

/**
 * The rate stays empty without sales, as there is nothing to divide by; a margin of 270 on sales
 * of 900 gives "30.00%".
 */
export function salesFigures(book: Book, type: PeriodType, date: string) {
  const { now, change } = compare(book, type, date, profitOf)
  return {
    totalSaleMoney: now.sales,
    compareTotalSaleMoney: change.sales,
    grossMargin: now.margin,
    grossMarginRate: now.sales ? `${((now.margin / now.sales) * 100).toFixed(2)}%` : '',
    compareGrossMargin: change.margin,
    cost: now.cost,
    compareCost: change.cost,
    profit: now.profit,
    compareProfit: change.profit,
  }
}

export function moneyFigures(book: Book, type: PeriodType, date: string) {
  const { now, change } = compare(book, type, date, (bills) => ({
    net: sum(bills, ({ payAmt }) => payAmt),
    in: sum(bills, ({ payAmt }) => gain(payAmt)),
    out: sum(bills, ({ payAmt }) => loss(payAmt)),
  }))
  // The totals above read payAmt of the bill itself, while the lists by account read its postings,
  // since these name the account. Both cover the same bills.
  const moved = bookedBetween(book, spans(type, date).now).flatMap(({ postings }) =>
    postings.filter(({ field }) => field === 'payAmt'),
  )
  // amountOf is applied to each posting before the sum, so movements in opposite directions aren't
  // netted first. Accounts whose sum is 0 drop out of the list.
  const byAccount = (amountOf: (amount: number) => number) =>
    ACCOUNTS.map(({ value, text }) => ({
      capitalAccountName: text,
      capitalAccountAmt: sum(moved, ({ id, amount }) => (id === value ? amountOf(amount) : 0)),
    })).filter(({ capitalAccountAmt }) => capitalAccountAmt)
  return {
    currentPeriodNetAmt: now.net,
    changePeriodNetAmt: change.net,
    currentPeriodInAmt: now.in,
    changePeriodInAmt: change.in,
    currentPeriodOutAmt: now.out,
    changePeriodOutAmt: change.out,
    inDetailList: byAccount(gain),
    outDetailList: byAccount(loss),
  }
}

/** What customers owe and have paid in advance. */
export function balanceFigures(book: Book, type: PeriodType, date: string) {
  const { now, change } = compare(book, type, date, (all) => {
    // Bills without a customer must not count in what customers owe.
    const bills = all.filter(({ customerID }) => customerID)
    return {
      arrear: sum(bills, ({ arrearAmt }) => arrearAmt),
      arrearAdd: sum(bills, ({ arrearAmt }) => gain(arrearAmt)),
      arrearReduce: sum(bills, ({ arrearAmt }) => loss(arrearAmt)),
      prePay: sum(bills, ({ prePayAmt }) => prePayAmt),
      prePayAdd: sum(bills, ({ prePayAmt }) => gain(prePayAmt)),
      prePayReduce: sum(bills, ({ prePayAmt }) => loss(prePayAmt)),
    }
  })
  return {
    currentArrearChangeAmt: now.arrear,
    arrearChangeAmt: change.arrear,
    currentArrearAddAmt: now.arrearAdd,
    arrearAddAmt: change.arrearAdd,
    currentArrearReduceAmt: now.arrearReduce,
    arrearReduceAmt: change.arrearReduce,
    currentPrePayChangeAmt: now.prePay,
    prePayChangeAmt: change.prePay,
    currentPrePayAddAmt: now.prePayAdd,
    prePayAddAmt: change.prePayAdd,
    currentPrePayReduceAmt: now.prePayReduce,
    prePayReduceAmt: change.prePayReduce,
  }
}

const MOVEMENTS: [name: string, type: BillType][] = [
  ['采购入库', 'CGD'],
  ['采购退货', 'CGT'],
  ['销售出库', 'XSD'],
  ['退货入库', 'XST'],
  ['仓库调拨', 'DBD'],
]

/** What lies in the warehouses today, at selling and at cost price, and what moved in the period. */
export function stockFigures({ book, stock, goods }: Company, type: PeriodType, date: string) {
  // The quantities are those at the time of the call; type and date affect just the movements
  // below. They are multiplied by prices of the smallest unit, so they have to be counted in it.
  const lying = goods.map((item) => ({ ...item, qty: stock.qtyOfAll(item) }))
  const bills = bookedBetween(book, spans(type, date).now)
  return {
    incomeAmt: sum(lying, ({ qty, invUnitPrice }) => qty * invUnitPrice),
    costAmt: sum(lying, ({ qty, costPrice }) => qty * costPrice),
    inDetailList: MOVEMENTS.map(([warehosueAccountName, billType]) => {
      const moved = ofType(bills, billType)
      // Goods differ in the size of their large unit, so each line is converted by its own, and
      // rounding waits for the sum: 36 at 24 and 18 at 12 are 1.5 + 1.5 = 3, where rounding each
      // line would give 4.
      const large = moved
        .flatMap(({ lines }) => lines)
        .map((line) => smallestUnits(line) / line.goods.salUnitConversion)
      return {
        warehosueAccountName,
        billNum: moved.length,
        accountAmt: sum(moved, total),
        qtySum: `${Math.round(large.reduce((all, qty) => all + qty, 0))}件`,
      }
    }).filter(({ billNum }) => billNum),
  }
}

/**
 * The order of the keys is the order of the rows. An order in another state gets no row but still
 * counts in the whole that the shares refer to.
 */
const ORDER_STATES = { A: '待调度', B: '待配送', C: '已完成', D: '作废' }

/** How the orders of the last days stand. */
export function orderStates(orders: Bill[]) {
  // A percentage with one decimal: 1 of 3 gives 333 / 10 = 33.3. Without orders it is 0 instead of
  // NaN.
  const share = (count: number) => (orders.length ? Math.round((count / orders.length) * 1000) / 10 : 0)
  const rows = Object.entries(ORDER_STATES).map(([status, billStatusStr]) => {
    const bills = orders.filter(({ billStatus }) => billStatus === status)
    return {
      billStatusStr,
      billNum: bills.length,
      statusPercentage: share(bills.length),
      customerNum: new Set(bills.map(({ customerID }) => customerID)).size,
    }
  })
  return {
    rows: rows.filter(({ billNum }) => billNum),
    done: `${share(orders.filter(({ billStatus }) => billStatus === 'C').length)}%`,
  }
}

/**
 * Today is one of the days, hence the - 1: 7 days up to the 10th begin on the 4th.
 */
export const lastDays = (company: Company, days: number): Span => [
  dayjs(company.today)
    .subtract(days - 1, 'day')
    .format('YYYY-MM-DD'),
  company.today,
]

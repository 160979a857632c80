import dayjs from 'dayjs'
import type { Company } from '../company.ts'
import { Random } from '../random.ts'
import {
  ACCOUNTS,
  advanced,
  BANK,
  CASH,
  GENERAL_BRAND,
  isOnline,
  owed,
  paid,
  type Bill,
  type BillLine,
  type Book,
  type Posting,
} from './book.ts'
import type { Customer } from './customers.ts'
import { isBestseller, pricesOf, type Goods } from './goods.ts'
import { money, sum } from './money.ts'

const MAIN_HOUSE = '401'
const RECEIVING = ACCOUNTS.map(({ value }) => value).filter((id) => !isOnline(id))
const DAILY_FEES = [
  ['车辆油费', 80, 260],
  ['过路停车费', 10, 60],
  ['工作餐', 60, 180],
] as const
const MONTHLY_FEES = {
  1: ['仓库租金', 9800],
  5: ['水电费', 2360],
  10: ['员工工资', 46800],
  20: ['陈列费', 3500],
} as const
export const FEES = [...DAILY_FEES, ...Object.values(MONTHLY_FEES)].map(([name]) => name)

/**
 * The company's past, day by day: salesmen on their rounds, orders that are dispatched and delivered, debts
 * that are collected, goods that are bought. Each day has its own seed, so a restart tells the same story.
 */
export class History {
  private next: dayjs.Dayjs
  private openOrders: Bill[] = []
  private readonly bestsellers: Goods[]
  /** Minutes of the day between which bills are written. */
  private hours = [8 * 60, 18 * 60] as const

  constructor(
    private readonly company: Company,
    private readonly book: Book,
    firstDay: string,
  ) {
    this.next = dayjs(firstDay)
    this.bestsellers = company.goods.filter(isBestseller)
  }

  /** Lives through the days up to this one; called again when a day has passed. */
  tellUntil(now: dayjs.Dayjs) {
    for (; !this.next.isAfter(now, 'day'); this.next = this.next.add(1, 'day')) {
      // Today's bills are all there already, so they must lie before this minute.
      const minute = now.hour() * 60 + now.minute()
      const isOver = this.next.isBefore(now, 'day') || minute > 18 * 60
      this.hours = isOver ? [8 * 60, 18 * 60] : [minute > 9 * 60 ? 8 * 60 : 0, minute]
      this.live(this.next)
    }
  }

  private live(day: dayjs.Dayjs) {
    const date = day.format('YYYY-MM-DD')
    const random = new Random(Number(date.replaceAll('-', '')))
    for (const bill of this.book.byDate.get(day.subtract(1, 'day').format('YYYY-MM-DD')) ?? [])
      bill.isHandedIn = true

    this.deliverOrders(random, date)
    const shops = new Map<string, Customer[]>(this.company.staff.map(({ id }) => [id, []]))
    for (const customer of this.company.customers) shops.get(customer.salesmanID)?.push(customer)
    for (const [userID, own] of shops)
      if (own.length) this.makeRounds(random, date, userID, own, day.day() === 0 ? 3 : 10)
    this.keepHouse(random, date)
    this.payFees(random, day, date)
  }

  /** A day to dispatch, a day to deliver; a few are called off. */
  private deliverOrders(random: Random, date: string) {
    const drivers = this.company.staff.filter(({ userTypeCode }) => userTypeCode === '003')
    for (const order of this.openOrders) {
      if (random.chance(0.02)) order.billStatus = 'D'
      else if (order.billStatus === 'A') {
        order.billStatus = 'B'
        order.deliverUserID = random.pick(drivers).id
      } else if (order.billStatus === 'B') {
        order.billStatus = 'C'
        const { customerID, userID, lines, deliverUserID } = order
        this.sell(
          random,
          { date, userID, customerID: customerID!, deliverUserID, outWarehouseID: MAIN_HOUSE },
          lines,
        )
      }
    }
    this.openOrders = this.openOrders.filter(({ billStatus }) => billStatus === 'A' || billStatus === 'B')
  }

  private makeRounds(random: Random, date: string, userID: string, shops: Customer[], most: number) {
    const vehicle =
      this.company.warehouses.find(({ salesmanID }) => salesmanID === userID)?.warehouseID ?? MAIN_HOUSE
    const first = random.int(0, shops.length - 1)
    const count = random.int(Math.ceil(most / 2), most)
    for (let stop = 0; stop < count; stop++) {
      const { customerID } = shops[(first + stop) % shops.length]!
      const common = { date, userID, customerID }
      this.book.visit({ ...common, unreadComments: random.chance(0.05) ? 1 : 0 })
      this.settle(random, common)
      if (random.chance(0.35))
        this.sell(random, { ...common, outWarehouseID: vehicle }, this.lines(random, 5, 3))
      else if (random.chance(0.45)) {
        const lines = this.lines(random, 8, 5)
        const { time } = this.when(random)
        this.openOrders.push(
          this.book.add({
            ...common,
            time,
            billType: 'XSY',
            billStatus: 'A',
            outWarehouseID: MAIN_HOUSE,
            lines,
          }),
        )
      }
      if (random.chance(0.05)) {
        const lines = this.lines(random, 2, 1)
        const postings = [paid(CASH, -sum(lines, (line) => line.totalAmt))]
        const draft = { ...common, ...this.when(random), postings, inWarehouseID: '403' }
        this.book.add({ ...draft, billType: 'XST', lines })
      }
    }
    if (random.chance(0.4))
      this.book.add({
        date,
        ...this.when(random),
        userID,
        billType: 'DBD',
        billStatus: random.chance(0.9) ? 'B' : 'A',
        outWarehouseID: MAIN_HOUSE,
        inWarehouseID: vehicle,
        lines: this.lines(random, 10, 4),
      })
  }

  /** Shops pay at once, in part, or later; what was paid in advance is used first. */
  private sell(
    random: Random,
    head: Pick<Bill, 'date' | 'userID' | 'outWarehouseID' | 'deliverUserID'> & { customerID: string },
    lines: BillLine[],
  ) {
    const total = sum(lines, (line) => line.totalAmt)
    const fromAdvance = Math.min(total, this.book.brandBalanceOf(head.customerID, GENERAL_BRAND).prePayAmt)
    const share = random.pick([1, 1, 1, 1, 0.5, 0, 0])
    const payAmt = money((total - fromAdvance) * share)
    const postings = [
      advanced(-fromAdvance),
      paid(random.pick(RECEIVING), payAmt),
      owed(money(total - fromAdvance - payAmt)),
    ]
    this.book.add({ ...head, ...this.when(random), billType: 'XSD', lines, postings })
  }

  private settle(random: Random, head: Pick<Bill, 'date' | 'userID'> & { customerID: string }) {
    const { arrearAmt } = this.book.brandBalanceOf(head.customerID, GENERAL_BRAND)
    const account = random.pick(RECEIVING)
    const collect = (totalAmt: number, posting: Posting) => {
      const postings = [paid(account, totalAmt), posting]
      this.book.add({ ...head, ...this.when(random), billType: 'SKD', totalAmt, postings })
    }
    if (arrearAmt > 0 && random.chance(0.6)) {
      const amount = random.chance(0.8) ? arrearAmt : money(arrearAmt / 2)
      collect(amount, owed(-amount))
    } else if (!arrearAmt && random.chance(0.01)) {
      const amount = random.int(2, 10) * 500
      // The first of them is the general one.
      const brandID = random.chance(0.4)
        ? random.pick(this.company.financialBrands.slice(1)).value
        : GENERAL_BRAND
      collect(amount, advanced(amount, brandID))
    }
  }

  private keepHouse(random: Random, date: string) {
    const keeper = random.pick(this.company.staff.filter(({ userTypeCode }) => userTypeCode === '005')).id
    const common = { date, userID: keeper, inWarehouseID: MAIN_HOUSE }
    for (let purchase = random.int(3, 5); purchase > 0; purchase--) {
      const lines = this.lines(random, 12, 24)
      for (const line of lines) {
        line.prices = undefined
        line.totalAmt = money(line.salUnitQty * line.goods.salUnitConversion * line.goods.costPrice)
      }
      const totalAmt = sum(lines, (line) => line.totalAmt)
      const { supplierID } = random.pick(this.company.suppliers)
      const postings = [paid(BANK, -totalAmt)]
      const draft = { ...common, ...this.when(random), postings, supplierID, lines, totalAmt }
      this.book.add({ ...draft, billType: 'CGD' })
    }
    if (random.chance(0.15))
      this.book.add({ ...common, ...this.when(random), billType: 'PKD', lines: this.lines(random, 20, 2) })
  }

  private payFees(random: Random, day: dayjs.Dayjs, date: string) {
    const office = this.company.staff.find(({ userTypeCode }) => userTypeCode === '006')!.id
    const monthly = MONTHLY_FEES[day.date() as keyof typeof MONTHLY_FEES]
    const fees = DAILY_FEES.map(([name, least, most]) => [name, random.int(least, most)] as const)
    for (const [feeName, totalAmt] of monthly ? [...fees, monthly] : fees) {
      const postings = [paid(totalAmt > 1000 ? BANK : CASH, -totalAmt)]
      const draft = { date, userID: office, ...this.when(random), postings, feeName, totalAmt }
      this.book.add({ ...draft, billType: 'FYD' })
    }
  }

  /** What came in during the first hours is handed in already, the rest will be in the evening. */
  private when(random: Random) {
    const [opening, closing] = this.hours
    const part = random.next()
    const minute = Math.floor(opening + part * (closing - opening))
    const time = `${String(Math.floor(minute / 60)).padStart(2, '0')}:${String(minute % 60).padStart(2, '0')}`
    return { time, isHandedIn: part < 0.4 }
  }

  /** Half of what is traded are the bestsellers; now and then they are sold below their price. */
  private lines(random: Random, most: number, mostUnits: number): BillLine[] {
    return Array.from({ length: random.int(1, most) }, () => {
      const goods = random.pick(random.chance(0.5) ? this.bestsellers : this.company.goods)
      const salUnitQty = random.int(1, mostUnits)
      const prices = random.chance(0.15) ? pricesOf(goods, 0.95) : undefined
      const totalAmt = money(salUnitQty * (prices ?? goods).salUnitPrice)
      return { goods, isLargess: 'Z', salUnitQty, midUnitQty: 0, invUnitQty: 0, totalAmt, prices }
    })
  }
}

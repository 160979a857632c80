import dayjs from 'dayjs'
import { atTime } from '../clock.ts'
import type { Company } from '../company.ts'
import { Random } from '../random.ts'
import { Refusal } from '../route.ts'
import { isBooked, isOpenOrder, kindOf, type BillStatus, type BillType } from './billKinds.ts'
import { vehicleOf } from './billTexts.ts'
import {
  ACCOUNTS,
  advanced,
  BANK,
  CASH,
  GENERAL_BRAND,
  isOnline,
  owed,
  paid,
  smallestUnits,
  type Bill,
  type BillLine,
  type Book,
  type Draft,
  type VisitComment,
} from './book.ts'
import type { Customer } from './customers.ts'
import { deliver, dispatch } from './deliveries.ts'
import { costPrices, isBestseller, pricesOf, type Goods, type Prices } from './goods.ts'
import { money, sum } from './money.ts'
import type { OrderMeet } from './orderMeets.ts'
import type { Staff } from './people.ts'
import { amountOn } from './postedLines.ts'
import { moveOn, postBills, reviewedBy } from './posting.ts'
import { isToSign, signOrder, signWhole } from './signing.ts'
import type { Stock } from './stock.ts'
import { heldLines } from './stocktaking.ts'
import { owedMeets } from './visitOrders.ts'
import { isIssued } from './warehouseBills.ts'

const MAIN_HOUSE = '401'
const RETURN_HOUSE = '403'
const COUNTED_HOUSE = '404'
const RECEIVING = ACCOUNTS.map(({ value }) => value).filter((id) => !isOnline(id))
/** With the letter of their kind: vehicles, staff, warehouse, the rest, and what customers get. */
const DAILY_FEES = [
  ['车辆油费', 'E', 80, 260],
  ['过路停车费', 'E', 10, 60],
  ['工作餐', 'F', 60, 180],
] as const
const MONTHLY_FEES = {
  1: ['仓库租金', 'G', 9800],
  5: ['水电费', 'D', 2360],
  10: ['员工工资', 'F', 46800],
} as const
const DISPLAY_FEE = ['陈列费', 'A'] as const

const REMARKS = ['客户要求上午送到', '请走后门卸货', '老板不在，店员代收', '下次带促销海报', '发票月底一起开']
const PICTURES = ['poster-1.svg', 'poster-2.svg'].map((name) => `/android/files/${name}`)
const NO_PICTURES: string[] = []
const COMMENTS = ['堆头陈列得不错', '货架第二层空了，记得补货', '竞品在做活动，下次多留意']

/** The last minute of the working hours. */
const EVENING = 0.999

/** "08:05" for each minute of the day. */
const CLOCK = Array.from(
  { length: 24 * 60 },
  (_, minute) =>
    `${String(Math.floor(minute / 60)).padStart(2, '0')}:${String(minute % 60).padStart(2, '0')}`,
)

/** The lines of the past share their prices, which may change later. */
let priceList = new WeakMap<Goods, Prices>()
function listed(goods: Goods): Prices {
  let prices = priceList.get(goods)
  if (!prices) priceList.set(goods, (prices = pricesOf(goods)))
  return prices
}

function lineOf(goods: Goods, salUnitQty: number, prices = listed(goods), isLargess = 'Z'): BillLine {
  const totalAmt = money(salUnitQty * prices.salUnitPrice)
  return {
    goods,
    isLargess,
    salUnitQty,
    midUnitQty: 0,
    invUnitQty: 0,
    totalAmt,
    prices,
    usualPrices: listed(goods),
    costPrice: goods.costPrice,
  }
}

/** When a bill was written. What came in during the first hours is handed in already, the rest will be in the evening. */
type Moment = Pick<Bill, 'date' | 'time' | 'billTakenBy' | 'moneyTakenBy'>
type CustomerHead = Moment & Pick<Bill, 'userID'> & Partial<Bill> & { customerID: string }

/** What shops order, up to which part of all orders. */
const ORDERS: readonly (readonly [part: number, billType: BillType])[] = [
  [0.6, 'XSY'],
  [0.93, 'FX'],
  [0.95, 'XTY'],
  [0.956, 'CHDD'],
  [0.96, 'JOD'],
  [0.965, 'FOD'],
  [0.97, 'HDD'],
  [1, 'DH'],
]

/**
 * The company's past, day by day: salesmen on their rounds, orders that are dispatched and delivered, debts
 * that are collected, goods that are bought. Each day has its own seed, so a restart tells the same story. That holds
 * for a start on another day, too, whose past begins on another day: what depends on the days before draws its chances
 * from a branch, or it would change all that follows.
 *
 * What was before the first look into the books is only written down. From then on the staff work as users do: goods
 * leave their places, orders go through the warehouse, and what can't be done is refused.
 */
export class History {
  private next: dayjs.Dayjs
  /** Users have seen the books. */
  private isOpen = false
  private random = new Random(0)
  /** What happens on a day: when, as a part of the working hours, and what. */
  private readonly work: { part: number; random: Random; act: (now: Moment) => void }[] = []
  /** Each with the state in which the staff have left it. */
  private openOrders: { order: Bill; random: Random; billStatus: BillStatus }[] = []
  private openCount?: Bill
  private readonly bestsellers: Goods[]
  /** What each salesman carries, by vehicle; he sells nothing else from it. */
  private readonly carried: Map<string, Goods[]>
  /** What has come back to be returned to a supplier. */
  private returned: BillLine[] = []
  /** The staff's bills of the last day. Users bring theirs to the office themselves. */
  private written: Bill[] = []
  /** The owner takes bills and money in. */
  private readonly handedIn: Pick<Bill, 'billTakenBy' | 'moneyTakenBy'>

  constructor(
    private readonly company: Company,
    private readonly book: Book,
    shelves: Stock,
    private readonly orderMeets: ReadonlyMap<string, readonly OrderMeet[]>,
    firstDay: dayjs.Dayjs,
  ) {
    this.next = firstDay
    this.carried = new Map(
      company.warehouses
        .filter(({ warehouseType }) => warehouseType === 'C')
        .map(({ warehouseID: id }) => [id, company.goods.filter((goods) => shelves.qtyOf(id, goods) > 0)]),
    )
    this.bestsellers = company.goods.filter(isBestseller)
    const { id } = company.staff[0]!
    this.handedIn = { billTakenBy: id, moneyTakenBy: id }
  }

  /** Lives through the days up to this one; called again when a day has passed. */
  tellUntil(now: dayjs.Dayjs) {
    if (this.next.isAfter(now, 'day')) return
    priceList = new WeakMap()
    const shops = this.shopsBySalesman()
    while (!this.next.isAfter(now, 'day')) {
      const day = this.next
      // Who looks into the books on that day finds it begun.
      this.next = day.add(1, 'day')
      // Today's bills are all there already, so they must lie before this minute.
      const minute = now.hour() * 60 + now.minute()
      const isOver = day.isBefore(now, 'day') || minute > 18 * 60
      this.live(day, shops, isOver ? [8 * 60, 18 * 60] : [minute > 9 * 60 ? 8 * 60 : 0, minute])
    }
    if (this.isOpen) return
    this.isOpen = true
    // Nobody has said yet who brings some of those that are loaded.
    for (const { order } of this.openOrders)
      if (order.billType === 'FX' && order.billStatus === 'D' && Number(order.billNo.slice(-4)) % 3 === 1) {
        order.vehicleID = vehicleOf(this.company, order)?.warehouseID
        order.deliverUserID = undefined
      }
  }

  private shopsBySalesman() {
    const shops = new Map<string, Customer[]>()
    for (const customer of this.company.customers)
      shops.set(customer.salesmanID, [...(shops.get(customer.salesmanID) ?? []), customer])
    return shops
  }

  private live(day: dayjs.Dayjs, shops: Map<string, Customer[]>, [opening, closing]: [number, number]) {
    const date = day.format('YYYY-MM-DD')
    this.random = new Random(Number(date.replaceAll('-', '')))
    for (const bill of this.written) Object.assign(bill, this.handedIn)
    const yesterday = this.book.byDate.get(day.subtract(1, 'day').format('YYYY-MM-DD')) ?? []

    for (const [userID, own] of shops) this.makeRounds(userID, own, day.day() === 0 ? 3 : 8, yesterday)
    this.keepHouse()
    this.payFees(day)
    this.plan((now) => this.moveGoods(now), EVENING)
    this.deliverOrders()
    for (const { part, random, act } of this.work.splice(0).sort((a, b) => a.part - b.part)) {
      const time = CLOCK[Math.floor(opening + part * (closing - opening))]!
      this.random = random
      this.attempt(act, { date, time, ...(part < 0.4 && this.handedIn) })
    }
    this.written = [...(this.book.byDate.get(date) ?? [])]
    for (const open of this.openOrders) open.billStatus = open.order.billStatus
  }

  /** What is refused, as where somebody is counting, is left. */
  private attempt(act: (now: Moment) => void, now: Moment) {
    if (!this.isOpen) return act(now)
    try {
      atTime(`${now.date} ${now.time}`, () => act(now))
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
    }
  }

  /** In the evening the vehicles are emptied, and loaded for the next day. */
  private moveGoods(now: Moment) {
    const userID = this.staffOf('005')[0]!.id
    const vehicles = this.company.warehouses.filter(({ warehouseType }) => warehouseType === 'C')
    const vehicle = this.random.pick(vehicles).warehouseID
    const moves = [
      { outWarehouseID: vehicle, inWarehouseID: MAIN_HOUSE },
      { outWarehouseID: MAIN_HOUSE, inWarehouseID: vehicle, movedFor: 'Y' },
      { outWarehouseID: vehicle, inWarehouseID: RETURN_HOUSE, movedFor: 'A' },
      { outWarehouseID: vehicle, inWarehouseID: MAIN_HOUSE, movedFor: 'B' },
    ] as const
    for (const move of moves)
      this.write({
        ...now,
        ...move,
        userID,
        billType: 'DBD',
        billStatus: this.stateOf('A', 0.2),
        lines: this.lines(4, 3, vehicle),
      })
  }

  private plan(act: (now: Moment) => void, part = this.random.next()) {
    this.work.push({ part, random: this.random.branch(), act })
  }

  private apart(act: () => void) {
    const { random } = this
    this.random = random.branch()
    act()
    this.random = random
  }

  /** Of one type. Where users have left none, the owner does the work. */
  private staffOf(type: string): Staff[] {
    const { staff } = this.company
    const found = staff.filter(({ userTypeCode }) => userTypeCode === type)
    return found.length ? found : staff.slice(0, 1)
  }

  /** A day to dispatch, a day to deliver; a few are called off. What users have taken further, or back, is theirs. */
  private deliverOrders() {
    this.openOrders = this.openOrders.filter(
      ({ order, billStatus }) => isOpenOrder(order) && order.billStatus === billStatus,
    )
    const drivers = this.staffOf('003')
    for (const { order, random } of this.openOrders) {
      const { void: called, done } = kindOf(order)
      this.random = random
      const isCalledOff = random.chance(0.02)
      if (this.isOpen) this.plan((now) => this.takeFurther(order, now, isCalledOff))
      else if (isCalledOff) order.billStatus = called as BillStatus
      else {
        order.billStatus = String.fromCharCode(order.billStatus.charCodeAt(0) + 1) as BillStatus
        order.deliverUserID ??= random.pick(drivers).id
        if (order.billStatus === done) this.plan((now) => this.writeDelivery(order, now))
      }
    }
  }

  /** The next step of an order, as users take it. */
  private takeFurther(order: Bill, now: Moment, isRefused: boolean) {
    const { company, random } = this
    const { warehouseBills } = company
    const [keeper] = this.staffOf('005') as [Staff]
    const drivers = this.staffOf('003')
    const driver = drivers.find(({ id }) => id === order.deliverUserID) ?? random.pick(drivers)
    const by = { deliverUserID: driver.id, vehicleID: order.vehicleID }
    const isOnCredit = random.chance(0.3)
    if (isToSign(order)) {
      if (isRefused) signOrder(company, order, driver, [], () => ({ discountAmt: 0, postings: [] }))
      else if (isIssued(order)) signWhole(company, order, driver, isOnCredit)
      else {
        this.buyMissing(order, now)
        deliver(company, order, driver, isOnCredit)
      }
      for (const bill of this.book.deliveredBy(order)) this.file(bill)
    } else if (!isIssued(order)) dispatch(company, [order], by, '指定车辆')
    else if (order.billStatus === 'A') {
      moveOn(company, [order], 'B', reviewedBy(keeper))
      warehouseBills.request(order)
    } else if (order.billStatus === 'B') {
      this.buyMissing(order, now)
      warehouseBills.issue([warehouseBills.of(order)!], keeper)
    } else {
      const vehicleID = vehicleOf(company, { ...order, ...by })?.warehouseID
      const run = { ...by, warehouseID: order.outWarehouseID!, assistantIDs: order.assistantIDs ?? [] }
      if (vehicleID) warehouseBills.load([warehouseBills.of(order)!], keeper, { ...run, vehicleID })
    }
  }

  /** What was ordered, and doesn't lie where it is to come from. */
  private buyMissing(order: Bill, now: Moment) {
    const { outWarehouseID: inWarehouseID } = order
    if (!inWarehouseID) return
    const ordered = heldLines(order)
    const lines = [...new Set(ordered.map(({ goods }) => goods))].flatMap((goods) => {
      const asked = ordered.filter((line) => line.goods === goods)
      const missing = sum(asked, smallestUnits) - this.company.stock.qtyOf(inWarehouseID, goods)
      return missing > 0 ? lineOf(goods, Math.ceil(missing / goods.salUnitConversion)) : []
    })
    const [keeper] = this.staffOf('005')
    const { supplierID } = this.random.pick(this.company.suppliers)
    if (lines.length) this.buy({ ...now, userID: keeper!.id, supplierID, inWarehouseID }, lines, 'B')
  }

  private writeDelivery(order: Bill, now: Moment) {
    const { userID, customerID, lines, deliverUserID } = order
    const head = { ...now, userID, customerID: customerID!, deliverUserID }
    const { becomes: type, isFree } = kindOf(order)
    const { inWarehouseID } = order
    // What the warehouse has loaded is handed over from the vehicle.
    const outWarehouseID = isIssued(order)
      ? vehicleOf(this.company, order)?.warehouseID
      : order.outWarehouseID
    order.delivery = isFree
      ? this.write({
          ...{ ...head, billType: type!, lines, outWarehouseID, inWarehouseID },
          totalAmt: amountOn(type!, lines),
        })
      : type === 'XSD'
        ? this.sell({ ...head, outWarehouseID }, lines)
        : this.takeBack(head, lines)
  }

  private makeRounds(userID: string, shops: Customer[], most: number, yesterday: readonly Bill[]) {
    const vehicle =
      this.company.warehouses.find(({ salesmanID }) => salesmanID === userID)?.warehouseID ?? MAIN_HOUSE
    const first = this.random.int(0, shops.length - 1)
    const count = this.random.int(Math.ceil(most / 2), most)
    for (let stop = 0; stop < count; stop++) {
      const customer = shops[(first + stop) % shops.length]!
      this.plan(
        (now) => this.visit(customer, vehicle, { ...now, userID }),
        (stop + this.random.next()) / count,
      )
    }
    // He loads again what has left his vehicle.
    const lines = yesterday
      .filter(
        (bill) => bill.outWarehouseID === vehicle && bill.customerID && kindOf(bill).goods && isBooked(bill),
      )
      .flatMap((bill) => bill.lines.map(({ goods, salUnitQty }) => lineOf(goods, salUnitQty)))
    const move = {
      userID,
      billType: 'DBD',
      outWarehouseID: MAIN_HOUSE,
      inWarehouseID: vehicle,
      lines,
    } as const
    this.apart(() => {
      if (lines.length)
        this.plan((now) => this.write({ ...now, ...move, billStatus: this.stateOf('A', 0.1) }))
    })
  }

  private visit(customer: Customer, vehicle: string, now: Moment & { userID: string }) {
    const { random, book } = this
    const { customerID, longitude, latitude } = customer
    const distance = random.int(3, 180)
    const minute = Number(now.time.slice(0, 2)) * 60 + Number(now.time.slice(3))
    const hasFriends = random.chance(0.05)
    const { billNo: visitNo } = book.visit({
      date: now.date,
      beginTime: CLOCK[Math.max(0, minute - random.int(2, 25))],
      endTime: now.time,
      userID: now.userID,
      customerID,
      // So many metres to the east.
      longitude: longitude + distance / 101_000,
      latitude,
      distance,
      photos: random.chance(0.2) ? [random.pick(PICTURES)] : undefined,
      rating: random.chance(0.1) ? random.int(3, 5) : undefined,
      likes: hasFriends ? [this.company.staff[0]!.id] : undefined,
      comments: hasFriends ? [this.comment(now)] : undefined,
    })
    const hasRemark = random.chance(0.1)
    const head: CustomerHead = {
      date: now.date,
      time: now.time,
      billTakenBy: now.billTakenBy,
      moneyTakenBy: now.moneyTakenBy,
      userID: now.userID,
      customerID,
      visitNo,
      remark: hasRemark ? random.pick(REMARKS) : '',
      pictures: hasRemark && random.chance(0.5) ? [random.pick(PICTURES)] : NO_PICTURES,
    }
    this.apart(() => this.collect(head))
    const owedGoods = random.chance(0.15) ? this.owedLines(customerID) : []
    if (random.chance(0.35)) {
      const state = { billStatus: this.stateOf('A', 0.02) }
      const fromVehicle = { ...head, ...state, outWarehouseID: vehicle }
      const bills = [this.sell(fromVehicle, this.lines(5, 3, vehicle))]
      if (random.chance(0.1)) bills.push(this.takeBack({ ...head, ...state }, this.lines(2, 1)))
      if (random.chance(0.05)) {
        const lines = this.lines(2, 1, vehicle).map((line) => ({ ...line, causeDesc: '临期' }))
        const houses = { ...fromVehicle, inWarehouseID: RETURN_HOUSE }
        bills.push(this.write({ ...houses, billType: 'CHD', lines, totalAmt: 0 }))
      }
      if (owedGoods.length) {
        const lines = owedGoods.slice(0, 1)
        bills.push(this.write({ ...fromVehicle, billType: 'HHD', lines, totalAmt: 0 }))
      }
      if (random.chance(0.7))
        this.write({ ...head, ...state, billType: random.chance(0.7) ? 'ZHD' : 'CXD', bills })
    } else if (random.chance(0.45)) this.order(head)
    else if (random.chance(0.05)) this.takeBack(head, this.lines(2, 1))
    else if (owedGoods.length && random.chance(0.3)) {
      const lines = owedGoods
      const postings = [
        paid(
          random.pick(RECEIVING),
          sum(lines, ({ totalAmt }) => totalAmt),
        ),
      ]
      this.write({ ...head, billType: 'DHD', lines, postings })
    }
  }

  private comment({ date, time }: Moment): VisitComment {
    const userID = this.company.staff[0]!.id
    return { userID, text: this.random.pick(COMMENTS), time: `${date} ${time}`, isRead: false }
  }

  private order(head: CustomerHead) {
    const type = this.random.next()
    const wanted = ORDERS.find(([part]) => type < part)![1]
    const owedGoods = this.owedLines(head.customerID)
    if (wanted === 'DH' && !owedGoods.length) return
    // Whom nothing is owed gives something back. What was lent or promised is told of the past alone.
    const isOwed =
      wanted === 'HDD' ? owedGoods.length : !this.isOpen || (wanted !== 'JOD' && wanted !== 'FOD')
    const billType = isOwed ? wanted : 'XTY'
    const chosen = wanted === 'DH' ? [] : this.lines(8, 5)
    const lines = billType === 'DH' || billType === 'HDD' ? owedGoods.slice(0, 2) : chosen
    const house = {
      ...(billType !== 'XTY' && { outWarehouseID: MAIN_HOUSE }),
      ...((billType === 'XTY' || billType === 'CHDD') && { inWarehouseID: RETURN_HOUSE }),
    }
    // Some shops write their orders online.
    const isMall = billType === 'XSY' && Number(head.customerID) % 11 === 0
    const order = this.write({
      ...head,
      ...house,
      billType,
      billStatus: 'A',
      lines,
      ...(isMall && { isMall }),
    })
    this.openOrders.push({ order, random: this.random.branch(), billStatus: 'A' })
  }

  /** Shops pay at once, in part, or later; what was paid in advance is used first. */
  private sell(head: CustomerHead, lines: BillLine[]): Bill {
    const total = sum(lines, (line) => line.totalAmt)
    const { prePayAmt } = this.book.brandBalanceOf(head.customerID, GENERAL_BRAND)
    const fromAdvance = Math.min(total, prePayAmt)
    const share = this.random.pick([1, 1, 1, 1, 0.5, 0, 0])
    const payAmt = money((total - fromAdvance) * share)
    const postings = [
      advanced(-fromAdvance),
      paid(this.random.pick(RECEIVING), payAmt),
      owed(money(total - fromAdvance - payAmt)),
    ]
    return this.write({ ...head, billType: 'XSD', lines, postings })
  }

  private takeBack(head: CustomerHead, lines: BillLine[]): Bill {
    const postings = [paid(CASH, -sum(lines, (line) => line.totalAmt))]
    return this.write({ ...head, billType: 'XST', inWarehouseID: RETURN_HOUSE, lines, postings })
  }

  /** Debts are collected, the oldest first, and now and then something is paid in advance. */
  private collect(head: CustomerHead) {
    const { random, book } = this
    const { arrearAmt } = book.brandBalanceOf(head.customerID, GENERAL_BRAND)
    const account = random.pick(RECEIVING)
    if (arrearAmt > 0 && random.chance(0.6)) {
      const totalAmt = random.chance(0.8) ? arrearAmt : money(arrearAmt / 2)
      const postings = [paid(account, totalAmt), owed(-totalAmt)]
      const clearings = book.debtsPaidBy(head.customerID, totalAmt)
      this.write({ ...head, billType: 'SKD', payType: 'B', totalAmt, postings, clearings })
    } else if (!arrearAmt && random.chance(0.01)) {
      const totalAmt = random.int(2, 10) * 500
      // The first of them is the general one.
      const brandID = random.chance(0.4)
        ? random.pick(this.company.financialBrands.slice(1)).value
        : GENERAL_BRAND
      const postings = [paid(account, totalAmt), advanced(totalAmt, brandID)]
      this.write({ ...head, billType: 'SKD', payType: 'A', totalAmt, postings })
    }
  }

  private keepHouse() {
    const { random, company } = this
    const keeper = random.pick(this.staffOf('005')).id
    for (let purchase = random.int(3, 5); purchase > 0; purchase--)
      this.plan((now) => {
        const { supplierID } = this.random.pick(company.suppliers)
        this.buy({ ...now, userID: keeper, supplierID, inWarehouseID: MAIN_HOUSE }, this.lines(12, 18))
      })
    if (random.chance(0.3))
      this.plan((now) => {
        if (!this.returned.length) return
        const lines = this.atCost(this.returned).map((line) => ({ ...line, causeDesc: '破损' }))
        this.returned = []
        const postings = [
          paid(
            BANK,
            sum(lines, (line) => line.totalAmt),
          ),
        ]
        const { supplierID } = this.random.pick(company.suppliers)
        const head = { ...now, userID: keeper, supplierID, outWarehouseID: RETURN_HOUSE }
        this.write({ ...head, billType: 'CGT', lines, postings })
      })
    // One warehouse is always being counted; users bring the last count to an end, and begin others.
    if (random.chance(0.15) || !this.openCount)
      this.plan((now) => {
        if (this.isOpen) return
        this.apart(() => this.openCount?.billStatus === 'A' && this.finishCount(this.openCount))
        const lines = this.lines(20, 2)
        const head = { ...now, userID: keeper, inWarehouseID: COUNTED_HOUSE, lines, totalAmt: 0 }
        this.openCount = this.write({ ...head, billType: 'PKD', billStatus: 'A' })
      })
  }

  private buy(
    head: Moment & { userID: string; supplierID: string; inWarehouseID: string },
    chosen: readonly BillLine[],
    billStatus = this.stateOf('A', 0.03),
  ) {
    const { supplierID } = head
    const lines = this.atCost(chosen)
    const total = sum(lines, (line) => line.totalAmt)
    const { arrearAmt, prePayAmt } = this.book.brandBalanceOf(supplierID, GENERAL_BRAND)
    const remark = arrearAmt > 0 ? '付清上次货款' : ''
    const filled = Math.ceil(total / 5000) * 5000 - prePayAmt
    // One supplier is paid with the next delivery, another's advance is first filled up to a round sum, the third is
    // paid at once.
    const postings = [
      [paid(BANK, -arrearAmt), owed(-arrearAmt), owed(total)],
      [paid(BANK, -filled), advanced(money(filled - total))],
      [paid(BANK, -total)],
    ][Number(supplierID) % 3]
    this.write({ ...head, billType: 'CGD', billStatus, lines, remark, postings })
  }

  /** Now and then something was missing, or more. */
  private finishCount(bill: Bill) {
    for (const line of bill.lines)
      line.bookQty = smallestUnits(line) + (this.random.chance(0.3) ? this.random.int(-2, 2) : 0)
    this.book.setStatus(bill, 'B')
  }

  private atCost(lines: readonly BillLine[]): BillLine[] {
    return lines.map(({ goods, salUnitQty }) => lineOf(goods, salUnitQty, costPrices(goods)))
  }

  private payFees(day: dayjs.Dayjs) {
    const { random, company } = this
    const userID = this.staffOf('006')[0]!.id
    const pay = (feeName: string, payType: string, totalAmt: number, customerID?: string) =>
      this.plan((now) => {
        const postings = [paid(totalAmt > 1000 ? BANK : CASH, -totalAmt)]
        const head = { ...now, userID, customerID, feeName, payType }
        const billStatus = this.random.chance(0.7)
          ? 'C'
          : this.random.pick(['A', 'B', 'B', 'B', 'D', 'E'] as const)
        this.write({ ...head, billType: 'FYD', billStatus, totalAmt, postings })
      })
    for (const [name, kind, least, most] of DAILY_FEES) pay(name, kind, random.int(least, most))
    const monthly = MONTHLY_FEES[day.date() as keyof typeof MONTHLY_FEES]
    if (monthly) pay(monthly[0], monthly[1], monthly[2])
    if (random.chance(0.3))
      pay(...DISPLAY_FEE, random.int(1, 6) * 50, random.pick(company.customers).customerID)
  }

  private write(draft: Draft): Bill {
    return this.file(this.isOpen ? postBills(this.company, [draft])[0]! : this.book.add(draft))
  }

  private file(bill: Bill): Bill {
    if (bill.inWarehouseID === RETURN_HOUSE && kindOf(bill).goods && isBooked(bill))
      this.returned.push(...bill.lines)
    bill.isPrinted = this.random.chance(0.6)
    return bill
  }

  /** Most bills are approved; this part of them is still in the first state, and a few were undone. */
  private stateOf(first: BillStatus, part: number): BillStatus {
    const chance = this.random.next()
    return chance < part ? first : chance > 0.995 ? 'D' : chance > 0.98 ? 'C' : 'B'
  }

  /** What a customer has still to get from his first order meeting. */
  private owedLines(customerID: string): BillLine[] {
    const meets = this.isOpen ? owedMeets(this.company, customerID) : this.orderMeets.get(customerID)
    const { salOrderMeetID, items = [] } = meets?.[0] ?? {}
    return items.flatMap(({ goods, isLargess, qty }) => {
      const salUnitQty = Math.floor(qty / goods.salUnitConversion)
      const prices = isLargess === 'L' ? pricesOf(goods, 0) : undefined
      return salUnitQty ? { ...lineOf(goods, salUnitQty, prices, isLargess), salOrderMeetID } : []
    })
  }

  /** Half of what is traded are the bestsellers; now and then they are sold below their price, or given. */
  private lines(most: number, mostUnits: number, vehicle = ''): BillLine[] {
    const { random } = this
    const range = this.carried.get(vehicle) ?? this.company.goods
    return Array.from({ length: random.int(1, most) }, () => {
      const picked = random.pick(random.chance(0.5) ? this.bestsellers : range)
      const goods = picked.salUnitPrice ? picked : this.bestsellers[0]!
      const salUnitQty = random.int(1, mostUnits)
      const kind = random.next()
      if (kind < 0.03) return lineOf(goods, 1, pricesOf(goods, 0), 'L')
      return lineOf(goods, salUnitQty, kind < 0.15 ? pricesOf(goods, 0.95) : undefined)
    })
  }
}

import dayjs from 'dayjs'
import { toFixedRe } from '../../src/domain/rounding.ts'
import { now } from '../clock.ts'
import type { Company } from '../company.ts'
import { Refusal } from '../route.ts'
import { billsMatching } from './billsMatching.ts'
import { isVoid, kindOf, type BillStatus, type BillType } from './billKinds.ts'
import { countText, vehicleOf } from './billTexts.ts'
import { smallestUnits, type Bill, type BillLine, type Book } from './book.ts'
import type { Goods } from './goods.ts'
import { isSameGoods, matchLines } from './lineMatching.ts'
import { money, sum } from './money.ts'
import type { Staff } from './people.ts'
import { carry, moveOn } from './posting.ts'
import { inUnits } from './stocktaking.ts'

/** What the keeper deals with for one order: goods that leave a warehouse ("CK"), or come back into one ("RK"). */
export interface WarehouseBill {
  billNo: string
  type: 'CK' | 'RK'
  /** "A" waits, "B" is issued or received, "C" lies on its vehicle or is with the customer, "D" is void. */
  status: 'A' | 'B' | 'C' | 'D'
  order: Bill
  /** What it asks for and, line by line, what has really moved. */
  lines: readonly BillLine[]
  moved: readonly BillLine[]
  warehouseID?: string
  vehicleID?: string
  /** yyyy-mm-dd hh:mm */
  written: string
  movedAt: string
  movedBy: string
  remark: string
}

/** What was put on a vehicle at one time, in the order of its stops. */
export interface Loading {
  billNo: string
  time: string
  userID: string
  warehouseID: string
  vehicleID: string
  deliverUserID: string
  assistantIDs: readonly string[]
  bills: WarehouseBill[]
}

/** Orders that go through the warehouse. The older kinds are brought without it; their past bills are only history. */
export const ISSUED = ['FX', 'DH'] as const satisfies BillType[]
export const isIssued = ({ billType }: Bill) => (ISSUED as readonly string[]).includes(billType)
const PAST_DAYS = 30

const NOW = 'YYYY-MM-DD HH:mm'

/** Large units weigh 6 to 13 kg, and ten of them fill a third of a cubic metre. */
export function sizeOf(lines: readonly BillLine[]) {
  const boxes = (line: BillLine) => smallestUnits(line) / line.goods.salUnitConversion
  const number = ({ goods }: BillLine) => Number(goods.itemID)
  return {
    weight: sum(lines, (line) => money(boxes(line) * (6 + (number(line) % 8)))),
    volume: sum(lines, (line) => money(boxes(line) * (0.02 + (number(line) % 3) * 0.01))),
  }
}

/** The same line with other quantities, at its own prices. */
export function withQuantities(
  line: BillLine,
  qty: Pick<BillLine, 'salUnitQty' | 'midUnitQty' | 'invUnitQty'>,
  sets = line.plan?.sets,
): BillLine {
  const { salUnitPrice, midUnitPrice, invUnitPrice } = line.prices ?? line.goods
  const changed = { ...line, ...qty, ...(line.plan && { plan: { ...line.plan, sets: sets! } }) }
  if (smallestUnits(changed) === smallestUnits(line)) return { ...changed, totalAmt: line.totalAmt }
  const amount = qty.salUnitQty * salUnitPrice + qty.midUnitQty * midUnitPrice + qty.invUnitQty * invUnitPrice
  return { ...changed, totalAmt: line.part === 'XH' ? 0 : toFixedRe(amount) }
}

/** What is left of some lines after others were taken from them. */
function leftOf(lines: readonly BillLine[], taken: readonly BillLine[]): BillLine[] {
  const quantities = (list: readonly BillLine[]) => new Map(list.map((line) => [line, smallestUnits(line)]))
  // A line that was taken as it is stands in both.
  const [left, pool] = [quantities(lines), quantities(taken)]
  function take(line: BillLine, part: BillLine) {
    const qty = Math.min(left.get(line)!, pool.get(part)!)
    left.set(line, money(left.get(line)! - qty))
    pool.set(part, money(pool.get(part)! - qty))
  }
  for (const [line, part] of matchLines(lines, taken).found) take(line, part)
  // What was taken beyond a line came from others of its goods.
  for (const line of lines) for (const part of taken) if (isSameGoods(line, part)) take(line, part)
  return lines.flatMap((line) => {
    const qty = left.get(line)!
    return qty ? withQuantities({ ...line, plan: undefined }, inUnits(line.goods, qty)) : []
  })
}

/** The keeper's bills. Stock and orders go with each of their steps. */
export class WarehouseBills {
  readonly bills: WarehouseBill[] = []
  readonly loadings: Loading[] = []
  private readonly latest = new Map<string, WarehouseBill>()
  isTold = false

  constructor(private readonly company: Company) {}

  /** The one that holds for an order, for its way out or back. */
  of({ billNo }: Bill, type: WarehouseBill['type'] = 'CK'): WarehouseBill | undefined {
    const bill = this.latest.get(type + billNo)
    return bill?.status === 'D' ? undefined : bill
  }

  with(billNo: unknown): WarehouseBill {
    const bill = this.bills.find((each) => each.billNo === billNo)
    if (!bill) throw new Refusal('单据不存在')
    return bill
  }

  /** What the customer can sign for: what has really left, and what he gives back. */
  leftFor(order: Bill): readonly BillLine[] {
    const outbound = isIssued(order) && this.of(order)
    if (!outbound || outbound.status === 'A') return order.lines
    return [...outbound.moved.filter(smallestUnits), ...order.lines.filter(({ part }) => part === 'XT')]
  }

  /** How much of an ordered line was issued; all of it, as long as nobody has dealt with it. */
  issuedOf(order: Bill, line: BillLine): BillLine {
    const outbound = this.of(order)
    return outbound?.moved[outbound.lines.indexOf(line)] ?? line
  }

  private add(
    draft: Pick<WarehouseBill, 'type' | 'order' | 'lines'> & Partial<WarehouseBill>,
    book = this.company.book,
  ) {
    const written = draft.written ?? now().format(NOW)
    const bill: WarehouseBill = {
      status: 'A',
      moved: draft.lines,
      movedAt: '',
      movedBy: '',
      remark: draft.order.remark,
      ...draft,
      written,
      billNo: book.nextNumber(draft.type, written.slice(0, 10)),
    }
    this.bills.push(bill)
    this.latest.set(bill.type + bill.order.billNo, bill)
    return bill
  }

  /** An approved order goes to the warehouse. What the customer gives back doesn't lie there. */
  request(order: Bill) {
    const lines = order.lines.filter(({ part }) => part !== 'XT')
    return this.add({ type: 'CK', order, lines, warehouseID: order.outWarehouseID })
  }

  private check(bills: readonly WarehouseBill[], states: string, what: string) {
    if (!bills.length) throw new Refusal('请选择单据')
    if (new Set(bills).size < bills.length) throw new Refusal('单据重复')
    const late = bills.find(({ status }) => !states.includes(status))
    if (late) throw new Refusal(`单据${late.billNo}${statusTextOf(late)}，不能${what}`)
  }

  /** The goods leave their warehouse; `moved` is what really goes of a single bill. */
  issue(bills: readonly WarehouseBill[], user: Staff, moved?: readonly BillLine[]) {
    this.check(bills, 'A', '出库')
    carry(
      this.company,
      bills.map(({ lines, warehouseID }) => ({ lines: moved ?? lines, from: warehouseID })),
    )
    for (const bill of bills) this.move(bill, 'B', user, { moved: moved ?? bill.lines })
    this.follow(bills, 'C')
  }

  /** What still stands in the warehouse is issued at the same time. */
  load(
    bills: readonly WarehouseBill[],
    user: Staff,
    run: Pick<Loading, 'warehouseID' | 'vehicleID' | 'deliverUserID' | 'assistantIDs'>,
  ) {
    this.check(bills, 'AB', '装车')
    const other = bills.find(({ warehouseID }) => warehouseID !== run.warehouseID)
    if (other) throw new Refusal(`单据${other.billNo}不属于所选出货仓库`)
    if (run.vehicleID === run.warehouseID) throw new Refusal('出货仓库和配送车辆不能相同')
    carry(
      this.company,
      bills.map(({ status, moved, warehouseID }) => ({
        lines: moved,
        from: status === 'A' ? warehouseID : undefined,
        into: run.vehicleID,
      })),
    )
    for (const bill of bills)
      this.move(bill, 'C', user, {
        vehicleID: run.vehicleID,
        ...(bill.status === 'B' && { movedAt: bill.movedAt, movedBy: bill.movedBy }),
      })
    this.note(now().format(NOW), user.id, run, bills)
    const { deliverUserID, vehicleID, assistantIDs } = run
    this.follow(bills, 'D', { deliverUserID, vehicleID, assistantIDs })
  }

  private note(
    time: string,
    userID: string,
    run: Pick<Loading, 'warehouseID' | 'vehicleID' | 'deliverUserID' | 'assistantIDs'>,
    bills: readonly WarehouseBill[],
    book = this.company.book,
  ) {
    const billNo = book.nextNumber('ZC', time.slice(0, 10))
    this.loadings.push({ billNo, time, userID, ...run, bills: [...bills] })
  }

  /** What came back on a vehicle goes into a warehouse; what isn't received stays on the vehicle. */
  receive(
    bills: readonly WarehouseBill[],
    user: Staff,
    { warehouseID, remark }: Pick<WarehouseBill, 'warehouseID' | 'remark'>,
    moved?: readonly BillLine[],
  ) {
    this.check(bills, 'A', '入库')
    carry(
      this.company,
      bills.map(({ lines, vehicleID }) => ({ lines: moved ?? lines, from: vehicleID, into: warehouseID })),
    )
    for (const bill of bills)
      this.move(bill, 'B', user, {
        moved: moved ?? bill.lines,
        warehouseID,
        remark: [bill.remark, remark].filter(Boolean).join('；'),
      })
  }

  private move(
    bill: WarehouseBill,
    status: WarehouseBill['status'],
    user: Staff,
    more: Partial<WarehouseBill>,
  ) {
    Object.assign(bill, { movedAt: now().format(NOW), movedBy: user.id }, more, { status })
  }

  private follow(bills: readonly WarehouseBill[], status: BillStatus, more?: Partial<Bill>) {
    moveOn(
      this.company,
      bills.map(({ order }) => order),
      status,
      more,
    )
  }

  /** Somebody else's vehicle brings an order that is loaded: its goods change over. */
  reload(order: Bill, vehicleID: string) {
    const outbound = this.of(order)
    if (outbound?.status !== 'C' || !isIssued(order) || outbound.vehicleID === vehicleID) return
    carry(this.company, [{ lines: outbound.moved, from: outbound.vehicleID, into: vehicleID }])
    outbound.vehicleID = vehicleID
  }

  /** The customer has signed for these lines: the keeper gets back what he refused, and what he gave. */
  bringBack(order: Bill, signed: readonly BillLine[]) {
    const outbound = this.of(order)
    if (!outbound) return
    const given = signed.filter(({ part }) => part === 'XT' || part === 'XH')
    const lines = [...leftOf(outbound.moved, signed), ...given]
    if (lines.length) this.add({ type: 'RK', order, lines, vehicleID: outbound.vehicleID })
  }

  /** Before a receipt is taken back: what the keeper has put away can't be on the vehicle again. */
  checkReturn(orders: readonly Bill[]) {
    const received = orders.map((order) => this.of(order, 'RK')).find((bill) => bill?.status === 'B')
    if (received) throw new Refusal(`入库单${received.billNo}已入库，不能撤销签收`)
  }

  /** Orders go a step back, and their goods with them: to the state "A" to "D". */
  stepBack(orders: readonly Bill[], to: BillStatus) {
    if (to === 'D')
      for (const order of orders) {
        const inbound = this.of(order, 'RK')
        if (inbound) inbound.status = 'D'
      }
    const bills = orders.flatMap((order) => this.of(order) ?? [])
    if (to === 'A') for (const bill of bills) bill.status = 'D'
    if (to === 'B') {
      carry(
        this.company,
        bills.map(({ moved, warehouseID }) => ({ lines: moved, into: warehouseID })),
      )
      for (const bill of bills)
        Object.assign(bill, { status: 'A', moved: bill.lines, movedAt: '', movedBy: '' })
    }
    if (to === 'C') {
      carry(
        this.company,
        bills.map(({ moved, vehicleID }) => ({ lines: moved, from: vehicleID })),
      )
      for (const bill of bills) Object.assign(bill, { status: 'B', vehicleID: undefined })
      for (const loading of this.loadings)
        loading.bills = loading.bills.filter((bill) => !bills.includes(bill))
    }
  }

  /** The warehouse's part in the past month, told once. Of the rare kinds of orders it has the latest, however old. */
  recall(book: Book) {
    if (this.isTold) return
    this.isTold = true
    const from = dayjs(this.company.today).subtract(PAST_DAYS, 'day').format('YYYY-MM-DD')
    const rare = (['HDD', 'JOD', 'FOD'] as const).flatMap((type) =>
      billsMatching(book, { types: [type], states: [kindOf({ billType: type }).done as BillStatus] }).slice(
        0,
        5,
      ),
    )
    this.found([...rare.reverse(), ...billsMatching(book, { types: ISSUED, from }).reverse()], book)
  }

  /**
   * Enters orders that stand in the books already, as far as they have come. What waits lies in its warehouse, what is
   * loaded on its vehicle.
   */
  found(orders: readonly Bill[], book: Book = this.company.book) {
    const keeper = this.company.staff.find(({ userTypeCode }) => userTypeCode === '005')!.id
    const { today } = this.company
    const firstDay = dayjs(today).subtract(PAST_DAYS, 'day').format('YYYY-MM-DD')
    /** Today's work was done early, but not later than now. */
    const [early] = ['07:30', now().format('HH:mm')].sort()
    const runs = new Map<string, WarehouseBill[]>()
    /** Nobody has put these away yet. */
    const latest = new Set(orders.filter((order) => isVoid(order) && stateOf(order)).slice(-3))
    for (const order of orders) {
      const state = stateOf(order)
      if (!state) continue
      const day = (days: number, time: string) => {
        const date = dayjs(order.date).add(days, 'day').format('YYYY-MM-DD')
        return date < today ? `${date > firstDay ? date : firstDay} ${time}` : `${today} ${early}`
      }
      const vehicle = vehicleOf(this.company, order)?.warehouseID
      const outbound = this.add(
        {
          type: 'CK',
          status: state,
          order,
          lines: order.lines.filter(({ part }) => part !== 'XT'),
          warehouseID: order.outWarehouseID,
          vehicleID: state === 'C' ? vehicle : undefined,
          written: `${order.date} ${order.time}`,
          ...(state !== 'A' && { movedAt: day(2, '17:10'), movedBy: keeper }),
        },
        book,
      )
      if (state === 'A') this.provide(outbound)
      const isOnTheWay = isIssued(order) && order.billStatus === 'D'
      if (isOnTheWay) this.put(outbound.lines, vehicle)
      if (state === 'C' && vehicle) {
        const run = `${day(3, '07:30')} ${vehicle}`
        runs.set(run, [...(runs.get(run) ?? []), outbound])
      }
      if (isVoid(order)) {
        // Nobody was there, or wanted it: it came back in the evening.
        const isWaiting = latest.has(order)
        if (isWaiting) this.put(outbound.lines, vehicle)
        const came = { written: day(3, '18:20'), vehicleID: vehicle, warehouseID: undefined }
        const received: Partial<WarehouseBill> = {
          status: 'B',
          warehouseID: order.outWarehouseID,
          movedAt: day(4, '08:20'),
          movedBy: keeper,
        }
        const { lines } = outbound
        this.add({ type: 'RK', order, lines, ...came, ...(!isWaiting && received) }, book)
      }
    }
    for (const [key, bills] of runs) {
      const { deliverUserID = '', assistantIDs = [] } = bills[0]!.order
      const { warehouseID = '', vehicleID = '' } = bills[0]!
      const run = { warehouseID, vehicleID, deliverUserID, assistantIDs }
      this.note(key.slice(0, 16), keeper, run, bills, book)
    }
  }

  private put(lines: readonly BillLine[], id?: string) {
    const warehouse = this.company.warehouses.find(({ warehouseID }) => warehouseID === id)
    if (!warehouse) return
    this.company.stock.move(lines.map((line) => ({ warehouse, goods: line.goods, qty: smallestUnits(line) })))
  }

  /** The company has bought what was ordered in the past. */
  private provide({ lines, warehouseID }: WarehouseBill) {
    const waiting = this.bills.filter((bill) => bill.status === 'A' && bill.warehouseID === warehouseID)
    const promised = (goods: Goods) =>
      sum(
        waiting.flatMap((bill) => bill.lines.filter((line) => line.goods === goods)),
        smallestUnits,
      )
    for (const line of lines) {
      const { goods } = line
      const missing = money(promised(goods) - this.company.stock.qtyOf(warehouseID!, goods))
      if (missing > 0) this.put([{ ...line, ...inUnits(goods, missing) }], warehouseID)
    }
  }
}

/** How far the goods of an order in the books have come; nothing while the warehouse hasn't heard of it. */
function stateOf(order: Bill): WarehouseBill['status'] | undefined {
  const { billStatus } = order
  if (isVoid(order)) return order.deliverUserID ? 'C' : undefined
  if (isIssued(order)) return ({ B: 'A', C: 'B', D: 'C', E: 'C' } as const)[billStatus as 'B']
  return billStatus === kindOf(order).done ? 'C' : undefined
}

const STATES = { CK: ['待出库', '已出库', '已装车', '已作废'], RK: ['待入库', '已入库', '已红冲', '已作废'] }
export const statusTextOf = ({ type, status }: Pick<WarehouseBill, 'type' | 'status'>) =>
  STATES[type][status.charCodeAt(0) - 65]!

/** What the lists say of quantities: "12大3小", and how much there is to carry. */
export function totalsOf(lines: readonly BillLine[]) {
  const { weight, volume } = sizeOf(lines)
  return {
    billQtyStr: countText(lines),
    billSalQty: sum(lines, ({ salUnitQty }) => salUnitQty),
    billMidQty: sum(lines, ({ midUnitQty }) => midUnitQty),
    billInvQty: sum(lines, ({ invUnitQty }) => invUnitQty),
    weight,
    volume,
    weightStr: weight ? `${weight}KG` : '',
    volumeStr: volume ? `${volume}m³` : '',
  }
}

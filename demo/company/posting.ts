import { now } from '../clock.ts'
import type { Company } from '../company.ts'
import { Refusal } from '../route.ts'
import { isBooked, isUndone, kindOf, stateBefore, statusText } from './billKinds.ts'
import {
  isCleared,
  partnerOf,
  smallestUnits,
  type Bill,
  type BillLine,
  type BillStatus,
  type Draft,
  type Posting,
} from './book.ts'
import { costsAfter } from './costs.ts'
import { CREDIT_LIMIT } from './customers.ts'
import { usualPrices } from './goodsFile.ts'
import { checkMoneyTaken } from './handIn.ts'
import { money, sum } from './money.ts'
import { owedGoodsOf, type OwedGoods } from './orderMeets.ts'
import type { Staff } from './people.ts'
import type { Move } from './stock.ts'
import { countedHouses } from './stocktaking.ts'

/** Who approves a bill, and when. */
export const reviewedBy = ({ id }: Staff) => ({
  reviewerID: id,
  reviewTime: now().format('YYYY-MM-DD HH:mm'),
})

/** What a bill is about to do to stock and money, or to take back. */
export interface Change {
  bill: Draft | Bill
  sign: 1 | -1
}

/**
 * Enters new bills that belong together, all with one customer or supplier. Stock, owed goods and balances take all
 * of them or, when one is refused, none.
 */
export function postBills(company: Company, drafts: readonly Draft[]): Bill[] {
  carryOut(
    company,
    drafts.filter(isBooked).map((bill) => ({ bill, sign: 1 })),
  )
  for (const draft of drafts)
    if (draft.customerID)
      for (const line of draft.lines ?? []) line.usualPrices = usualPrices(company, draft, line)
  return drafts.map((draft) => company.book.add(draft))
}

/**
 * Moves bills on to another state: approved, struck, called off. What they did to stock and money follows; where it
 * can't, nothing changes. `more` is what else becomes of them.
 */
export function moveOn(
  company: Company,
  bills: readonly Bill[],
  billStatus: BillStatus,
  more: Partial<Bill> = {},
) {
  carryOut(
    company,
    bills.flatMap((bill): Change[] => {
      const next = { ...bill, ...more, billStatus }
      if (isBooked(bill) === isBooked(next)) return []
      return [isBooked(next) ? { bill: next, sign: 1 } : { bill, sign: -1 }]
    }),
  )
  for (const bill of bills) {
    Object.assign(bill, more)
    company.book.setStatus(bill, billStatus)
  }
}

/**
 * Undoes booked bills, all of them or, when one can't be, none. They stay in the books, but no longer count. An order
 * whose goods have all come back waits for its delivery again.
 */
export function strike(company: Company, bills: readonly Bill[]) {
  const open = bills.filter((bill) => !isUndone(bill))
  const [first] = open
  if (!first) throw new Refusal(`单据${statusText(bills[0]!)}，不能重复操作`)
  const early = open.find((bill) => !isBooked(bill))
  if (early) throw new Refusal(`单据${statusText(early)}，不能红冲`)
  const cleared = open.find(isCleared)
  if (cleared) throw new Refusal(`单据${cleared.billNo}的欠款已收，请先红冲收款单`)
  checkMoneyTaken(open)
  for (const bill of open) checkPair(company, bill, open)
  company.materials.checkStruck(open)
  const orders = ordersUndoneBy(company, open)
  company.warehouseBills.checkReturn(orders)
  moveOn(company, open, kindOf(first).struck as BillStatus)
  for (const bill of open) closeCover(company, bill)
  company.warehouseBills.stepBack(orders, 'D')
  for (const order of orders)
    moveOn(company, [order], stateBefore(order), { delivery: undefined, signState: undefined })
}

function ordersUndoneBy({ book }: Company, struck: readonly Bill[]): Bill[] {
  const isBack = (bill: Bill) => isUndone(bill) || struck.includes(bill)
  const orders = new Set(struck.flatMap((bill) => book.orderBehind(bill) ?? []))
  return [...orders].filter((order) => book.deliveredBy(order).every(isBack))
}

/** A sale and a return that were settled as one go together: the money stands on one of them. */
function checkPair({ book }: Company, { coverNo }: Bill, struck: readonly Bill[]) {
  const cover = book.billWith(coverNo)
  const pair = (cover?.bills ?? []).filter(
    (bill) => (bill.billType === 'XSD' || bill.billType === 'XST') && isBooked(bill),
  )
  const isTorn = new Set(pair.map((bill) => struck.includes(bill))).size > 1
  const isApart = pair.every(
    ({ billNo, totalAmt, postings }) => !totalAmt || postings.length || billNo === cover!.openBillNo,
  )
  if (isTorn && !isApart) throw new Refusal(`销售和退货是一起结算的，请红冲综合单据${cover!.billNo}`)
}

/** Calls a bill off that nobody has dealt with yet. */
export function callOff(company: Company, bill: Bill) {
  if (bill.billStatus !== 'A') throw new Refusal(`单据${statusText(bill)}，不能作废`)
  moveOn(company, [bill], kindOf(bill).void as BillStatus)
  closeCover(company, bill)
}

/** A composite bill goes with the last of its parts. */
function closeCover({ book }: Company, { coverNo }: Bill) {
  const cover = coverNo && book.billWith(coverNo)
  if (cover && cover.bills!.every(isUndone)) book.setStatus(cover, 'C')
}

/** Settles a bill that was entered without its payment. */
export function settle(company: Company, bill: Bill, payment: Pick<Bill, 'discountAmt' | 'postings'>) {
  checkBalances(company, [{ bill: { ...bill, postings: payment.postings }, sign: 1 }])
  bill.discountAmt = payment.discountAmt
  bill.totalAmt = money(bill.totalAmt - payment.discountAmt)
  company.book.settle(bill, payment.postings)
}

/** Where somebody is counting, goods neither come nor go. */
function checkFreeze(company: Company, houses: readonly (string | undefined)[]) {
  if (!houses.length) return
  const counted = countedHouses(company)
  const frozen = houses.find((id) => id && counted.includes(id))
  const house = company.warehouses.find(({ warehouseID }) => warehouseID === frozen)
  if (house) throw new Refusal(`${house.warehouseName}正在盘点，不能出入库`)
}

const movedHouses = (changes: readonly Change[]) =>
  changes
    .filter(({ bill }) => kindOf(bill).goods && bill.lines?.length && bill.billType !== 'PKD')
    .flatMap(({ bill }) => [bill.outWarehouseID, bill.inWarehouseID])

/** Goods on their way between a warehouse, the yard and a vehicle. */
export interface Carriage {
  lines: readonly BillLine[]
  from?: string
  into?: string
}

/** Goods change places, and nobody buys or sells them. All of them go or, where one isn't there, none. */
export function carry(company: Company, carriages: readonly Carriage[]) {
  checkFreeze(
    company,
    carriages.flatMap(({ from, into }) => [from, into]),
  )
  const houseOf = (id: string | undefined) => company.warehouses.find(({ warehouseID }) => warehouseID === id)
  company.stock.move(
    carriages.flatMap(({ lines, from, into }) =>
      lines.flatMap((line): Move[] => {
        const { goods, productionDate } = line
        const qty = smallestUnits(line)
        const [source, target] = [houseOf(from), houseOf(into)]
        return [
          ...(source && qty ? [{ warehouse: source, goods, qty: -qty, productionDate }] : []),
          ...(target && qty ? [{ warehouse: target, goods, qty, productionDate }] : []),
        ]
      }),
    ),
  )
}

function carryOut(company: Company, changes: readonly Change[]) {
  checkFreeze(company, movedHouses(changes))
  checkBalances(company, changes)
  const owed = owedAfter(company, changes)
  company.materials.checkPromises(changes)
  checkHouses(company, changes)
  const costs = costsAfter(company, changes)
  company.stock.move(
    changes.flatMap(({ bill, sign }) =>
      movesOf(company, bill).map((move) => ({ ...move, qty: sign * move.qty })),
    ),
  )
  for (const [item, qty] of owed) item.qty = qty
  for (const { bill, sign } of changes)
    if (sign > 0) for (const line of bill.lines ?? []) line.costPrice = line.goods.costPrice
  for (const [goods, costPrice] of costs) goods.costPrice = costPrice
}

/** Nobody uses advances that were not paid, and no customer buys on credit beyond his limit. */
function checkBalances(company: Company, changes: readonly Change[]) {
  for (const partner of new Set(changes.map(({ bill }) => partnerOf(bill))))
    if (partner) {
      const own = changes.filter(({ bill }) => partnerOf(bill) === partner)
      checkBalance(company, partner, own as [Change, ...Change[]])
    }
}

function checkBalance({ book }: Company, partner: string, changes: readonly [Change, ...Change[]]) {
  const [first] = changes
  const rises = changes.flatMap(({ bill, sign }) =>
    (bill.postings ?? []).map((posting) => ({
      partnerID: partner,
      ...posting,
      amount: sign * posting.amount,
    })),
  )
  const rise = (field: Posting['field'], isMeant = (_: Posting) => true) =>
    sum(rises, (posting) => (posting.field === field && isMeant(posting) ? posting.amount : 0))
  for (const { id, partnerID } of rises) {
    const more = rise('prePayAmt', (posting) => posting.id === id && posting.partnerID === partnerID)
    if (more < 0 && book.brandBalanceOf(partnerID, id).prePayAmt + more < 0)
      throw new Refusal(
        `${first.bill.customerID ? '预收' : '预付'}${first.sign > 0 ? '余额不足，请重新结算' : '款已使用，不能红冲'}`,
      )
  }

  const { arrearAmt } = book.balanceOf(partner)
  const more = rise('arrearAmt')
  const isSale = !!first.bill.customerID && !first.bill.clearings?.length
  if (isSale && first.sign > 0 && more > 0 && arrearAmt + more > CREDIT_LIMIT)
    throw new Refusal(`超出信用额度：额度￥${CREDIT_LIMIT}，已欠￥${arrearAmt}，本单挂账￥${more}`)
}

type Carrier = Pick<Draft, 'billType' | 'outWarehouseID' | 'inWarehouseID' | 'hasLeft'> & {
  lines?: readonly BillLine[]
}
/** What a bill takes out of a warehouse and brings into one, once it counts. */
export function movesOf({ warehouses }: Company, bill: Carrier): Move[] {
  const { goods: way } = kindOf(bill)
  if (!way || !bill.lines?.length) return []
  const houseOf = (id: string | undefined) => warehouses.find(({ warehouseID }) => warehouseID === id)
  const from = way === 'in' ? undefined : houseOf(bill.outWarehouseID)
  const out = from && bill.hasLeft ? { ...from, isOverOut: 'Y' as const } : from
  const into = way === 'out' ? undefined : houseOf(bill.inWarehouseID)
  const moves: Move[] = []
  for (const line of bill.lines) {
    const { goods, productionDate } = line
    const qty = money(smallestUnits(line) - (line.bookQty ?? 0))
    const backDate = out ? (line.returnProductionDate ?? productionDate) : productionDate
    if (out) moves.push({ warehouse: out, goods, qty: -qty, productionDate })
    if (into) moves.push({ warehouse: into, goods, qty, productionDate: backDate })
  }
  return moves
}

/** Goods need a place to leave and one to come to. */
function checkHouses({ warehouses }: Company, changes: readonly Change[]) {
  for (const { bill } of changes) {
    const { goods: way, name } = kindOf(bill)
    if (!way || !bill.lines?.length) continue
    const houses = [way !== 'in' && bill.outWarehouseID, way !== 'out' && bill.inWarehouseID]
    if (houses.some((id) => id !== false && !warehouses.some(({ warehouseID }) => warehouseID === id)))
      throw new Refusal(`请选择${name}的仓库`)
  }
}

/** What a customer has still to get from order meetings after these bills. */
function owedAfter({ orderMeets }: Company, changes: readonly Change[]) {
  const left = new Map<OwedGoods, number>()
  for (const { bill, sign } of changes) {
    const { owedGoods } = kindOf(bill)
    if (!owedGoods) continue
    for (const line of bill.lines ?? []) {
      const item = owedGoodsOf(orderMeets, bill.customerID!, line, owedGoods > 0)
      const qty = item && money((left.get(item) ?? item.qty) + sign * owedGoods * smallestUnits(line))
      if (!item || qty! < 0) throw new Refusal(`余货不足：${line.goods.itemName}`)
      left.set(item, qty!)
    }
  }
  return left
}

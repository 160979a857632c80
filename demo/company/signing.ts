import { thisMinute } from '../clock.ts'
import type { Company } from '../company.ts'
import { Refusal } from '../route.ts'
import { isBooked, isVoid, kindOf, statusText, type BillStatus } from './billKinds.ts'
import { nameOf, vehicleOf } from './billTexts.ts'
import {
  CASH,
  owed,
  paid,
  smallestUnits,
  type Bill,
  type BillLine,
  type BillType,
  type Posting,
} from './book.ts'
import { toSettle } from './compositeBill.ts'
import { broughtFor, refuseDelivery } from './deliveries.ts'
import { givingBack } from './lending.ts'
import { cratesWithGoods, type MaterialsWithGoods } from './materialBills.ts'
import { amountOf, broughtWith } from './materials.ts'
import { money, sum } from './money.ts'
import type { Staff } from './people.ts'
import { amountOn, handedOver, postedLines } from './postedLines.ts'
import { moveOn, postBills, strike } from './posting.ts'

/** What becomes of the parts of an order once the customer has them. */
const BECOMES: Record<'XS' | 'XT' | 'XH', BillType> = { XS: 'XSD', XT: 'XST', XH: 'CHD' }

/** The lines of a posted receipt: what was signed for, at the price that was agreed at the door. */
export function signedLines(company: Company, list: unknown): BillLine[] {
  const rows = (Array.isArray(list) ? list : []) as Record<string, unknown>[]
  const taken = handedOver(rows).map((row): Record<string, unknown> => ({
    ...row,
    salUnitPrice: row.salSignPrice,
    midUnitPrice: row.midSignPrice,
    invUnitPrice: row.invSignPrice,
  }))
  return postedLines(company, taken, '签收').map((line, at) => {
    const { billPromotionType: part } = taken[at]!
    if (part !== 'XT' && part !== 'XH') return line
    return { ...line, part, ...(part === 'XH' && { totalAmt: 0 }) }
  })
}

type Settle = (total: number) => { discountAmt: number; postings: Posting[] }

/** Orders that wait for a customer's signature, of salesmen's visits and of promised goods. */
export const SIGNED_ORDERS = ['FX', 'DH', 'HDD', 'JOD', 'FOD'] as const satisfies BillType[]
export const isToSign = (order: Bill) => statusText(order) === '待配送'
export function checkToSign(order: Bill) {
  if (!isToSign(order)) throw new Refusal(`单据${order.billNo}${statusText(order)}，不能签收`)
}

/**
 * The customer signs for these lines of an order, and pays; without any he has refused it. Display materials that go to
 * him or come back are written with them, or not at all.
 */
export function signOrder(
  company: Company,
  order: Bill,
  user: Staff,
  lines: readonly BillLine[],
  settle: Settle,
  materials?: MaterialsWithGoods,
) {
  checkToSign(order)
  const { done } = kindOf(order)
  const withMaterials = materials?.drafts ?? []
  if (!lines.length) {
    materials?.enter(postBills(company, withMaterials), order.billNo)
    if (order.billType !== 'FX' && order.billType !== 'DH') return refuseDelivery(company, order)
    moveOn(company, [order], 'E', { signState: 'C' })
    return company.warehouseBills.bringBack(order, lines)
  }

  // Of the older kinds the goods are taken out of the warehouse only now.
  const vehicle = company.warehouseBills.of(order)?.vehicleID
  const house = vehicle ?? order.outWarehouseID
  const types = [...new Set(lines.map((line) => typeOf(order, line)))]
  const drafts = types.map((billType) => {
    const own = lines.filter((line) => typeOf(order, line) === billType)
    return {
      billType,
      ...thisMinute(),
      userID: order.userID,
      entryUserID: user.id,
      deliverUserID: order.deliverUserID ?? user.id,
      customerID: order.customerID!,
      lines: givingBack(order, own),
      ...broughtFor(order),
      totalAmt: amountOn(billType, own),
      outWarehouseID: billType === 'XST' ? undefined : house,
      inWarehouseID: billType === 'XST' || billType === 'CHD' ? house : undefined,
      hasLeft: !vehicle,
    }
  })
  const { draft = drafts[0]!, total } = toSettle(drafts, {})
  const payment = settle(total)
  Object.assign(draft, payment, { totalAmt: money(draft.totalAmt - payment.discountAmt) })
  const posted = postBills(company, [...drafts, ...withMaterials])
  const bills = posted.slice(0, drafts.length)
  if (posted.length > 1) {
    const cover = company.book.add({ ...drafts[0]!, billType: 'ZHD', lines: [], totalAmt: 0, bills })
    materials?.enter(posted.slice(drafts.length), cover.billNo)
  }
  const isWhole = sum(lines, smallestUnits) >= sum(order.lines, smallestUnits)
  moveOn(company, [order], done as BillStatus, {
    delivery: bills[drafts.findIndex((each) => each === draft)],
    signState: isWhole ? undefined : 'B',
  })
  company.warehouseBills.bringBack(order, lines)
}

/** What was left off an order is left off what the customer pays or, when he gives back more than he takes, gets. */
function payable({ discountAmt }: Bill, total: number) {
  const discount = Math.min(discountAmt, Math.abs(total))
  return { discountAmt: discount, net: money(total - Math.sign(total) * discount) }
}

/** Only goods that a visit has sold bring display materials, and those of a promotion bring none. */
const broughtBy = ({ settings }: Company, { billType }: Bill, line: BillLine) =>
  settings.isMaterialManage !== 'N' && billType === 'FX' && (line.part ?? 'XS') === 'XS' && !line.plan
    ? broughtWith(line)
    : { boxes: [], crates: [] }

/** The customer signs for all that has left the warehouse, and pays for it in cash or on credit. */
export function signWhole(company: Company, order: Bill, user: Staff, isOnCredit: boolean) {
  const settled = (amount: number) => (isOnCredit ? owed(amount) : paid(CASH, amount))
  const settle = (total: number) => {
    const { discountAmt, net } = payable(order, total)
    return { discountAmt, postings: [settled(net)] }
  }
  const left = company.warehouseBills
    .leftFor(order)
    .map((line) => ({ line, ...broughtBy(company, order, line) }))
  const { customerID, outWarehouseID } = order
  const crates = cratesWithGoods(
    { company, user },
    { ...thisMinute(), userID: user.id, customerID: customerID!, outWarehouseID },
    left.flatMap((each) => each.crates),
    settled,
  )
  const lines = left.map(({ line, boxes }) => ({ ...line, materials: boxes }))
  signOrder(company, order, user, lines, settle, crates)
}

const typeOf = (order: Bill, { part = 'XS' }: BillLine) =>
  order.billType === 'FX' ? BECOMES[part] : kindOf(order).becomes!

/** The bills that an order became when the customer signed for it. */
export const signedBills = ({ book }: Company, order: Bill) => book.deliveredBy(order)

/** What was sold and given back is paid as one. */
export const signedAmt = (company: Company, order: Bill) =>
  Math.abs(
    sum(signedBills(company, order), ({ billType, totalAmt }) => (billType === 'XST' ? -totalAmt : totalAmt)),
  )

/** What an order comes to at the door: without what the warehouse has kept, and with the deposit for its crates. */
export function dueAmt(company: Company, order: Bill) {
  const left = company.warehouseBills.leftFor(order)
  if (order.billType !== 'FX' || left === order.lines) return order.totalAmt
  const total = sum(left, ({ part, totalAmt }) => (part === 'XT' ? -totalAmt : totalAmt))
  const deposit = amountOf(left.flatMap((line) => broughtBy(company, order, line).crates))
  return Math.abs(money(payable(order, total).net + deposit))
}

/** With what the customer signed for go the display materials that he got then, or gave back. */
const receiptOf = (company: Company, order: Bill) => [
  ...signedBills(company, order),
  ...company.materials
    .writtenWith({ ...order, billNo: order.delivery?.coverNo ?? order.billNo })
    .filter(isBooked),
]

/**
 * All that goes back with a bill: what the customer signed for together, or the bill with the crates of its goods, which
 * a copy brings again. What else he got or gave with it has bills of its own.
 */
export function struckWith(company: Company, bill: Bill): readonly Bill[] {
  const { book, materials } = company
  const order = book.orderBehind(bill)
  if (order) return receiptOf(company, order)
  const billNo = (bill.billType === 'XSD' && bill.coverNo) || bill.billNo
  const crates = materials
    .writtenWith({ ...bill, billNo })
    .filter((each) => isBooked(each) && materials.facts.get(each.billNo)!.isPackaging)
  return [...(bill.bills ?? [bill]), ...crates]
}

/** What was signed for goes back with its money: that of all these orders, or nothing. */
export function takeBack(company: Company, orders: readonly Bill[]) {
  const bills = orders.flatMap((order) => receiptOf(company, order))
  if (bills.length) strike(company, bills)
}

/** An order is undone: what was delivered goes back with its money, and what is on its way isn't brought. */
export function strikeOrder(company: Company, order: Bill) {
  if (isVoid(order) || order.billStatus === 'A') throw new Refusal(`单据${statusText(order)}，不能红冲`)
  takeBack(company, [order])
  moveOn(company, [order], kindOf(order).void as BillStatus)
}

/** Who brings an order, and in what. */
export function deliveryOf(company: Company, order: Bill) {
  const { deliverUserID, assistantIDs = [] } = order
  const vehicle = vehicleOf(company, order)
  return {
    deliverUserID: deliverUserID ?? '',
    deliverUserName: nameOf(company, deliverUserID),
    vehicleID: vehicle?.warehouseID ?? '',
    vehicleName: vehicle?.warehouseName ?? '',
    assistedUserID: assistantIDs.join(','),
    assistedUserName: assistantIDs.map((id) => nameOf(company, id)).join(','),
  }
}

/** Who is to bring an order, as it was posted. */
export function postedDelivery(company: Company, body: Record<string, unknown>) {
  const ids = (value: unknown) =>
    String(value ?? '')
      .split(',')
      .filter(Boolean)
  const [deliverUserID, vehicleID] = [String(body.deliverUserID ?? ''), String(body.vehicleID ?? '')]
  if (!nameOf(company, deliverUserID)) throw new Refusal('配送员不存在')
  if (!company.warehouses.some(({ warehouseID }) => warehouseID === vehicleID))
    throw new Refusal('配送车辆不存在')
  return { deliverUserID, vehicleID, assistantIDs: ids(body.assistedUserID) }
}

import dayjs from 'dayjs'
import type { Company } from '../company.ts'
import { Refusal } from '../route.ts'
import { kindOf, statusText } from './billKinds.ts'
import { nameOf, vehicleOf } from './billTexts.ts'
import { smallestUnits, type Bill, type BillLine, type BillType, type Posting } from './book.ts'
import { toSettle } from './compositeBill.ts'
import { money, sum } from './money.ts'
import type { Staff } from './people.ts'
import { amountOf, handedOver, postedLines } from './postedLines.ts'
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

/** The customer signs for these lines of an order, and pays; without any he has refused it. */
export function signOrder(
  company: Company,
  order: Bill,
  user: Staff,
  lines: readonly BillLine[],
  settle: Settle,
) {
  if (order.billStatus !== 'D') throw new Refusal(`单据${order.billNo}${statusText(order)}，不能签收`)
  if (!lines.length) return moveOn(company, [order], 'E', { signState: 'C' })

  const house = order.outWarehouseID
  const types = [...new Set(lines.map((line) => typeOf(order, line)))]
  const drafts = types.map((billType) => {
    const own = lines.filter((line) => typeOf(order, line) === billType)
    return {
      billType,
      date: company.today,
      time: dayjs().format('HH:mm'),
      userID: order.userID,
      entryUserID: user.id,
      deliverUserID: order.deliverUserID ?? user.id,
      customerID: order.customerID!,
      lines: own,
      // Exchanged and owed goods carry no money.
      totalAmt: billType === 'XSD' || billType === 'XST' ? amountOf(own) : 0,
      outWarehouseID: billType === 'XST' ? undefined : house,
      inWarehouseID: billType === 'XST' || billType === 'CHD' ? house : undefined,
      hasLeft: true,
    }
  })
  const { draft, total } = toSettle(drafts, {})
  if (draft) {
    const payment = settle(total)
    Object.assign(draft, payment, { totalAmt: money(draft.totalAmt - payment.discountAmt) })
  }
  const bills = postBills(company, drafts)
  if (bills.length > 1) company.book.add({ ...drafts[0]!, billType: 'ZHD', lines: [], totalAmt: 0, bills })
  const isWhole = sum(lines, smallestUnits) >= sum(order.lines, smallestUnits)
  moveOn(company, [order], 'E', {
    delivery: bills[draft ? drafts.findIndex((each) => each === draft) : 0],
    signState: isWhole ? undefined : 'B',
  })
}

const typeOf = (order: Bill, { part = 'XS' }: BillLine) =>
  order.billType === 'DH' ? kindOf(order).becomes! : BECOMES[part]

/** What was signed for goes back with its money. */
export function takeBack(company: Company, { delivery }: Bill) {
  if (delivery) strike(company, company.book.billWith(delivery.coverNo)?.bills ?? [delivery])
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

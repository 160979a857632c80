import { thisMinute } from '../clock.ts'
import type { Company } from '../company.ts'
import { Refusal } from '../route.ts'
import { kindOf, stateBefore, statusText, type BillStatus } from './billKinds.ts'
import { CASH, owed, paid, type Bill, type BillLine, type Posting } from './book.ts'
import { givingBack } from './lending.ts'
import { money } from './money.ts'
import type { Staff } from './people.ts'
import { amountOn } from './postedLines.ts'
import { moveOn, postBills } from './posting.ts'

const refuse = (order: Bill, what: string): never => {
  throw new Refusal(`订单${order.billNo}${statusText(order)}，不能${what}`)
}

const isOnTheWay = (order: Bill) => order.billStatus === stateBefore(order)

/** Somebody brings these orders; where one is taken already, he gets none. */
export function dispatch(
  company: Company,
  orders: readonly Bill[],
  by: { deliverUserID: string; vehicleID?: string },
  what: string,
) {
  for (const order of orders) if (order.billStatus !== 'A') refuse(order, what)
  moveOn(company, orders, 'B', by)
}

/** What the bill of a delivery has from its order: what had been lent, or what an agreement pays for. */
export const broughtFor = ({ lendBillNo, settlesRest, payType, feeName }: Bill) => ({
  ...{ lendBillNo, settlesRest, payType, feeName },
})

interface Delivery {
  lines: readonly BillLine[]
  /** How its amount, which is below 0 for a return, is paid. */
  pay(amount: number): { discountAmt?: number; postings: readonly Posting[] }
  remark?: string
  pictures?: readonly string[]
}

/** Writes the bill that the order becomes when the customer has the goods. They were packed where they were ordered. */
export function handOver(company: Company, order: Bill, user: Staff, { lines, pay, ...notes }: Delivery) {
  if (!isOnTheWay(order)) refuse(order, '发货')
  const { becomes: billType, done, isFree } = kindOf(order)
  const { userID, customerID, outWarehouseID, inWarehouseID } = order
  const total = amountOn(billType!, lines)
  const { discountAmt = 0, postings } = isFree ? { postings: [] } : pay(billType === 'XST' ? -total : total)
  const [delivery] = postBills(company, [
    {
      billType: billType!,
      ...thisMinute(),
      ...{ lines: givingBack(order, lines), userID, customerID, outWarehouseID, inWarehouseID },
      ...{ discountAmt, postings, totalAmt: money(total - discountAmt) },
      entryUserID: user.id,
      deliverUserID: user.id,
      ...broughtFor(order),
      ...notes,
    },
  ])
  moveOn(company, [order], done as BillStatus, { delivery, deliverUserID: user.id })
  return delivery!
}

/** All of it as it was ordered, paid in cash or on credit. */
export const deliver = (company: Company, order: Bill, user: Staff, isOnCredit: boolean) =>
  handOver(company, order, user, {
    lines: order.lines,
    pay: (amount) => ({ postings: [isOnCredit ? owed(amount) : paid(CASH, amount)] }),
  })

/** The customer didn't want it. */
export function refuseDelivery(company: Company, order: Bill) {
  if (!isOnTheWay(order)) refuse(order, '拒收')
  moveOn(company, [order], kindOf(order).void as BillStatus)
}

/** Somebody else is to take it. */
export function giveBack(company: Company, order: Bill) {
  if (!isOnTheWay(order)) refuse(order, '撤销配送')
  moveOn(company, [order], 'A', { deliverUserID: undefined, vehicleID: undefined })
}

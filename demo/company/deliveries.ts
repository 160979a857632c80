import dayjs from 'dayjs'
import type { Company } from '../company.ts'
import { Refusal } from '../route.ts'
import { isVoid, kindOf, statusText, type BillStatus } from './billKinds.ts'
import { CASH, owed, paid, type Bill } from './book.ts'
import type { Staff } from './people.ts'
import { moveOn, postBills, strike } from './posting.ts'

const refuse = (order: Bill, what: string): never => {
  throw new Refusal(`订单${statusText(order)}，不能${what}`)
}

/** The state before it is delivered. */
const isOnTheWay = ({ billStatus, ...order }: Bill) =>
  billStatus.charCodeAt(0) + 1 === kindOf(order).done!.charCodeAt(0)

export function takeOrder(company: Company, order: Bill, { id }: Staff) {
  if (order.billStatus !== 'A') refuse(order, '接单')
  moveOn(company, [order], 'B', { deliverUserID: id })
}

/** Writes the bill that the order becomes, paid in cash or on credit. */
export function deliver(company: Company, order: Bill, user: Staff, isOnCredit: boolean) {
  if (!isOnTheWay(order)) refuse(order, '发货')
  const { becomes: billType, done } = kindOf(order)
  const { lines, userID, customerID, outWarehouseID, inWarehouseID } = order
  const totalAmt = billType === 'HHD' ? 0 : order.totalAmt
  const amount = billType === 'XST' ? -totalAmt : totalAmt
  const [delivery] = postBills(company, [
    {
      billType: billType!,
      date: company.today,
      time: dayjs().format('HH:mm'),
      ...{ lines, totalAmt, userID, customerID, outWarehouseID, inWarehouseID },
      entryUserID: user.id,
      deliverUserID: user.id,
      postings: [isOnCredit ? owed(amount) : paid(CASH, amount)],
    },
  ])
  moveOn(company, [order], done as BillStatus, { delivery, deliverUserID: user.id })
}

/** The customer didn't want it. */
export function refuseDelivery(company: Company, order: Bill) {
  if (!isOnTheWay(order)) refuse(order, '拒收')
  moveOn(company, [order], kindOf(order).void as BillStatus)
}

/** Somebody else is to take it. */
export function giveBack(company: Company, order: Bill) {
  if (!isOnTheWay(order)) refuse(order, '撤销配送')
  moveOn(company, [order], 'A', { deliverUserID: undefined })
}

/** Goods and money go back, and the order is void. */
export function strikeDelivery(company: Company, order: Bill) {
  if (isVoid(order) || !order.delivery) refuse(order, '红冲')
  strike(company, [order.delivery!])
  moveOn(company, [order], kindOf(order).void as BillStatus)
}

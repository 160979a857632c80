import { linesOf, PARTS, totalOf, type CompositeCart, type Part } from '@/domain/bill/compositeCart'
import type { BillLine } from '@/domain/bill/line'
import { num, UNITS, type Figure } from '@/domain/bill/units'
import { toFixedRe } from '@/domain/rounding'

const [SALE, RETURN, EXCHANGE, OWED] = PARTS

const isEmptyLine = (line: BillLine) =>
  line.planID
    ? line.qty !== undefined && num(line.qty as Figure) === 0
    : UNITS.reduce((sum, { qty }) => sum + num(line[qty]), 0) === 0

/** What stands against the checkout, in words: no lines, or one without a quantity. */
export function checkoutProblem(cart: CompositeCart, shownParts: readonly Part[]): string | undefined {
  const lines = PARTS.flatMap((part) => linesOf(cart, part).map((line) => ({ part, line })))
  if (!lines.length) return '请添加商品'
  const found = lines.find(({ line }) => isEmptyLine(line))
  if (!found) return
  const { part, line } = found
  const place = shownParts.includes(part) ? `${part.text}中` : ''
  const what = line.planID ? `促销商品"${line.planDesc}"` : `商品"${line.itemName}"`
  return `${place}第${line.lineNum}行${what}数量不能为0`
}

/** Exchanged and owed goods carry no money: a bill of only these needs no settlement. */
export const hasMoney = (cart: CompositeCart) => [SALE, RETURN].some((part) => linesOf(cart, part).length > 0)

/** The body that saves a bill without money. */
export function directSave(cart: CompositeCart) {
  const exchange = totalOf(linesOf(cart, EXCHANGE)).sums
  const owed = totalOf(linesOf(cart, OWED)).sums
  return {
    customerID: cart.customerID,
    customerName: cart.customerName,
    exchangeWarehouseID: cart.exchangeWarehouseID,
    exchangeWarehouseName: cart.exchangeWarehouseName,
    exchangeItemList: linesOf(cart, EXCHANGE),
    orderMeetBackWarehouseID: cart.orderMeetBackWarehouseID,
    orderMeetBackWarehouseName: cart.orderMeetBackWarehouseName,
    orderMeetBackItemList: linesOf(cart, OWED),
    exchangeInWarehouseName: cart.exchangeInWarehouseName,
    exchangeInWarehouseID: cart.exchangeInWarehouseID,
    billSalQty: toFixedRe(exchange.sal + owed.sal),
    billMedQty: toFixedRe(exchange.mid + owed.mid),
    billInvQty: toFixedRe(exchange.inv + owed.inv),
    ...(cart.vehicleNo && { vehicleNo: cart.vehicleNo }),
  }
}

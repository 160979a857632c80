import { MATERIAL_PARTS, PARTS, type CompositeCart } from '@/domain/bill/compositeCart'
import { linesOf, linesProblem, totalOf, type BillPart } from '@/domain/bill/parts'
import { toFixedRe } from '@/domain/rounding'

const [SALE, RETURN, EXCHANGE, OWED] = PARTS

/** What stands against the checkout, in words. */
export const checkoutProblem = (cart: CompositeCart, shownParts: readonly BillPart[]) =>
  linesProblem(cart, [...PARTS, ...MATERIAL_PARTS], shownParts)

/** Exchanged and owed goods carry no money: a bill of only these needs no settlement. */
export const hasMoney = (cart: CompositeCart) =>
  [SALE, RETURN, ...MATERIAL_PARTS].some((part) => linesOf(cart, part).length > 0)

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

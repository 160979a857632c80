import { isEmptyCart, linesOf, PARTS, emptied, type Part } from '@/domain/bill/compositeCart'
import type { CompositeBill } from '@/business/compositeBill/cart'
import { rereadLines } from './reread'

export interface NewCustomer {
  id: string
  /** The customer's name. */
  data: string
}

/** What becomes of the lines when the customer changes. */
export type CustomerChange = 'reprice' | 'keep' | 'empty'

export const CHANGES: { text: string; change?: CustomerChange; needsPrices?: boolean }[] = [
  { text: '切换客户，刷新价格', change: 'reprice', needsPrices: true },
  { text: '切换客户，不刷新价格', change: 'keep', needsPrices: true },
  { text: '切换客户，清空商品', change: 'empty' },
  { text: '取消' },
]

const [SALE, RETURN, EXCHANGE, OWED] = PARTS

/**
 * Takes the customer at once where no line stands against it; answers false when the user has to say first
 * what becomes of his lines. An empty bill takes up the customer's draft.
 */
export function takeCustomer(bill: CompositeBill, customer: NewCustomer, isVisit: boolean): boolean {
  const { cart, change, restoreDraft } = bill
  const isOther = customer.id !== cart.value.customerID
  const holds = (part: Part) => linesOf(cart.value, part).length > 0
  if (isOther && [SALE, RETURN, EXCHANGE].some(holds)) return false
  if (!isVisit && isEmptyCart(cart.value) && restoreDraft(customer.id)) return true
  change({
    customerID: customer.id,
    customerName: customer.data,
    // Goods that are owed are owed to one customer.
    ...(isOther && { [OWED.list]: [] }),
  })
  return true
}

const isRedeemed = ({ isLargess }: { isLargess?: string }) => isLargess === 'F' || isLargess === 'T'

/** Changes the customer of a bill with lines. A failed reading leaves everything as it was. */
export async function changeCustomer(bill: CompositeBill, customer: NewCustomer, how: CustomerChange) {
  const { cart, change } = bill
  const next = { customerID: customer.id, customerName: customer.data }
  if (how === 'empty') return change({ ...emptied(cart.value), ...next })

  // Promotion sets and redeemed goods belong to the former customer.
  let sales = linesOf(cart.value, SALE).filter((line) => !line.planID)
  let returns = linesOf(cart.value, RETURN).filter((line) => line.itemID && !isRedeemed(line))
  if (how === 'reprice') {
    const { saleWarehouseID = '', returnWarehouseID = '' } = cart.value
    const context = { customerID: customer.id }
    sales = await rereadLines(sales, { ...context, warehouseID: saleWarehouseID, billType: 'XSD' }, true)
    returns = await rereadLines(
      returns,
      { ...context, warehouseID: returnWarehouseID, billType: 'XST' },
      true,
    )
  }
  change({ ...next, [OWED.list]: [] })
  bill.setLines(SALE, sales)
  bill.setLines(RETURN, returns)
}

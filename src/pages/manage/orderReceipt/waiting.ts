import type { WaitingOrder } from '@/api/orderReceipts'
import { sumOf } from '@/domain/settlement/amounts'

/** The place of each order among those of its customer that stand together, from 1 on. */
export function placesOf(orders: readonly Pick<WaitingOrder, 'customerID'>[]): number[] {
  let place = 0
  return orders.map(
    ({ customerID }, at) => (place = customerID === orders[at - 1]?.customerID ? place + 1 : 1),
  )
}

/** A customer whose orders stand apart counts each time: the driver stops there again. */
export const totalsOf = (orders: readonly Pick<WaitingOrder, 'customerID' | 'totalAmt'>[]) => ({
  stops: placesOf(orders).filter((place) => place === 1).length,
  bills: orders.length,
  amount: sumOf(orders, ({ totalAmt }) => totalAmt),
})

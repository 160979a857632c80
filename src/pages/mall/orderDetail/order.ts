import type { Address, MallOrder, OrderLine, PricedOrder } from '@/api/mall'

/** An order that can be placed, or one that was: the page shows both in the same way. */
export interface ShownOrder {
  /** None while it is only priced. */
  status?: number
  receiver?: Partial<Address>
  lines: OrderLine[]
  totalAmount: number
  /** What the buyer has with the company. */
  advance?: number
  credit?: number
  placed?: MallOrder
}

/** The one that was chosen as it is now, else the usual one. With none of them the user has to choose. */
function receiverOf(addresses: readonly Address[], chosen?: Address): Address | undefined {
  if (chosen) return addresses.find(({ id }) => String(id) === String(chosen.id))
  const usual = [...addresses].reverse().find(({ defaultStatus }) => Number(defaultStatus) === 1)
  return usual?.name ? usual : addresses[0]
}

export const toPlace = (answer: PricedOrder, chosen?: Address): ShownOrder => ({
  receiver: receiverOf(answer.memberReceiveAddressList ?? [], chosen),
  lines: answer.cartPromotionItemList ?? [],
  totalAmount: answer.calcAmount?.totalAmount ?? 0,
  advance: answer.prepayAmtBalance ?? 0,
  credit: answer.creditLimitBalance ?? 0,
})

export const placed = (order: MallOrder): ShownOrder => ({
  status: order.status,
  receiver: {
    name: order.receiverName,
    phoneNumber: order.receiverPhone,
    province: order.receiverProvince,
    city: order.receiverCity,
    region: order.receiverRegion,
    detailAddress: order.receiverDetailAddress,
  },
  lines: order.orderItemList,
  totalAmount: order.totalAmount ?? 0,
  placed: order,
})

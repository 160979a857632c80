/** Both an order and its lines have left with 2 and 3; with 3 the order has arrived. */
const hasLeft = (state: unknown) => [2, 3].includes(Number(state))

export const isOnItsWay = ({ status }: { status: number }) => hasLeft(status)
export const isShipped = ({ deliveryStatus }: { deliveryStatus?: number }) => hasLeft(deliveryStatus)

/** The states of an order as its list words them, with the class of their colour. */
export const ORDER_STATES: Record<number, readonly [text: string, colour: string]> = {
  0: ['待审核', 'orange'],
  1: ['待发货', 'red'],
  2: ['已发货', 'blue'],
  3: ['已完成', 'green'],
  4: ['已关闭', ''],
  5: ['无效订单', ''],
}

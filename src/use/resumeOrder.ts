import { isSameId } from '@/domain/values'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { navigateTo } from '@/runtime/navigation'
import { readUser } from '@/store/session'

export interface OrderHead {
  warehouseID?: string
  warehouseName?: string
  customerID?: string
  customerName?: string
  billType?: string
  userID?: string
  /** 1: an order started from the work-bench, not on a visit. */
  order?: number | string
  /** An order that is being delivered: nothing that could be sent as a new one. */
  isDelivery?: boolean
}

/** True: go on with what was begun; false: anew. */
export const askToResume = () =>
  confirm({
    title: '加载提醒',
    text: '你有未提交的单据，是否加载继续提交？',
    confirmText: '加载数据',
    cancelText: '重新选择',
    closeOnOverlay: false,
    isNotice: true,
  })

/**
 * Offers to go on with an unfinished sales order of this user, if it is one that `isMeant`.
 * Answers true when the tap is dealt with; false when the order menu is to open as usual. `startAnew` opens it in
 * another way after "重新选择".
 */
export async function offerToResume(
  isMeant: (head: OrderHead) => boolean,
  startAnew?: () => unknown,
): Promise<boolean> {
  const head = readStored<OrderHead>('wareHouse')
  const lines = readStored<{ list?: unknown[] }>('orderList')?.list ?? []
  const isResumable =
    head?.warehouseID &&
    head.customerID &&
    !head.isDelivery &&
    lines.length > 0 &&
    isSameId(head.userID, readUser()?.id) &&
    isMeant(head)
  if (!isResumable) return false

  const answer = await askToResume()
  if (answer === false) {
    removeStored('wareHouse')
    writeStored('orderList', { list: [] })
    await startAnew?.()
    return !!startAnew
  }
  if (answer) {
    const { warehouseID, warehouseName, customerID, customerName, billType } = head
    const page = await navigateTo('/pages/functions/order/orderExhibitionNew?type=1')
    page.emit('defaultParams', { warehouseID, warehouseName, customerID, customerName, billType })
  }
  return true
}

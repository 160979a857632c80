import type { BillId } from '@/api/bills'
import { assignOrder } from '@/api/orderManagement'
import type { Choice } from '@/domain/choice'
import { navigateTo } from '@/runtime/navigation'

type Answer = { data: Record<'deliverUserID' | 'vehicleID', { list: Choice[] }> }

/** The office says who brings an order, and in what. Answers false when it thinks again. */
export async function assignDelivery(order: BillId) {
  let answer: Answer | undefined
  const page = await navigateTo(
    '/pages/functions/deliveryOrder',
    {},
    {
      deliveryOrders: (given: Answer) => (answer = given),
    },
  )
  page.emit('deliveryOrder', { title: '指定配送车辆' })
  await new Promise<void>((resolve) => page.onClose(resolve))
  if (!answer) return false
  const { deliverUserID, vehicleID } = answer.data
  return assignOrder(order, deliverUserID.list[0]!, vehicleID.list[0]!)
}

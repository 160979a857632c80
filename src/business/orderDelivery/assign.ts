import type { BillId } from '@/api/bills'
import { assignOrder } from '@/api/orderManagement'
import type { Choice } from '@/domain/choice'
import { askPage } from '@/use/askPage'

type Chosen = Record<'deliverUserID' | 'vehicleID', { list: Choice[] }>

/** The office says who brings an order, and in what. Answers false when it thinks again. */
export async function assignDelivery(order: BillId) {
  const chosen = await askPage<Chosen>(
    '/pages/functions/deliveryOrder',
    {},
    { deliveryOrders: ({ data }) => data },
    ['deliveryOrder', { title: '指定配送车辆' }],
  )
  return chosen ? assignOrder(order, chosen.deliverUserID.list[0]!, chosen.vehicleID.list[0]!) : false
}

import type { Delivery } from '@/api/orderReceipts'
import { fetchOverlay } from '@/runtime/overlay'

/** Who brings an order isn't said: it needs a driver and a vehicle. */
export const lacksDelivery = ({ deliverUserID, vehicleID }: Partial<Delivery>) => !deliverUserID || !vehicleID

/** Asks who brings some orders; what is known of a single one already stays. Undefined when the user changed his mind. */
export const askDelivery = (known: Partial<Delivery> = {}, billNos: readonly string[] = []) =>
  fetchOverlay<Delivery>(() => import('./DeliveryDialog.vue'), { known, billNos })

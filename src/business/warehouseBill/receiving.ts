import { listReceivingWarehouses, type Receiving } from '@/api/warehouseBills'
import { fetchOverlay } from '@/runtime/overlay'
import { useLoaded } from '@/use/loaded'

/** Into which warehouse goods are received. The answer is undefined when the keeper changed his mind. */
export function useReceiving() {
  const warehouses = useLoaded(listReceivingWarehouses, [])
  return (former?: Receiving) =>
    fetchOverlay<Receiving>(() => import('./ReceivingDialog.vue'), { warehouses, former })
}

export type ReceivingWarehouses = ReturnType<
  typeof useLoaded<Awaited<ReturnType<typeof listReceivingWarehouses>>>
>

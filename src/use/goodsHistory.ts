import HistoryDetail from '@/components/bill/HistoryDetail.vue'
import type { Goods } from '@/domain/bill/line'
import type { LineKind } from '@/domain/bill/lineKind'
import { openOverlay } from '@/runtime/overlay'
import { readUser } from '@/store/session'

/** Shows what was traded of a goods with this customer or supplier. */
export const openHistory = ({ itemID }: Goods, customerID: string, kind: LineKind) =>
  openOverlay(HistoryDetail, {
    history: kind.history,
    query: { itemID, customerID, salesmanID: readUser()?.id ?? '', billType: kind.billType },
  })

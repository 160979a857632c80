import { approveOrders } from '@/api/orderReceipts'
import { revokeApproval, syncToWarehouse, takeFromWarehouse } from '@/api/visitOrders'
import type { BatchOperation } from '@/use/tickedList'

export interface ReviewOperation extends BatchOperation {
  word: string
  /** On the button of one order, and on that of the ticked ones. */
  single?: string
  batch: string
}

const operation = (
  word: string,
  run: (...billNos: string[]) => Promise<unknown>,
  more: Partial<ReviewOperation>,
): ReviewOperation => ({
  word,
  batch: `批量${word}`,
  success: `${word}成功`,
  run: (billNos) => run(...billNos),
  ...more,
})

export const APPROVE = operation('审核', (...billNos) => approveOrders(billNos), { single: '确认审核' })
export const REVOKE = operation('撤销审核', revokeApproval, { single: '撤销审核' })

/** What the warehouse system is told, and the right that each needs. */
export const WAREHOUSE_OPERATIONS = [
  {
    right: '43',
    ...operation('同步WMS', syncToWarehouse, { success: '批量同步WMS成功', isKept: true }),
  },
  {
    right: '44',
    ...operation('撤销同步WMS', takeFromWarehouse, { success: '批量撤销同步WMS成功', isKept: true }),
  },
]

/** The question before it; without a number it is about one order. */
export const questionOf = ({ word, batch }: ReviewOperation, count?: number) =>
  count === undefined ? `确认${word}么` : `已选${count}条，确认${batch}`

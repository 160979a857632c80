import { ask } from '@/common/request'
import type { Paging } from '@/use/pagedList'

export interface BatchAnswer {
  batchList?: { batchName: string }[]
  /** All that match, not just this page. */
  count?: number
  itemMasterModel?: { itemName?: string }
}

/** The batch numbers on record for one goods. */
export const listBatches = (itemID: string, keyWords: string | null, { page, size }: Paging) =>
  ask<BatchAnswer>(
    '/erpnew/account/c/wkxgl31jfc/batch/selectBatchListAPP',
    { size, current: page, keyWords, itemID },
    { showLoading: true },
  )

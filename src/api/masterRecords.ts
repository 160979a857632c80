import { ask } from '@/common/request'
import type { Choice } from '@/use/picker'
import type { Paging } from '@/use/pagedList'

export const B = '/erpnew/account/c/wkxgl31jfc/'

/** Later pages come while the user scrolls: the list itself tells of them, and nothing may get in his way. */
export const firstPageBusy = ({ page }: Paging) => ({ showLoading: page === 1 })

/** A path that lists records of one kind for choosing, page by page. */
export const records =
  <R = Choice>(path: string, fixed: object = {}) =>
  (query: object, paging: Paging) =>
    ask<R[]>(B + path, { ...fixed, ...query, ...paging }, firstPageBusy(paging))

import { ask } from '@/common/request'
import type { Paging } from '@/domain/paging'
import type { Choice } from '@/domain/choice'

/** Where the paths of the business calls begin. */
export const ERP = '/erpnew/account/c/wkxgl31jfc/'

/** Covers the screen until the answer is there. */
export const busy = { showLoading: true }

/** Later pages come while the user scrolls: the list itself tells of them, and nothing may get in his way. */
export const firstPageBusy = ({ page }: Paging) => ({ showLoading: page === 1 })

/** A path that lists the records of one kind, page by page. */
export const records =
  <R = Choice>(path: string, fixed: object = {}) =>
  (query: object, paging: Paging, options = firstPageBusy(paging)) =>
    ask<R[]>(ERP + path, { ...fixed, ...query, ...paging }, options)

import { ask } from '@/common/request'
import type { Paging } from '@/use/pagedList'
import type { Choice } from '@/use/picker'

export const B = '/erpnew/account/c/wkxgl31jfc/'

/** Later pages come while the user scrolls: the list itself tells of them, and nothing may get in his way. */
export const firstPageBusy = ({ page }: Paging) => ({ showLoading: page === 1 })

/** A path that lists the records of one kind, page by page. */
export const records =
  <R = Choice>(path: string, fixed: object = {}) =>
  (query: object, paging: Paging) =>
    ask<R[]>(B + path, { ...fixed, ...query, ...paging }, firstPageBusy(paging))

interface Refusal {
  msg: string
  level?: number | string
  name?: string
}

/** The answer to new records: with code 1 none was added, and the list tells why. */
export interface Refusals {
  code: number | string
  errorList?: Refusal[]
}

/** Empty when the records were added. */
export function refusalsOf({ code, errorList }: Refusals): Refusal[] {
  if (Number(code) !== 1) return []
  return errorList?.length ? errorList : [{ msg: '添加失败' }]
}

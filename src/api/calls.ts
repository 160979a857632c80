import { ask, isSuccess, post, ServerFailure, type RequestOptions } from '@/common/request'
import type { Paging } from '@/domain/paging'
import type { Choice } from '@/domain/choice'

/** Where the paths of the business calls begin. */
export const ERP = '/erpnew/account/c/wkxgl31jfc/'

/** What the server says of a change; the user reads it. */
export async function askMessage(path: string, data: object, options?: RequestOptions): Promise<string> {
  const answer = await post(path, data, options)
  if (!isSuccess(answer)) throw new ServerFailure(answer)
  return answer.message ?? ''
}

/** For a call that answers a text; without one the answer is an empty list, as everywhere. */
export const askString = (path: string, data?: object, options?: RequestOptions): Promise<string> =>
  ask(path, data, options).then(String)

/** Covers the screen until the answer is there. */
export const busy = { showLoading: true }

/** The same for records that are sent back whole, with the fields that no page knows. */
export const busyWhole = { ...busy, keepsNull: true }

/** Later pages come while the user scrolls: the list itself tells of them, and nothing may get in his way. */
export const firstPageBusy = ({ page }: Paging) => ({ showLoading: page === 1 })

/** A path that lists the records of one kind, page by page. */
export const records =
  <R = Choice>(path: string, fixed: object = {}) =>
  (query: object, paging: Paging, options: RequestOptions = firstPageBusy(paging)) =>
    ask<R[]>(ERP + path, { ...fixed, ...query, ...paging }, options)

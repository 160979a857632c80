import type { Paging } from '@/domain/paging'
import { useLoaded } from './loaded'
import { usePagedList, type ListOptions } from './pagedList'
import { useRenewal } from './renewal'

interface Source<Q, R, S> {
  /** What is asked now. */
  query(): Q
  load(query: Q, paging: Paging): Promise<R[]>
  sum(query: Q): Promise<S>
}
interface Options<R> extends ListOptions<R> {
  /** The sums are asked with the first page only, not anew with each further one. */
  sumsOnce?: boolean
}

/** The rows of a report and the sums over all of them. Both are up to date when saved bills have changed. */
export function useReport<Q, R, S>(
  { query, load, sum }: Source<Q, R, S>,
  { sumsOnce, ...options }: Options<R> = {},
) {
  const sums = useLoaded<S | undefined>(() => sum(query()), undefined, { start: 'manual' })
  const rows = usePagedList((paging) => {
    if (!sumsOnce || paging.page === 1) void sums.reload()
    return load(query(), paging)
  }, options)
  return {
    rows,
    sums,
    changed: useRenewal(() => rows.renew()),
    /** Other bills are asked for: the former sums aren't theirs. */
    restart() {
      sums.value = undefined as (typeof sums)['value']
      return rows.reload()
    },
  }
}

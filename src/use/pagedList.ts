import { reactive, shallowRef } from 'vue'
import type { Paging } from '@/domain/paging'

type ListState = 'first' | 'loading' | 'more' | 'end' | 'failed' | 'unasked'

export type PagedList<R> = ReturnType<typeof usePagedList<R>>

export interface ListOptions<R> {
  size?: number
  /** "manual": nothing is asked before the first reload. */
  start?: 'auto' | 'manual'
  /** The field that tells rows apart: those that newer ones have pushed on to the next page aren't listed twice. */
  id?: keyof R
  /** The first page brings all rows, however many it was asked for. */
  isWhole?(): boolean
}

/** Rows that the server gives page by page. */
export function usePagedList<R>(
  load: (paging: Paging) => Promise<R[]>,
  { size = 10, start = 'auto', id, isWhole }: ListOptions<R> = {},
) {
  const rows = shallowRef<R[]>([])
  let page = 0
  /** How many pages the first answer brings. */
  let depth = 1
  let run = 0

  const list = reactive({
    rows,
    /**
     * "first": the first page is on its way, or will soon be asked for; "more": another page may follow; "unasked": see
     * `rest`.
     */
    state: 'first' as ListState,
    /** Nothing has been asked so far, and nothing will be before the user has chosen something. */
    rest() {
      if (!run) list.state = 'unasked'
    },
    /** Starts again from the first page. Answers that are still on their way are dropped. */
    async reload({ keepRows = false } = {}) {
      run++
      page = 0
      depth = 1
      if (!keepRows) rows.value = []
      await next()
    },
    /** Brings all rows up to date where they stand, so that the user stays where he is. */
    async renew() {
      run++
      depth = page || depth
      page = 0
      await next()
    },
    /** Asks for the next page, unless one is on its way or the list has ended. */
    async more() {
      if (list.state === 'more' || list.state === 'failed') await next()
    },
  })

  function added(found: R[]): R[] {
    if (!id) return found
    const listed = new Set(rows.value.map((row) => row[id]))
    return found.filter((row) => !listed.has(row[id]))
  }

  async function next() {
    const mine = run
    const isFirst = !page
    const pages = isFirst ? depth : 1
    list.state = isFirst ? 'first' : 'loading'
    try {
      const found = await load({ page: page + 1, size: size * pages })
      if (mine !== run) return
      page += pages
      rows.value = isFirst ? found : [...rows.value, ...added(found)]
      list.state = isWhole?.() || found.length < size * pages ? 'end' : 'more'
    } catch {
      if (mine === run) list.state = 'failed'
    }
  }

  if (start === 'auto') void list.reload()
  return list
}

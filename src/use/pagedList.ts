import { reactive, shallowRef } from 'vue'
import type { Paging } from '@/domain/paging'

type ListState = 'first' | 'loading' | 'more' | 'end' | 'failed' | 'unasked'

export type PagedList<R> = ReturnType<typeof usePagedList<R>>

export interface ListOptions<R> {
  size?: number
  /** "manual": nothing is asked before the first reload. */
  start?: 'auto' | 'manual'
  /** The field that tells rows apart, where one does: then a row is known again even if it has changed meanwhile. */
  id?: keyof R
  /** The first page brings all rows, however many it was asked for. */
  isWhole?(): boolean
}

/**
 * How many rows at the start of a page are old ones, which newer ones have pushed on to it. Different rows may share a
 * number: old ones equal, one after the other, the last that were read. Only a page that is full may end before these do.
 */
function countRepeated(found: readonly string[], read: readonly string[], isFull: boolean): number {
  const first = isFull ? 0 : read.length - found.length
  const start = read.findIndex(
    (_, from) =>
      from >= first && found.every((row, at) => from + at >= read.length || row === read[from + at]),
  )
  return start < 0 ? 0 : read.length - start
}

/** Rows that the server gives page by page. None is listed twice when others are added above it meanwhile. */
export function usePagedList<R>(
  load: (paging: Paging) => Promise<R[]>,
  { size = 10, start = 'auto', id, isWhole }: ListOptions<R> = {},
) {
  const rows = shallowRef<R[]>([])
  /** The rows as they came: the page may have changed its own. */
  let read: string[] = []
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

  function added(found: R[], isFull: boolean): R[] {
    if (id) {
      const listed = new Set(rows.value.map((row) => row[id]))
      return found.filter((row) => !listed.has(row[id]))
    }
    const texts = found.map((row) => JSON.stringify(row))
    const repeated = countRepeated(texts, read, isFull)
    read.push(...texts.slice(repeated))
    return found.slice(repeated)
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
      if (isFirst) {
        rows.value = []
        read = []
      }
      const isFull = found.length >= size * pages
      rows.value = [...rows.value, ...added(found, isFull)]
      list.state = isFull && !isWhole?.() ? 'more' : 'end'
    } catch {
      if (mine === run) list.state = 'failed'
    }
  }

  if (start === 'auto') void list.reload()
  return list
}

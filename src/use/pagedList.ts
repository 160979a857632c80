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

/** Whether a page seems to go over rows again that were read before: from one of them on, all are equal. */
const seemsRead = (found: readonly string[], read: readonly string[]) =>
  !!found.length &&
  read.some((_, from) => found.every((row, at) => from + at >= read.length || row === read[from + at]))

/** Rows that the server gives page by page. None is listed twice when others are added above it meanwhile. */
export function usePagedList<R>(
  load: (paging: Paging) => Promise<R[]>,
  { size = 10, start = 'auto', id, isWhole }: ListOptions<R> = {},
) {
  const rows = shallowRef<R[]>([])
  /** The rows as they came, where no id tells them apart: the page may have changed its own. */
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
      if (id) {
        const listed = new Set(rows.value.map((row) => row[id]))
        rows.value = [...rows.value, ...found.filter((row) => !listed.has(row[id]))]
      } else {
        const texts = found.map((row) => JSON.stringify(row))
        // Newer rows may have pushed them on to this page, or different ones are equal: only the whole list tells.
        if (seemsRead(texts, read)) return await list.renew()
        read.push(...texts)
        rows.value = [...rows.value, ...found]
      }
      list.state = found.length >= size * pages && !isWhole?.() ? 'more' : 'end'
    } catch {
      if (mine === run) list.state = 'failed'
    }
  }

  if (start === 'auto') void list.reload()
  return list
}

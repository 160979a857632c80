import { computed, ref } from 'vue'
import { isRefusal, renewing, ServerFailure } from '@/common/request'
import type { Paging } from '@/domain/paging'
import { toast } from '@/platform/feedback'
import { onUnload } from '@/runtime/page'
import { usePagedList } from './pagedList'
import { useSend } from './send'
import { useTicks } from './ticks'

/** What is done to several records by one call. */
export interface BatchOperation {
  run(ids: string[]): Promise<unknown>
  success: string
  /** They stay in the list; usually they have moved on. */
  isKept?: boolean
}

/** How long the user may read what came of it before the list is read anew. */
const PAUSE = 1500

const EVERYTHING: Paging = { page: 1, size: -1 }

/**
 * A paged list of records that are ticked to be dealt with together: bills, unless `id` names another field. Only "全选"
 * ticks those that nobody has scrolled to: it brings them all into the list. Ticks last until the next query, and count
 * for records that are still there.
 */
export function useTickedList<R extends object>(
  load: (paging: Paging) => Promise<R[]>,
  { id = 'billNo' as keyof R, ...options }: Parameters<typeof usePagedList<R>>[1] = {},
) {
  /** The list holds every record of the query, whatever comes on a page. */
  const isWhole = ref(false)
  const list = usePagedList<R>(
    async (paging) => (!isWhole.value ? load(paging) : paging.page === 1 ? load(EVERYTHING) : []),
    { size: 20, id, ...options },
  )

  const rows = () => list.rows as R[]
  const idOf = (row: R) => String(row[id])
  const ticks = useTicks(rows, idOf)
  const ticked = computed(() => rows().filter(ticks.isTicked))
  const isAll = computed(() => (isWhole.value || list.state === 'end') && ticks.isAll.value)

  const { send } = useSend({ back: 0 })
  let timer: ReturnType<typeof setTimeout> | undefined
  onUnload(() => clearTimeout(timer))
  function renewSoon() {
    clearTimeout(timer)
    timer = setTimeout(() => renewing(list.renew), PAUSE)
  }

  function forget() {
    ticks.tick([])
    isWhole.value = false
  }

  async function tickAll() {
    clearTimeout(timer)
    isWhole.value = true
    await list.reload({ keepRows: true })
    if (list.state === 'failed') isWhole.value = false
    // Another query may have begun meanwhile, whose records nobody has ticked.
    else if (isWhole.value) ticks.tick(rows())
  }

  return {
    list,
    /** In the order of the list. */
    ticked,
    isAll,
    isTicked: ticks.isTicked,
    toggle: ticks.toggle,
    async toggleAll() {
      if (isAll.value) ticks.tick([])
      else await tickAll()
    },
    /** Another query. With `keepsAll` an "全选" stays on, and ticks what is found now. */
    async restart({ keepsAll = false } = {}) {
      const wasAll = keepsAll && isWhole.value && isAll.value
      clearTimeout(timer)
      forget()
      if (!wasAll) return list.reload()
      list.rows = []
      await tickAll()
    },
    /** The ids of those that are ticked, or nothing when the user has to be told to tick some. */
    numbers(): string[] | undefined {
      if (ticked.value.length) return ticked.value.map(idOf)
      toast('请选择单据')
      return undefined
    },
    /** What is done to records can't happen to them twice: after a lost answer the list is read before anything else. */
    deal: (ids: string[], { run, success, isKept }: BatchOperation) =>
      send(
        () =>
          run(ids).catch((error) => {
            if (!isRefusal(error)) {
              list.rows = []
              void list.renew()
            } else if (error instanceof ServerFailure) {
              // Somebody else may have dealt with one of them: the others can go without it.
              renewSoon()
            }
            throw error
          }),
        {
          success,
          done() {
            forget()
            if (!isKept) list.rows = rows().filter((row) => !ids.includes(idOf(row)))
            // The server counts its pages anew: until they are read again, none may follow the old ones.
            list.state = 'first'
            renewSoon()
          },
        },
      ),
  }
}

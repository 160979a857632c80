import { computed, ref, shallowRef } from 'vue'
import { ServerFailure } from '@/common/request'
import type { Paging } from '@/domain/paging'
import { toast } from '@/platform/feedback'
import { onUnload } from '@/runtime/page'
import { isRefusal } from './bill'
import { usePagedList } from './pagedList'
import { useSend } from './send'

/** What is done to several bills by one call. */
export interface BatchOperation {
  run(billNos: string[]): Promise<unknown>
  success: string
  /** They stay in the list; usually they have moved on. */
  isKept?: boolean
}

/** How long the user may read what came of it before the list is read anew. */
const PAUSE = 1500

const EVERYTHING: Paging = { page: 1, size: -1 }

/**
 * A paged list of bills that are ticked to be dealt with together. Only "全选" ticks bills that nobody has scrolled to:
 * it brings them all into the list. Ticks last until the next query, and count for bills that are still there.
 */
export function useTickedList<R extends { billNo: string }>(
  load: (paging: Paging) => Promise<R[]>,
  options?: Parameters<typeof usePagedList>[1],
) {
  const ticks = shallowRef<ReadonlySet<string>>(new Set())
  /** The list holds every bill of the query, whatever comes on a page. */
  const isWhole = ref(false)
  const list = usePagedList<R>(
    async (paging) => (!isWhole.value ? load(paging) : paging.page === 1 ? load(EVERYTHING) : []),
    { size: 20, ...options },
  )

  const ticked = computed(() => (list.rows as R[]).filter(({ billNo }) => ticks.value.has(billNo)))
  const isAll = computed(
    () =>
      (isWhole.value || list.state === 'end') &&
      ticked.value.length > 0 &&
      ticked.value.length === list.rows.length,
  )

  const { send } = useSend({ back: 0 })
  let timer: ReturnType<typeof setTimeout> | undefined
  onUnload(() => clearTimeout(timer))
  function renewSoon() {
    clearTimeout(timer)
    timer = setTimeout(() => list.renew(), PAUSE)
  }

  function forget() {
    ticks.value = new Set()
    isWhole.value = false
  }

  async function tickAll() {
    clearTimeout(timer)
    isWhole.value = true
    await list.reload({ keepRows: true })
    if (list.state === 'failed') isWhole.value = false
    // Another query may have begun meanwhile, whose bills nobody has ticked.
    else if (isWhole.value) ticks.value = new Set(list.rows.map(({ billNo }) => billNo))
  }

  return {
    list,
    /** The ticked bills, in the order of the list. */
    ticked,
    isAll,
    isTicked: ({ billNo }: R) => ticks.value.has(billNo),
    toggle({ billNo }: R) {
      const next = new Set(ticks.value)
      if (!next.delete(billNo)) next.add(billNo)
      ticks.value = next
    },
    async toggleAll() {
      if (isAll.value) ticks.value = new Set()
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
    /** The numbers of the ticked bills, or nothing when the user has to be told to tick some. */
    numbers(): string[] | undefined {
      if (ticked.value.length) return ticked.value.map(({ billNo }) => billNo)
      toast('请选择单据')
      return undefined
    },
    /** What becomes of bills can't happen to them twice: after a lost answer the list is read before anything else. */
    deal: (billNos: string[], { run, success, isKept }: BatchOperation) =>
      send(
        () =>
          run(billNos).catch((error) => {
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
            if (!isKept) list.rows = (list.rows as R[]).filter(({ billNo }) => !billNos.includes(billNo))
            // The server counts its pages anew: until they are read again, none may follow the old ones.
            list.state = 'first'
            renewSoon()
          },
        },
      ),
  }
}

export type TickedList<R extends { billNo: string }> = ReturnType<typeof useTickedList<R>>

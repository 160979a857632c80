import { shallowRef } from 'vue'
import type { Summed } from '@/api/handIn'
import type { Paging } from '@/domain/paging'
import { usePagedList } from '@/use/pagedList'

/** Rows whose answers also bring the sums over all of them. To another question the former sums are no answer. */
export function useSummedList<R extends object, A extends Summed<R, object>>(
  load: (paging: Paging) => Promise<A & Summed<R, object>>,
) {
  const answer = shallowRef<A>()
  let question = 0
  const list = usePagedList<R>(
    async (paging) => {
      const mine = ++question
      const found = await load(paging)
      if (mine === question) answer.value = found
      return found.list ?? []
    },
    { size: 15, start: 'manual' },
  )
  return {
    list,
    /** The latest one. */
    answer,
    restart() {
      answer.value = undefined
      return list.reload()
    },
  }
}

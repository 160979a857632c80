import { shallowRef } from 'vue'
import type { Summed } from '@/api/handIn'
import type { Paging } from '@/domain/paging'
import { usePagedList } from '@/use/pagedList'

type RowOf<A> = A extends Summed<infer R, unknown> ? R : never

/**
 * Rows whose answers also bring the sums over all of them, told apart by `id`. To another question the former sums are
 * no answer.
 */
export function useSummedList<A extends Summed<object, object>>(
  load: (paging: Paging) => Promise<A>,
  id: keyof RowOf<A>,
) {
  const answer = shallowRef<A>()
  let question = 0
  const list = usePagedList<RowOf<A>>(
    async (paging) => {
      const mine = ++question
      const found = await load(paging)
      // A further page may come without them.
      if (mine === question) answer.value = { ...found, sum: found.sum ?? answer.value?.sum }
      return (found.list ?? []) as RowOf<A>[]
    },
    { size: 15, start: 'manual', id },
  )
  return {
    list,
    /** The latest one, with the latest sums. */
    answer,
    restart() {
      answer.value = undefined
      return list.reload()
    },
  }
}

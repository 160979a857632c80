import { computed, shallowRef } from 'vue'
import type { customerStatement, StatementBill, StatementMonth } from '@/api/balances'
import type { Paging } from '@/domain/paging'
import { useReport } from '@/use/report'

/** Behind what is owed, behind the advances, and the sums of each month. */
const LISTS = ['arrears', 'advances', 'months'] as const

interface Source<S> {
  lists: typeof customerStatement
  sum(query: object): Promise<S>
  query(): object
  start?: 'manual'
}

/** The bills that make the balances of a customer or a supplier, and the months they lie in. */
export function useStatement<S>({ lists, sum, query, start }: Source<S>) {
  const tab = shallowRef(0)
  const list = computed(() => LISTS[tab.value] ?? 'arrears')
  /** The months are asked with what the bills before them were. */
  let searchArrear = ''

  const report = useReport(
    {
      query: () => ({ ...query(), searchArrear }),
      load: (asked, paging: Paging): Promise<(StatementBill | StatementMonth)[]> =>
        lists[list.value](asked, paging),
      sum,
    },
    // Of the months only the first page is shown.
    { start, isWhole: () => list.value === 'months' },
  )
  return {
    ...report,
    tab,
    list,
    show(at: number) {
      tab.value = at
      if (list.value !== 'months') searchArrear = list.value === 'advances' ? 'Y' : ''
      return report.rows.reload()
    },
  }
}

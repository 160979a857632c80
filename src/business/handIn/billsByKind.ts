import { computed, ref, shallowRef } from 'vue'
import { listDayBills, type DayBills, type HandInPeriod } from '@/api/handIn'
import type { ReportRow } from '@/components/bill/list/ReportBill.vue'
import { usePagedList } from '@/use/pagedList'

const KINDS = [
  { name: '销售', billType: 'XSD' },
  { name: '退货', billType: 'XST' },
  { name: '订货', billType: 'DHD' },
  { name: '收款', billType: 'SKD' },
  { name: '费用', billType: 'FYD' },
] as const

/** Somebody's bills of some days, one kind at a time, with how many there are of each and the money that he has to bring. */
export function useBillsByKind(period: () => HandInPeriod) {
  const current = ref(0)
  const counts = shallowRef<Record<string, number>>({})
  const sums = shallowRef<DayBills>()
  let question = 0
  let asked = {}

  const list = usePagedList<ReportRow>(
    async (paging) => {
      const mine = ++question
      const { billType } = KINDS[current.value]!
      const query = { isNew: 'Y', ...period(), billType, ...paging } as const
      asked = query
      const found = await listDayBills(query)
      if (mine === question) {
        sums.value = found
        // An answer may count some of them; one that counts none has none.
        const counted = found.billHeadMap ?? {}
        counts.value = Object.keys(counted).length ? { ...counts.value, ...counted } : {}
      }
      return found.billList ?? []
    },
    { start: 'manual' },
  )

  return {
    current,
    kinds: computed(() => KINDS.map(({ name, billType }) => ({ name, count: counts.value[billType] ?? 0 }))),
    list,
    sums,
    /** What was asked last. */
    request: () => asked,
    turnTo(kind: number) {
      current.value = kind
      return list.reload()
    },
    /** Other days: the former figures aren't theirs. */
    restart() {
      counts.value = {}
      sums.value = undefined
      return list.reload()
    },
  }
}

import { computed, reactive, shallowRef } from 'vue'
import type { DateRange } from '@/domain/dates'
import { getQueryStr } from '@/domain/filterSummary'
import { readFilter, type FilterAnswer, type ReadFilter } from '@/domain/reportFilter'
import { toast } from '@/platform/feedback'
import { navigateTo, type Query } from '@/runtime/navigation'

interface Options {
  /** The filter page and its options. */
  route: string
  query?: Query
  range: DateRange
  /** What is in force before the filter page has answered. */
  fixed?: Pick<ReadFilter, 'fields' | 'chosen'>
  /** For reports that read some fields in their own way. */
  read?(answer: FilterAnswer): ReadFilter
}

/** The period and the filters of a report whose filters have a page of their own. */
export function useReportFilter({ route, query, range: first, fixed, read = readFilter }: Options) {
  const range = shallowRef(first)
  const filter = shallowRef({ fields: {}, chosen: {}, summary: '无', ...fixed })
  const period = computed(() => ({ beginDate: range.value[0], endDate: range.value[1] }))

  return reactive({
    range,
    /** For the request. */
    fields: computed((): Record<string, string> => ({ ...period.value, ...filter.value.fields })),
    summary: computed(() => getQueryStr(filter.value.summary, period.value)),
    /** Opens the filter page; its answer is in force when `apply` is called. */
    async open(apply: () => void) {
      const page = await navigateTo(route, query, {
        saleScreen({ data }: { data: FilterAnswer }) {
          try {
            const answer = read(data)
            filter.value = answer
            range.value = answer.range
          } catch {
            return toast('所选内容无法用于筛选')
          }
          apply()
        },
      })
      page.emit('defaultParams', { ...period.value, ...filter.value.chosen })
    },
  })
}

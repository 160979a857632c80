import { shallowRef } from 'vue'
import type { Choice } from '@/domain/choice'
import type { DateRange } from '@/domain/dates'
import { navigateTo } from '@/runtime/navigation'

/** A field of the filter page: ids with their records, a text, a range, or a reason with its place among all. */
interface Field {
  submitName: string
  selected: unknown
  list?: readonly Choice[]
}

/** What the filter page has answered: for the request, and for the page when it opens again. */
export function useLendingFilter(isBound: boolean, customer?: Choice) {
  const first = { beginDate: '', endDate: '' }
  const fields = shallowRef<Record<string, unknown> & typeof first>({
    ...first,
    ...(customer && { customerID: [customer.value] }),
  })
  let chosen: Record<string, unknown> = customer ? { customerID: [customer] } : {}

  function take(answer: Record<string, Field>) {
    const next: typeof fields.value = { ...first }
    chosen = {}
    for (const { submitName, selected, list } of Object.values(answer)) {
      if (submitName === 'range') [next.beginDate = '', next.endDate = ''] = selected as DateRange
      else if (submitName === 'lendReason') {
        const { value, index } = (selected || {}) as { value?: string; index?: number }
        next.lendReason = value
        chosen.lendReason = index
      } else {
        next[submitName] = selected
        chosen[submitName] = Array.isArray(selected) ? list : selected
      }
    }
    fields.value = next
  }

  async function open(apply: () => void) {
    const page = await navigateTo(
      '/pages/functions/borrow/borrowScreen',
      { type: isBound ? 1 : 0 },
      {
        saleScreen({ data }: { data: Record<string, Field> }) {
          take(data)
          apply()
        },
      },
    )
    const { beginDate, endDate } = fields.value
    page.emit('defaultParams', { ...chosen, beginDate, endDate })
  }
  return { fields, open }
}

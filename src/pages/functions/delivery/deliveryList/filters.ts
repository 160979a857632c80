import type { Choice } from '@/domain/choice'
import { quotedIdsOf } from '@/domain/quotedIds'

/** One filter as the filter page answers it. */
interface Field {
  submitName: string
  /** Its name in the summary. */
  submitText: string
  /** Two days, an option, or the names of the list. */
  selected?: unknown
  list?: readonly Choice[]
}
export type Answer = Record<string, Field>

const ONE_VALUE = ['billType', 'domain', 'smallDomain']

/** What the list asks for, what the filter page is told the next time, and both in words. */
export function filtersOf({ range, ...fields }: Answer) {
  const [beginDate = '', endDate = ''] = (range?.selected ?? []) as string[]
  const query: Record<string, unknown> = { beginDate, endDate }
  const shown: Record<string, unknown> = { beginDate, endDate }
  const words = beginDate || endDate ? [`${range!.submitText}：${beginDate}至${endDate}`] : []
  for (const [name, { submitName, submitText, selected, list = [] }] of Object.entries(fields)) {
    const isOne = ONE_VALUE.includes(name)
    const { value = '', text } = (isOne && selected ? selected : {}) as Partial<Choice>
    query[submitName] = isOne ? value : quotedIdsOf(list)
    shown[name] = name === 'billType' ? selected : list
    const names = isOne ? text : selected
    if (names) words.push(`${submitText}：${names}`)
  }
  return { query, shown, summary: words.join('； ') }
}

export const NO_FILTERS = filtersOf({})

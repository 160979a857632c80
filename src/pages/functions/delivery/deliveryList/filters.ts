import type { Choice } from '@/domain/choice'
import { quotedIds } from '@/domain/quotedIds'

/** One filter as the filter page answers it. */
interface Field {
  submitName: string
  /** Two days, an option, or the names of the list. */
  selected?: unknown
  list?: readonly Choice[]
}
export type Answer = Record<string, Field>

const ONE_VALUE = ['billType', 'domain', 'smallDomain']

/** What the list asks for, and what the filter page is told the next time. */
export function filtersOf({ range, ...fields }: Answer) {
  const [beginDate = '', endDate = ''] = (range?.selected ?? []) as string[]
  const query: Record<string, unknown> = { beginDate, endDate }
  const shown: Record<string, unknown> = { beginDate, endDate }
  for (const [name, { submitName, selected, list = [] }] of Object.entries(fields)) {
    const isOne = ONE_VALUE.includes(name)
    query[submitName] = isOne
      ? ((selected as Choice | undefined)?.value ?? '')
      : quotedIds(list.map(({ value }) => value))
    shown[name] = name === 'billType' ? selected : list
  }
  return { query, shown }
}

export const NO_FILTERS = { beginDate: '', endDate: '' }

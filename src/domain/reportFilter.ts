import type { Choice } from './choice'
import type { DateRange } from './dates'
import { quotedIdsOf } from './quotedIds'

/** One field of a report's filter page, as the page hands it to its report. */
export interface FilterField {
  submitName: string
  /** Its name in the summary. */
  submitText: string
  /** The chosen names in one text, two days, those codes of the list that are ticked, or what was typed. */
  selected: string | readonly string[]
  /** What was chosen, or could be ticked; missing where the user types. */
  list?: readonly Choice[]
  /** The names of the ticked ones, where none may be ticked. */
  word?: string
}
export type FilterAnswer = Record<string, FilterField>

/** What a filter page answered: for the request, for the page when it opens again, and in words. */
export interface ReadFilter {
  range: DateRange
  fields: Record<string, string>
  chosen: Record<string, unknown>
  summary: string
}

export function readFilter(answer: FilterAnswer): ReadFilter {
  const read: ReadFilter = { range: ['', ''], fields: {}, chosen: {}, summary: '' }
  const tell = (label: string, words: string) => (read.summary += `${label}：${words}； `)

  for (const { submitName, submitText, selected, list } of Object.values(answer)) {
    if (submitName === 'range') {
      const [begin = '', end = ''] = selected
      read.range = [begin, end]
      if (begin && end) tell(submitText, `${begin}至${end}`)
    } else if (!list) {
      const text = String(selected)
      read.fields[submitName] = read.chosen[submitName] = text
      if (text) tell(submitText, text)
    } else if (typeof selected === 'string') {
      read.fields[submitName] = quotedIdsOf(list)
      read.chosen[submitName] = list.length ? list : ''
      if (list.length) tell(submitText, selected)
    } else {
      read.fields[submitName] = selected.join(',')
      read.chosen[submitName] = selected.length ? selected : ''
      const ticked = list.filter(({ value }) => selected.includes(String(value)))
      tell(submitText, ticked.length === list.length ? '全部' : ticked.map(({ text }) => text).join(','))
    }
  }
  return read
}

import type { DateRange } from './dates'
import { quotedIds } from './quotedIds'

/** One criterion of the filter page that belongs to a file of records. */
export interface ScreenField {
  submitName: string
  selected: unknown
  /** The ticked ids, where several can be chosen. */
  check?: (string | number)[]
  list?: object[]
}

/** What such a page answered: the fields for the request, and the choices as the page takes them back next time. */
export function readScreen(form: Record<string, ScreenField>) {
  const fields: Record<string, unknown> = {}
  const chosen: Record<string, unknown> = {}
  for (const { submitName, selected, check, list = [] } of Object.values(form)) {
    chosen[submitName] = check ?? selected
    if (submitName === 'range') [fields.beginDate, fields.endDate] = selected as DateRange
    else if (submitName === 'array') {
      const { sortField, sortBy } = list[Number(selected)] as { sortField: string; sortBy: string }
      Object.assign(fields, { sortField, sortBy })
    } else fields[submitName] = check ? quotedIds(check) : selected
  }
  return { fields, chosen }
}

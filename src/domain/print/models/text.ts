import { fieldOf, isOn, type Fields } from '../fields'
import type { ModelText } from './model'

const PLACEHOLDER = /\{\{(\w+)\}\}/g

/** The server writes some missing values as words. */
export const isMissing = (value: unknown) => value == null || value === 'null' || value === 'undefined'

/** The fields that a text names, in order. */
export const fieldsIn = ({ value }: ModelText) =>
  typeof value === 'string' ? Array.from(value.matchAll(PLACEHOLDER), (match) => match[1]!) : []

/** The text with the record's values in it; empty when it is not to be seen. */
export function filledText(text: ModelText, record: Fields, flags: Fields): string {
  if (text.show && !isOn(flags, text.show)) return ''
  if (text.none && isOn(flags, text.none)) return ''

  const fields = fieldsIn(text)
  const isSeen = (field: string) => !text.isShow || isOn(flags, field)
  if (fields.length && !fields.some(isSeen)) return ''
  // A label doesn't stand alone.
  if (text.type && fields.length === 1 && !fieldOf(record, fields[0]!)) return ''

  return (
    String(text.value ?? '')
      .replace(PLACEHOLDER, (_, field: string) => {
        const value = fieldOf(record, field)
        return isMissing(value) || !isSeen(field) ? '' : String(value)
      })
      // Brackets around nothing. An "@" has always been the mark for them, and is never seen.
      .replace(/\(\)|@/g, '')
  )
}

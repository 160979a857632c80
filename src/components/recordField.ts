import type { Component } from 'vue'
import type { Choice } from '@/domain/choice'
import { isSameId } from '@/domain/values'

type AnyRecord = Partial<Record<string, unknown>>

/** Where a record holds something that was chosen: the fields of its id and of its name, or that of its name alone. */
export type ChoiceFields<K extends string> = readonly [id: K, text: K] | readonly [text: K]

/** A field of a record: one line of text unless `kind` says otherwise. */
export interface RecordField<K extends string> {
  name: K
  label: string
  /**
   * Numbers are whole ("digits"), have two decimals ("money") or any. A few choices stand side by side (`isLocked` ones
   * can't be tapped), of which one or, as `several`, any can be ticked; those of a `sheet` are offered in a bottom sheet,
   * and asked for with `load` when the tap comes before them. Of all of them the record holds ids. A "day" is chosen, too,
   * and so is an "hour" that is still to come. "photos" and "range" hold lists, `photos` one photo in each of its fields.
   * One that is "drawn" stands in the form's slot of its name.
   */
  kind?:
    | 'phone'
    | 'digits'
    | 'number'
    | 'money'
    | 'lines'
    | 'fixed'
    | 'photos'
    | 'day'
    | 'hour'
    | 'range'
    | 'drawn'
    | readonly Choice[]
    | { several: readonly Choice[] }
    | { sheet: readonly Choice[]; isMultiple?: boolean; load?(): Promise<readonly Choice[]> }
    | PhotoFields<K>
  /**
   * Opens a chooser with what is chosen, and with the record. Its answer is the new choice, if there is one. The field
   * holds it as a list unless `into` says otherwise.
   */
  choose?(list: readonly Choice[], record: AnyRecord): Promise<readonly Choice[] | undefined>
  /** The fields of the record that take what was chosen; an area and its part are two choices. */
  into?: readonly ChoiceFields<K>[]
  /** What stands between its choices; a comma. */
  between?: string
  isRequired?: boolean
  /** Something is always chosen: it can be changed, but not emptied. `'here'`: only its chooser can do that. */
  isKept?: boolean | 'here'
  placeholder?: string
  /** Its value isn't told, only that there is one: a mark empties it. The placeholder says why. */
  isHidden?: boolean
  /** How many characters it takes, or how many photos. */
  limit?: number
  /** Stands behind the value. */
  unit?: string
  /** It takes nothing now; a tap tells why, if there is something to say. */
  locked?: string
  /** It opens with a tap once this has answered true. */
  unlock?(): Promise<boolean> | boolean
  /** Its value is on its way. */
  isBusy?: boolean
  /** What is taken of the text that is typed. */
  clean?(text: string): string
  /** A word, or a sign, at its end that does something for it. */
  button?: { text: string; icon?: Component; run(): unknown }
  /** When the user has gone on to another field, and when he has changed this one before. */
  left?(): unknown
  changed?(): unknown
  /** When he has emptied it with its mark. */
  cleared?(): unknown
}

export interface PhotoFields<K extends string> {
  photos: readonly (readonly [name: K, caption?: string])[]
  /** They are stored as they are taken, and the record holds their addresses. */
  isStored?: boolean
}

/** What a record holds in these fields, as choices. */
export const choicesIn = (record: AnyRecord, into: readonly ChoiceFields<string>[]): Choice[] =>
  into.flatMap((fields) => {
    const text = String(record[fields.at(-1)!] ?? '')
    // What is known by its name alone has no id.
    const value = fields.length === 2 ? record[fields[0]] : text && 0
    return isSameId(value, '') ? [] : [{ value: value as Choice['value'], text }]
  })

/** The fields of a record with these choices; what isn't chosen is empty. */
export const fieldsOf = (into: readonly ChoiceFields<string>[], list: readonly Choice[]): AnyRecord =>
  Object.fromEntries(
    into.flatMap((fields, at) => {
      const { value = '', text = '' } = list[at] ?? {}
      const [first, second] = fields
      return second === undefined
        ? [[first, text]]
        : [
            [first, value],
            [second, text],
          ]
    }),
  )

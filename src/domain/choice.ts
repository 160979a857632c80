/** A chosen record: its key as the server gives it, and its name. Some choosers add fields. */
export interface Choice {
  value: string | number
  text: string
  [extra: string]: unknown
}

/** A number and its decimal text name the same record. */
export const isChosen = (list: readonly { value: unknown }[], value: unknown) =>
  list.some((choice) => String(choice.value) === String(value))

/** A record with those that are filed under it. */
export interface Branch extends Choice {
  value: string
  /** How many others are found in it. */
  count?: number
  secondList?: readonly Branch[] | null
}

export const YES_NO: readonly Choice[] = [
  { value: 'Y', text: '是' },
  { value: 'N', text: '否' },
]

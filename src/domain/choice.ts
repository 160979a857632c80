/** A chosen record: its key as the server gives it, and its name. Some choosers add fields. */
export interface Choice {
  value: string | number
  text: string
  [extra: string]: unknown
}

/** A number and its decimal text name the same record. */
export const isChosen = (list: readonly { value: unknown }[], value: unknown) =>
  list.some((choice) => String(choice.value) === String(value))

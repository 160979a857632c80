/** A record as the server sends it: texts that are ready to be printed, and lists of such records. */
export type Fields = Record<string, unknown>

/** What should be a list; an empty one in place of anything else. */
export const listOf = <T = Fields>(value: unknown) => (Array.isArray(value) ? (value as T[]) : [])

export const fieldOf = (record: Fields, name: string) =>
  Object.hasOwn(record, name) ? record[name] : undefined

/** Whether the print flags ask for this item. */
export const isOn = (flags: Fields, item: string) => fieldOf(flags, `${item}IsShow`) === 'Y'

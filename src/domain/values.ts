/** The kind of a value: "Object", "Array", "String", "Null" … */
export const toRawType = (value: unknown) => Object.prototype.toString.call(value).slice(8, -1)

/** A copy down to the last field; records become plain ones. */
export function deepClone<T>(value: T): T
export function deepClone(value: unknown): unknown {
  if (Array.isArray(value)) return value.map((item) => deepClone(item))
  if (value instanceof Date) return new Date(value)
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, deepClone(field)]))
}

/** What was chosen, joined by commas, or the fallback when nothing is. */
export const namesOf = (list: readonly { text?: string }[], fallback: string) =>
  list.length ? list.map(({ text }) => text).join(',') : fallback

/** The server gives an id now as a number, now as a text. */
export const isSameId = (one: unknown, other: unknown) => String(one ?? '') === String(other ?? '')

/** The list with one entry moved to another place. */
export function withMoved<T>(list: readonly T[], from: number, to: number): T[] {
  const moved = [...list]
  moved.splice(to, 0, ...moved.splice(from, 1))
  return moved
}

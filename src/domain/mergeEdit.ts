type Fields = Record<string, unknown>

/** A missing value is an empty one, and the server gives a number now as such, now as a text. */
function textOf(value: unknown): string {
  if (typeof value !== 'object' || value === null) return String(value ?? '')
  const filled = Object.entries(value)
    .map(([name, field]) => [name, textOf(field)] as const)
    .filter(([, text]) => text)
  return filled.length ? JSON.stringify(filled.sort(([one], [other]) => (one < other ? -1 : 1))) : ''
}
const isSame = (one: unknown, other: unknown) => textOf(one) === textOf(other)

interface Parts<R> {
  /** Fields that make up one value, such as an id and its name. */
  together?: readonly (readonly (keyof R & string)[])[]
  /** Lists that are compared row by row, each with the field that tells its rows apart. */
  rows?: { readonly [name in keyof R]?: string }
}

/**
 * A record that others may have changed while a form was open: what the user of the form has changed, and for the rest what
 * stands there now. All three come in the same form.
 */
export function mergeEdit<R extends object>(
  opened: R,
  edited: R,
  current: R,
  { together = [], rows = {} }: Parts<R> = {},
): R {
  const [before, typed, now] = [opened, edited, current] as Fields[] as [Fields, Fields, Fields]
  const merged = { ...typed }
  const grouped = together.flat() as string[]
  const alone = Object.keys({ ...typed, ...now }).filter((name) => !grouped.includes(name))
  for (const names of [...together, ...alone.map((name) => [name])]) {
    const isSameIn = (one: Fields, other: Fields) => names.every((name) => isSame(one[name], other[name]))
    if (isSameIn(before, now)) continue
    const [name = ''] = names
    const key = (rows as Record<string, string | undefined>)[name]
    if (isSameIn(before, typed)) for (const each of names) merged[each] = now[each]
    else if (key) merged[name] = mergeRows(listIn(before[name]), listIn(typed[name]), listIn(now[name]), key)
  }
  return merged as R
}

const listIn = (value: unknown) => (Array.isArray(value) ? value : []) as object[]

/** The same for a list, in which a row is one value. `key`: the field that tells its rows apart. */
export function mergeRows<R extends object>(
  opened: readonly R[],
  edited: readonly R[],
  current: readonly R[],
  key: string,
): R[] {
  const find = (list: readonly R[], row: R) =>
    list.find((each) => isSame((each as Fields)[key], (row as Fields)[key]))
  const isChanged = (row: R) => !isSame(find(opened, row), row)
  const there = current.flatMap((row) => {
    const typed = find(edited, row)
    if (!typed) return find(opened, row) ? [] : [row]
    return isChanged(typed) ? [{ ...row, ...typed }] : [row]
  })
  return [...there, ...edited.filter((row) => !find(current, row) && isChanged(row))]
}

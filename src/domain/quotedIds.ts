/** An id as it stands in a quoted list. One that holds a quote could end the list, and is refused. */
export function quotedId({ value }: { value: string | number }) {
  if (/['\\]/.test(String(value))) throw new Error('An id holds a quote')
  return `'${value}'`
}

/** Several ids as some paths read them: 'a','b'. */
export const quotedIds = (ids: readonly (string | number)[]) =>
  ids.map((value) => quotedId({ value })).join(',')

/** The ids of chosen records, as the same paths read them. */
export const quotedIdsOf = (choices: readonly { value: string | number }[]) => choices.map(quotedId).join(',')

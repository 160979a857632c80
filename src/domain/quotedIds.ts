import { quotedId } from './filterCriteria'

/** Several ids as some paths read them: 'a','b'. Throws when one holds a quote. */
export const quotedIds = (ids: readonly (string | number)[]) =>
  ids.map((value) => quotedId({ value })).join(',')

import { Refusal, signedIn, type UserCall } from './route.ts'

type Body = UserCall['body']

/** A record as the client's choosers show it. */
export interface Choice {
  value: string
  text: string
}

/** The page that was asked for, as `page` or `current`. Who names no size, or says `isPage` "N", gets all rows. */
export function pageOf<T>(rows: readonly T[], { page, current, size, isPage }: Body): readonly T[] {
  const number = Number(page ?? current ?? 1)
  const length = Number(size ?? Infinity)
  if (!(number >= 1) || !(length >= 1)) throw new Refusal('页码不正确')
  return isPage === 'N' ? rows : rows.slice((number - 1) * length, number * length)
}

/** Whether one of several texts holds what was typed into a search field. */
export function search(keyWords: unknown) {
  const word = String(keyWords ?? '')
    .trim()
    .toLowerCase()
  return (...texts: string[]) => texts.some((text) => text.toLowerCase().includes(word))
}

/** A filter by ids, which come joined by commas; none of them let everything through. */
export function among(ids: unknown) {
  const wanted = new Set(String(ids ?? '').split(','))
  return (...values: (string | undefined)[]) => !ids || values.some((value) => wanted.has(value!))
}

/** The same on paths that want each id in quotes: '1','2'. */
export function amongQuoted(ids: unknown) {
  const text = String(ids ?? '')
  if (!/^(?:'[^']*'(?:,'[^']*')*)?$/.test(text)) throw new Refusal('编号格式不正确')
  return among(text.replaceAll("'", ''))
}

/** What was chosen in a filter, as the client sends it: a list, or a text such as "'1','2'" or "1,2". */
export const idsIn = (chosen: unknown): string[] =>
  (Array.isArray(chosen)
    ? chosen.map(String)
    : String(chosen ?? '')
        .replaceAll("'", '')
        .split(',')
  ).filter(Boolean)

/** The asked page of the choices that the search finds. */
export function found<T extends Choice>(choices: readonly T[], body: Body): readonly T[] {
  const isFound = search(body.keyWords)
  return pageOf(
    choices.filter(({ text }) => isFound(text)),
    body,
  )
}

/** Answers a list of choices. */
export const listed = (choicesOf: (call: UserCall) => readonly Choice[]) =>
  signedIn((call) => found(choicesOf(call), call.body))

/** The same, wrapped as the newer paths do. */
export const recorded = (choicesOf: (call: UserCall) => readonly Choice[]) =>
  signedIn((call) => ({ records: found(choicesOf(call), call.body) }))

import { isOn, type Fields } from '../models/text'

/** Where a text stands; at the left without it. */
export type Side = 'center' | 'right'

/** A row of a receipt on the screen. */
export type Row =
  | { kind: 'text'; text: string; side?: Side }
  /** A dashed line, with or without a title in it. */
  | { kind: 'rule'; text?: string; side?: Side }
  /** From the left edge to the right one. */
  | { kind: 'spread'; texts: string[] }

/**
 * The rows of a layout, which is written as it looks:
 *
 *     '^{customerName}'                   centred, with a field of the record
 *     '*销售单{(billStatus)}'              a title in a line; the field in brackets, if it holds anything
 *     '-'                                 a line
 *     '出：{outName} | 入：{inName}'       left and right
 *     '仓库：{warehouseName?}'             gone when the field is empty
 *     '[signer,boss]签收人：'              only with the print flag of one of these items
 *     '[!signer,boss]签收人：'             only with none of them
 *     '{salPrice!}{invPrice!}'            each only with its own flag
 */
export const rowsOf = (layout: readonly string[], record: Fields, flags: Fields): Row[] =>
  layout.flatMap((line): Row[] => {
    if (line === '-') return [{ kind: 'rule' }]
    const mark = /^[*^]/.exec(line)?.[0]
    const texts = (mark ? line.slice(1) : line)
      .split(' | ')
      .map((item) => textOf(item, record, flags))
      .filter((text) => text !== undefined)
    if (texts.length > 1) return [{ kind: 'spread', texts }]
    return texts.map((text) =>
      mark ? { kind: mark === '*' ? 'rule' : 'text', text, side: 'center' } : { kind: 'text', text },
    )
  })

/** One text of a layout; nothing when it is not to be seen. */
export function textOf(item: string, record: Fields, flags: Fields): string | undefined {
  const [conditions] = /^(\[!?[\w,]+\])*/.exec(item)!
  for (const [, not, names] of conditions.matchAll(/\[(!?)([\w,]+)\]/g))
    if (names!.split(',').some((name) => isOn(flags, name)) === !!not) return

  let isGone = false
  const text = item
    .slice(conditions.length)
    .replace(/\{( ?\(|)(\w+)\)?([?!]?)\}/g, (_, bracket: string, field: string, mark: string) => {
      const value = String(record[field] ?? '')
      if (mark === '?' && !value) isGone = true
      if (mark === '!' && !isOn(flags, field)) return ''
      return bracket && value ? `${bracket}${value})` : value
    })
  return isGone ? undefined : text
}

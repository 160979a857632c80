import { numbered, textOf, type BillLayout } from '../layout'
import type { Fields } from '../fields'

/** Where a text stands; at the left without it. */
export type Side = 'center' | 'right'

/** A row of a receipt on the screen. */
export type Row =
  | { kind: 'text'; text: string; side?: Side }
  /** A dashed line, with or without a title in it. */
  | { kind: 'rule'; text?: string; side?: Side }
  /** From the left edge to the right one. */
  | { kind: 'spread'; texts: string[] }

/** The rows of a layout for the screen. */
export const rowsOf = (layout: readonly string[], record: Fields, flags: Fields): Row[] =>
  layout.flatMap((line): Row[] => {
    if (line === '-' || line === '*') return [{ kind: 'rule' }]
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

/** The layout once for each line. */
export const cardsOf = (layout: readonly string[], lines: readonly Fields[], flags: Fields): Row[] =>
  numbered(lines, flags).flatMap((line) => rowsOf(layout, line, flags))

export const billRows = (layout: BillLayout, head: Fields, lines: readonly Fields[], flags: Fields) => [
  ...rowsOf(layout.head, head, flags),
  ...cardsOf(layout.card, lines, flags),
  ...rowsOf(layout.foot, head, flags),
]

import type { TickNode } from '@/api/agreements'
import { isChosen, type Choice } from '@/domain/choice'
import { tickRow, treeRows, untickRows, type TreeRow } from '@/domain/treeRows'

/** What was ticked: the top rows, some of them only in part, and those under them. */
export interface Ticked {
  list: readonly Choice[]
  small: readonly Choice[]
}

const OPTIONS = { isMultiple: true, childKey: 'subList' }

/** 0 not ticked, 1 in part, 2 whole. */
const stateOf = ({ checked, indeterminate }: TreeRow) => (checked ? 2 : Number(indeterminate))

/** The rows with their ticks. What a top row is follows from those under it. */
export function tickedTree(nodes: readonly TickNode[], { list, small }: Ticked): TreeRow[] {
  const rows = treeRows(nodes as never, OPTIONS, [])
  for (const row of rows)
    if (row.rank ? isChosen(small, row.id) : row.lastRank && isChosen(list, row.id))
      tickRow(rows, row, OPTIONS)
  return rows
}

export const tick = (rows: readonly TreeRow[], row: TreeRow) => tickRow(rows, row, OPTIONS)

/** Of all top rows together: whole once each is ticked at least in part. */
export function wholeState(rows: readonly TreeRow[]) {
  const tops = rows.filter(({ rank }) => !rank)
  const count = tops.filter(stateOf).length
  return count && (count === tops.length ? 2 : 1)
}

export function tickAll(rows: readonly TreeRow[]) {
  const isWhole = wholeState(rows) === 2
  untickRows(rows)
  if (!isWhole) for (const row of rows) row.checked = true
}

/** What is ticked now. Rows that a search hides keep what they were. */
export function mergedTicks(rows: readonly TreeRow[], before: Ticked): Ticked {
  const merged = (isTop: boolean, earlier: readonly Choice[]) => {
    const shown = rows.filter(({ rank }) => !rank === isTop)
    const ticked = shown
      .filter(stateOf)
      .map((row) => ({ value: row.id, text: row.name, isChoose: stateOf(row) }))
    const isShown = ({ value }: Choice) => shown.some(({ id }) => String(id) === String(value))
    return [...ticked, ...earlier.filter((choice) => !isShown(choice))]
  }
  return { list: merged(true, before.list), small: merged(false, before.small) }
}

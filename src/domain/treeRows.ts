import type { ChooserOptions } from './filterCriteria'

type Id = string | number
type Node = Record<string, unknown>

/** A node of a tree as a row of a list. */
export interface TreeRow {
  id: Id
  name: string
  /** The node as the server sent it. */
  source: Node
  /** The nodes above, the top one first: their ids, and their ids and names under the names of the node's fields. */
  parentId: Id[]
  parents: Node[]
  /** 0 at the top. */
  rank: number
  /** Without children. */
  lastRank: boolean
  /** Its children are shown. */
  showChild: boolean
  checked: boolean
  /** Some of the rows below are ticked, but not all. */
  indeterminate: boolean
}

export type TreeOptions = Pick<
  ChooserOptions,
  'valueKey' | 'textKey' | 'childKey' | 'showChild' | 'isMultiple' | 'checkStrictly'
>

// Told by their place: areas and their parts may have the same ids.
function below(rows: readonly TreeRow[], row: TreeRow) {
  const after = rows.slice(rows.indexOf(row) + 1)
  const end = after.findIndex(({ rank }) => rank <= row.rank)
  return end < 0 ? after : after.slice(0, end)
}

/** The direct parent first. */
function above(rows: readonly TreeRow[], row: TreeRow) {
  let { rank } = row
  return rows
    .slice(0, rows.indexOf(row))
    .reverse()
    .filter((other) => other.rank < rank && ((rank = other.rank), true))
}

/** The nodes in depth-first order, the chosen ones ticked and in sight. */
export function treeRows(nodes: readonly Node[], options: TreeOptions, chosen: readonly { value: Id }[]) {
  const { valueKey = 'value', textKey = 'text', childKey = 'children', showChild = false } = options
  const ticked = new Set(chosen.map(({ value }) => String(value)))

  const walk = (level: readonly Node[], parentId: Id[], parents: Node[]): TreeRow[] =>
    level.flatMap((source) => {
      const id = source[valueKey] as Id
      const name = String(source[textKey] ?? '')
      const children = (source[childKey] ?? []) as Node[]
      const checked = ticked.has(String(id))
      const row = { id, name, source, parentId, parents, rank: parents.length, checked, indeterminate: false }
      return [
        { ...row, showChild, lastRank: !children.length },
        ...walk(children, [...parentId, id], [...parents, { [valueKey]: id, [textKey]: name }]),
      ]
    })
  const rows = walk(nodes, [], [])

  for (const row of rows.filter(({ checked }) => checked)) {
    for (const parent of above(rows, row)) parent.showChild = true
    markParent(rows, row, options)
  }
  return rows
}

/** The rows whose ancestors are all expanded. */
export function visibleRows(rows: readonly TreeRow[]) {
  let collapsed = Infinity
  return rows.filter(({ rank, showChild }) => {
    if (rank > collapsed) return false
    collapsed = showChild ? Infinity : rank
    return true
  })
}

/** A tick of a top row goes down to all rows below; one on the second level tells on its parent; deeper ones stand alone. */
export function tickRow(rows: readonly TreeRow[], row: TreeRow, options: TreeOptions) {
  if (!options.isMultiple) untickRows(rows)
  row.checked = !row.checked
  if (options.checkStrictly) return
  if (row.rank === 0) {
    row.indeterminate = false
    for (const lower of below(rows, row)) lower.checked = row.checked
  } else markParent(rows, row, options)
}

function markParent(rows: readonly TreeRow[], row: TreeRow, { isMultiple, checkStrictly }: TreeOptions) {
  // A single choice is one row, even where it is the only one of its parent.
  if (row.rank !== 1 || checkStrictly || !isMultiple) return
  const parent = above(rows, row)[0]!
  const siblings = below(rows, parent)
  parent.checked = siblings.every(({ checked }) => checked)
  parent.indeterminate = !parent.checked && siblings.some(({ checked }) => checked)
}

export function untickRows(rows: readonly TreeRow[]) {
  for (const row of rows) row.checked = row.indeterminate = false
}

/** The ticked rows as choice records. */
export const tickedRows = (rows: readonly TreeRow[]) =>
  rows.filter(({ checked }) => checked).map((row) => ({ ...row, value: row.id, text: row.name }))

/*
 * Checks how a nested tree becomes a flat list of rows, how ticks spread between the top two
 * levels, and which rows are in sight. Rows are changed in place, so successive taps and
 * expansions act on the same list. One street shares its number with a district, so a lookup by id
 * alone would mix them up.
 */
import { expect, test } from 'vitest'
import { tickedRows, tickRow, treeRows, visibleRows, type TreeOptions, type TreeRow } from './treeRows'

// A street may have the number of another district.
const nodes = [
  {
    id: 1,
    name: '思明',
    list: [
      { id: 11, name: '中华' },
      { id: 2, name: '厦港' },
    ],
  },
  { id: 2, name: '湖里', list: [{ id: 21, name: '江头', list: [{ id: 211, name: '一组' }] }] },
  { id: 3, name: '岛外', list: [{ id: 31, name: '鼓浪屿' }] },
]
const keys = { valueKey: 'id', textKey: 'name', childKey: 'list' }
const several = { ...keys, isMultiple: true, showChild: true }

/** "思明+ 中华+ 厦港": + is ticked, ~ is partly ticked. */
const marks = (rows: readonly TreeRow[]) =>
  rows.map((row) => row.name + (row.checked ? '+' : '') + (row.indeterminate ? '~' : '')).join(' ')

// The taps are applied in order, and a second tap on a ticked row clears it. Thus 思明 then 中华
// leaves just 厦港 ticked and the parent partial, while in a single choice the later tap replaces
// the earlier.
test.each<[string, TreeOptions, string[], string]>([
  ['a parent ticks all below it', several, ['思明'], '思明+ 中华+ 厦港+ 湖里 江头 一组 岛外 鼓浪屿'],
  [
    'one child less leaves a partial mark',
    several,
    ['思明', '中华'],
    '思明~ 中华 厦港+ 湖里 江头 一组 岛外 鼓浪屿',
  ],
  [
    'the last child ticks the parent',
    several,
    ['中华', '厦港'],
    '思明+ 中华+ 厦港+ 湖里 江头 一组 岛外 鼓浪屿',
  ],
  ['a row further down stands alone', several, ['一组'], '思明 中华 厦港 湖里 江头 一组+ 岛外 鼓浪屿'],
  ['a single choice is one row', keys, ['中华', '鼓浪屿'], '思明 中华 厦港 湖里 江头 一组 岛外 鼓浪屿+'],
  [
    'strictly, nothing cascades',
    { ...several, checkStrictly: true },
    ['思明', '中华'],
    '思明+ 中华+ 厦港 湖里 江头 一组 岛外 鼓浪屿',
  ],
])('%s', (_, options, taps, expected) => {
  const rows = treeRows(nodes, options, [])
  for (const tap of taps)
    tickRow(
      rows,
      rows.find(({ name }) => name === tap)!,
      options,
    )
  expect(marks(rows)).toBe(expected)
})

test('a collapsed tree opens at what was chosen, and keeps its inner state while collapsed', () => {
  // The chosen value is text while the node's id is a number; they match because both are compared
  // as strings. Only the ancestors of that row are opened.
  const rows = treeRows(nodes, { ...keys, isMultiple: true }, [{ value: '211' }])
  const shown = () =>
    visibleRows(rows)
      .map(({ name }) => name)
      .join(' ')
  expect(shown()).toBe('思明 湖里 江头 一组 岛外')

  const district = rows.find(({ name }) => name === '湖里')!
  // Closing the district hides the deeper rows without touching their own `showChild`, so 江头 is
  // still open when it expands again.
  district.showChild = false
  expect(shown()).toBe('思明 湖里 岛外')
  district.showChild = true
  expect(shown()).toBe('思明 湖里 江头 一组 岛外')

  expect(tickedRows(rows)).toMatchObject([
    { value: 211, text: '一组', rank: 2, parentId: [2, 21], parents: [{ id: 2, name: '湖里' }, { id: 21 }] },
  ])
})

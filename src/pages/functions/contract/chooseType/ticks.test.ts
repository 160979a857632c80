/*
 * Pins down how ticks pass between top rows and those under them, how the state of all is summed
 * up, and how new ticks are merged with earlier ones.
 */
import { expect, test } from 'vitest'
import { mergedTicks, tick, tickAll, tickedTree, wholeState } from './ticks'

const NODES = [
  { value: '1', text: '饮料', subList: [{ value: '11', text: '水' }, { value: '12', text: '茶' }] }, // prettier-ignore
  { value: '2', text: '乳品', subList: [{ value: '21', text: '酸奶' }] },
]
const NOTHING = { list: [], small: [] }
const row = (rows: ReturnType<typeof tickedTree>, id: string) => rows.find((each) => each.id === id)!

test('a category is whole with all that is under it; all together once each has something', () => {
  // One of the two under '1' is ticked, so '1' is in part; '2' has nothing, so all together are 1.
  const rows = tickedTree(NODES, { list: [], small: [{ value: '11', text: '水' }] })
  expect([row(rows, '1').indeterminate, wholeState(rows)]).toEqual([true, 1])
  tick(rows, row(rows, '21'))
  expect([row(rows, '2').checked, wholeState(rows)]).toEqual([true, 2])
  expect(mergedTicks(rows, NOTHING)).toEqual({
    list: [
      { value: '1', text: '饮料', isChoose: 1 },
      { value: '2', text: '乳品', isChoose: 2 },
    ],
    small: [
      { value: '11', text: '水', isChoose: 2 },
      { value: '21', text: '酸奶', isChoose: 2 },
    ],
  })
  // The state was already 2 although '12' has no tick, so this clears everything.
  tickAll(rows)
  expect(mergedTicks(rows, NOTHING)).toEqual(NOTHING)
})

test('what a search hides keeps its tick, what it shows without one loses it', () => {
  // '9' is not among the rows, while '2' is shown with nothing under it ticked.
  const before = { list: [{ value: '9', text: '酒' }, { value: '2', text: '乳品' }], small: [] } // prettier-ignore
  const rows = tickedTree(NODES.slice(1), before)
  expect(mergedTicks(rows, before).list).toEqual([{ value: '9', text: '酒' }])
})

/*
 * Drags cells away from their home by a given distance and checks which slot they would change
 * places with.
 */
import { expect, test } from 'vitest'
import { homeOf, swapWith, type Grid } from './tabGrid'

/** The last row holds two cells. */
const GRID: Grid = { count: 14, columns: 3, width: 150, height: 55, gapX: 35, gapY: 29 }

// The distances lie right at the limits: sideways 35 + 150 / 2 = 110, down 29 + 55 / 2 = 56.5, up
// 29 + 2 * 55 / 3, about 65.7. Far below its row a cell no longer moves left, so slot 1 goes to 4.
test.each<[string, number, [right: number, down: number], number | undefined]>([
  ['not yet far enough to the right', 0, [109, 0], undefined],
  ['over the middle of the next cell', 0, [110, 0], 1],
  ['right from the last column', 2, [200, 0], undefined],
  ['right from the last cell', 13, [200, 0], undefined],
  ['over the middle of the cell before', 1, [-110, 0], 0],
  ['left and far below', 1, [-110, 57], 4],
  ['one row down', 0, [0, 57], 3],
  ['down where nothing lies below', 11, [0, 57], 13],
  ['down from the first cell of the last row', 12, [0, 57], 13],
  ['down from the last cell', 13, [0, 57], undefined],
  ['one row up', 4, [0, -66], 1],
  ['up from the first row', 1, [0, -66], undefined],
])('a cell that is dragged %s', (_, slot, [right, down], expected) => {
  const { left, top } = homeOf(slot, GRID)
  expect(swapWith(slot, { left: left + right, top: top + down }, GRID)).toBe(expected)
})

test('a lonely last cell has nobody to change places with', () => {
  // With 13 cells, the slot below 12 is capped to 12 itself.
  const grid = { ...GRID, count: 13 }
  const { left, top } = homeOf(12, grid)
  expect(swapWith(12, { left, top: top + 57 }, grid)).toBeUndefined()
})

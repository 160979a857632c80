/*
 * Checks that goods lists are compared by item, quantities and number of lines, whatever their
 * order.
 */
import { expect, test } from 'vitest'
import { isSameGoods } from './sameGoods'

const line = (itemID: string, salUnitQty: number | string, invUnitQty: number | string = '') => ({
  itemID,
  salUnitQty,
  invUnitQty,
})

// Each list is compared with a single line of goods 1 whose quantity is the text '2', so the first
// case also shows that number and text count alike.
test.each([
  ['an empty quantity is none', [line('1', 2, 0)], true],
  ['other goods in place of one', [line('2', 2)], false],
  ['another quantity', [line('1', 3)], false],
  ['one more line of the same goods', [line('1', 2), line('1', 2)], false],
])('%s', (_, lines, isSame) => expect(isSameGoods(lines, [line('1', '2')])).toBe(isSame))

test('of two lines with the same goods the second counts too, and their order doesn’t', () => {
  const copied = [line('1', 1), line('1', 5)]
  expect(isSameGoods([line('1', 5), line('1', 1)], copied)).toBe(true)
  // Only the second line differs, 6 against 5; a search by itemID that stopped at the first match
  // would miss it.
  expect(isSameGoods([line('1', 1), line('1', 6)], copied)).toBe(false)
})

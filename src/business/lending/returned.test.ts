/*
 * Checks the limit on a return and its sums, with one lent line owing a box and half a bottle.
 */
import { expect, test } from 'vitest'
import type { LentLine } from '@/api/lending'
import { BEER } from '@/domain/classic/beer.fixture'
import { isTooMuch, NOTHING, sizesText, sumsOf, withReturn } from './returned'

const LENT: LentLine = { ...BEER, ...NOTHING, id: '7', notReSalQty: 1, notReInvQty: 0.5 }

test.each([
  [{ invUnitQty: 12.5 }, false],
  [{ midUnitQty: 2, invUnitQty: 0.5 }, false],
  [{ invUnitQty: 12.51 }, true],
  [{ salUnitQty: 1, invUnitQty: 1 }, true],
])('of 1 box and a half bottle that are owed, %o is too much: %s', (entered, expected) => {
  expect(isTooMuch(LENT, { ...BEER, ...entered })).toBe(expected)
})

test('a return counts what was entered, under the number of its line', () => {
  const returned = withReturn(LENT, { ...BEER, id: 'goods', salUnitQty: 0.1, invUnitQty: 2, amt: 8 })
  expect(returned).toMatchObject({ id: '7', reTotalAmt: 8, reQtyStr: '0.1箱2瓶' })
  const sums = sumsOf([returned, returned, { ...LENT, id: '8' }, { ...returned, salUnitQty: 0.1 }])
  expect(sums).toEqual({ billSalQty: 0.3, billMidQty: 0, billInvQty: 6, totalAmt: 24 })
  expect(sizesText(sums)).toBe('0.3大6小')
  expect(sizesText(sumsOf([LENT]))).toBe('')
})

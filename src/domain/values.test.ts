/*
 * Checks the small helpers for copying values, naming their kinds, joining choices and moving list
 * entries.
 */
import { expect, test } from 'vitest'
import { deepClone, namesOf, toRawType, withMoved } from './values'

// The copy is changed at two depths, in a nested array and in the date, because a shallow copy
// would pass the comparison but alter the original here.
test('a clone equals its original and shares nothing with it', () => {
  const bill = { date: new Date(0), note: null, lines: [{ qty: 1, tags: ['a'] }] }
  const copy = deepClone(bill)
  expect(copy).toEqual(bill)
  copy.lines[0]!.tags.push('b')
  copy.date.setTime(1)
  expect(bill).toEqual({ date: new Date(0), note: null, lines: [{ qty: 1, tags: ['a'] }] })
})

test.each([
  [{}, 'Object'],
  [[], 'Array'],
  ['', 'String'],
  [() => {}, 'Function'],
  [null, 'Null'],
  [undefined, 'Undefined'],
])('%o is of the kind %s', (value, kind) => {
  expect(toRawType(value)).toBe(kind)
})

test('choices are joined by commas, also one without a text', () => {
  expect(namesOf([{ text: 'A' }, {}, { text: 'B' }], '客户')).toBe('A,,B')
  expect(namesOf([], '客户')).toBe('客户')
})

// The target index counts after the entry is taken out: A leaves BCD, and index 2 puts it before
// D.
test.each([
  [0, 2, 'BCAD'],
  [3, 1, 'ADBC'],
])('the entry at %i ends at %i', (from, to, order) => {
  expect(withMoved([...'ABCD'], from, to).join('')).toBe(order)
})

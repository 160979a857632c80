/*
 * Runs the set operations on small sets and then getResultArray, which uses them on the keys of
 * records. Members are compared as arrays, so their order counts as well.
 */
import { expect, test } from 'vitest'
import { getResultArray, XSet } from './sets'

const a = new XSet([3, 1, 2])
const b = new XSet([2, 4, 3])

test.each<[string, Set<unknown>, unknown[]]>([
  ['union', a.union(b, new Set([5])), [3, 1, 2, 4, 5]],
  ['intersection', a.intersection(b, new Set([2])), [2]],
  ['intersection with nothing', a.intersection(), [3, 1, 2]],
  ['difference', a.difference(b), [1]],
  ['symmetric difference', XSet.symmetricDifference(a, b), [1, 4]],
  [
    'product',
    XSet.cartesianProduct(new Set([1, 2]), new Set(['x', 'y'])),
    [
      [1, 'x'],
      [1, 'y'],
      [2, 'x'],
      [2, 'y'],
    ],
  ],
  ['power set', new XSet([1, 2]).powerSet(), [new XSet(), new XSet([1]), new XSet([2]), new XSet([1, 2])]],
  ['power set of nothing', new XSet().powerSet(), [new XSet()]],
])('%s', (_, set, members) => {
  // A plain Set with the right members is not enough, since calls such as powerSet can then not be
  // chained.
  expect(set).toBeInstanceOf(XSet)
  expect([...set]).toEqual(members)
})

test('lists of records are compared by a key, and the first record of a key counts', () => {
  const list = (...names: string[]) => names.map((value, at) => ({ value, at }))
  const [now, before] = [list('A', 'B', 'C', 'B'), list('B', 'D')]
  expect(getResultArray('value', 'd', now, before)).toEqual([now[0], now[2]])
  expect(getResultArray('value', 'd', before, now)).toEqual([before[1]])
  // B is at 1 and 3 in `now` and at 0 in `before`; `at` shows that the record at 1 was picked.
  expect(getResultArray('value', 'i', now, before)).toEqual([now[1]])
  expect(getResultArray(({ value }) => value, 'u', now, before)).toEqual([...now.slice(0, 3), before[1]])
})

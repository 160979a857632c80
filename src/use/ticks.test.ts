/*
 * Ticks rows of which two share an id, swaps the list beneath them, then toggles all.
 */
import { shallowRef } from 'vue'
import { expect, test } from 'vitest'
import { useTicks } from './ticks'

test('ticks keep their order, and count for rows that are there', () => {
  const rows = shallowRef(['a1', 'b1', 'b2', 'c1'])
  const { ticked, isAll, isTicked, toggle, toggleAll } = useTicks(
    () => rows.value,
    (row) => row[0]!,
  )
  toggle('c1')
  toggle('b2')
  // b1 and b2 share the id b, so toggling b2 ticks both, behind c1.
  expect([ticked.value, isTicked('b1'), isAll.value]).toEqual([['c1', 'b1', 'b2'], true, false])
  rows.value = ['b1', 'd1']
  expect(ticked.value).toEqual(['b1'])
  toggleAll()
  expect([ticked.value, isAll.value]).toEqual([['b1', 'd1'], true])
  toggleAll()
  expect(ticked.value).toEqual([])
})

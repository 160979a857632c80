/*
 * Presses keys for a row before and after it leaves the list.
 */
import { expect, test, vi } from 'vitest'
import type { Goods } from '@/domain/bill/line'
import { useKeyboard } from './keyboard'

test('keys write into the field that was tapped, for as long as its row is in the list', () => {
  const row = { itemID: '1' } as Goods
  const field = { entry: 0, field: 'salUnitQty' } as const
  const apply = vi.fn()
  let rows = [row]
  const keyboard = useKeyboard(() => rows, apply)

  keyboard.start(row, field)
  keyboard.press(1)
  keyboard.press('.')
  expect(keyboard.activeIn(row)).toEqual({ ...field, text: '1.' })
  rows = []
  keyboard.press(5)
  // The texts "1" and "1." both give 1; the 5 is dropped before apply, since listed() no longer
  // has the row.
  expect(apply.mock.calls.map(([, , value]) => value)).toEqual([1, 1])
})

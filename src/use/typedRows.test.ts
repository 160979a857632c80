/*
 * Types into a bill, brings about one way for the page or the app to end, opens the bill again and
 * looks at what `begin` gives back. The page module is mocked so that the tests fire the unload
 * handlers themselves. The clock is fake, so that the delayed write and the change of day need no
 * waiting.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { removeStored } from '@/platform/storage'
import { useTypedRows } from './typedRows'

const unload = vi.hoisted(() => [] as ((isSessionOver: boolean) => void)[])
vi.mock('@/runtime/page', () => ({
  onUnload: (handler: (isSessionOver: boolean) => void) => unload.push(handler),
}))
/**
 * Empties the list as it runs it, so no handler fires twice.
 */
const close = (isSessionOver: boolean) => unload.splice(0).forEach((handler) => handler(isSessionOver))

const LINES = [{ itemID: '1', outWarehouseSalQty: 5, availableQty: 60 }]
const open = (billNo = '7') => useTypedRows<string>({ billType: 'FX', billNo })
function lookInVain() {
  // Dropping the handlers stands for the kill: the first page never gets to forget.
  unload.length = 0
  open()
  close(false)
}
beforeEach(() => {
  removeStored('typedRows')
  vi.useFakeTimers({ now: new Date('2026-05-20T10:00:00') })
  return () => vi.useRealTimers()
})

test.each([
  ['a killed app', () => {}, LINES, '2箱'],
  ['an ended session', () => close(true), LINES, '2箱'],
  ['a killed app and a look without a signal', lookInVain, LINES, '2箱'],
  ['a sale to somebody else', () => {}, [{ ...LINES[0], availableQty: 12 }], '2箱'],
  ['a change of the bill', () => {}, [{ ...LINES[0], outWarehouseSalQty: 4 }], undefined],
  ['the next day', () => vi.setSystemTime('2026-05-21T08:00:00'), LINES, undefined],
  ['its closed page', () => close(false), LINES, undefined],
])('after %s', (_, happens, lines, expected) => {
  const rows = open()
  rows.begin(LINES)
  rows.keep('2箱')
  vi.runAllTimers()
  open('8').begin(LINES)
  happens()
  const again = open()
  expect([again.begin(lines), open('8').begin(LINES)]).toEqual([expected, undefined])
  // Read again by itself, the bill leaves alone what stands on the page.
  expect(again.begin(lines)).toBeUndefined()
  if (expected) expect(open().begin(lines)).toBe(expected)
})

test('what is typed anew belongs to the lines that were read last', () => {
  const rows = open()
  rows.begin(LINES)
  rows.keep('2箱')
  // Something is typed, so the former lines stay in force until `forget` moves on to the empty
  // ones.
  rows.begin([])
  rows.forget()
  rows.keep('1箱')
  vi.runAllTimers()
  expect(open().begin([])).toBe('1箱')
})

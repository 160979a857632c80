import { expect, test, vi } from 'vitest'
import { flushStorage, readStored, writeStored } from '@/platform/storage'
import { useKeptBill } from './keptBill'

const unload = vi.hoisted(() => [] as (() => void)[])
vi.mock('@/runtime/page', () => ({ onUnload: (handler: () => void) => unload.push(handler) }))

interface Bill {
  lines?: string[]
  count?: number
  unanswered?: string
}
const open = () =>
  useKeptBill<Bill>({
    record: 'kept',
    read: () => readStored<Bill>('kept') ?? {},
    keep: (bill) => writeStored('kept', bill),
    counted: (bill) => ({ ...bill, count: bill.lines?.length ?? 0 }),
    linesOf: ({ lines }) => lines,
  })

test('an unfinished bill is kept, follows other windows and ends with its page', async () => {
  const { bill, change, unanswered } = open()
  change({ lines: ['a'] })
  unanswered.value = '￥12'
  expect(readStored('kept')).toEqual({ lines: ['a'], count: 1, unanswered: '￥12' })

  // What another window writes is shown, and not written again.
  await flushStorage()
  const text = '{"lines":["a","b"]}'
  localStorage.setItem('kept', text)
  window.dispatchEvent(new StorageEvent('storage', { key: 'kept', newValue: text }))
  expect(bill.value).toEqual({ lines: ['a', 'b'], count: 2 })
  await flushStorage()
  expect(localStorage.getItem('kept')).toBe(text)

  // With its last line the bill is another one.
  unanswered.value = '￥12'
  change({ lines: [] })
  expect(unanswered.value).toBeUndefined()

  unload.forEach((handler) => handler())
  change({ lines: ['late'] })
  expect(readStored('kept')).toEqual({ lines: [], count: 0 })
})

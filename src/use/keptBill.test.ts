/*
 * Runs `useKeptBill` against the real storage functions, with only the page's unload hook
 * replaced. The tests compare the stored bill with the shown one after changes, after closing and
 * after `finish`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { readStored, writeStored } from '@/platform/storage'
import { useKeptBill } from './keptBill'

/**
 * `vi.mock` is moved above the imports, so the array that its factory uses has to be made there
 * too.
 */
const unload = vi.hoisted(() => [] as (() => void)[])
vi.mock('@/runtime/page', () => ({ onUnload: (handler: () => void) => unload.push(handler) }))

interface Bill {
  house?: string
  lines?: string[]
  billNo?: string
  count?: number
  unanswered?: string
}
const stored = () => readStored<Bill>('kept')
/**
 * `splice(0)` empties the array as well, so no handler runs twice.
 */
const closePages = () => unload.splice(0).forEach((handler) => handler())

/** A page with a bill of one line in house A, which was sent once without an answer. */
function open() {
  writeStored('kept', { house: 'A', lines: ['a'], billNo: '7', unanswered: '￥12' })
  return useKeptBill<Bill>({
    ...{ record: 'kept', read: stored, list: 'lines', blank: {} },
    keep: (bill) => writeStored('kept', bill),
    counted: (bill) => ({ ...bill, count: bill.lines?.length ?? 0 }),
    next: ({ house }) => ({ house }),
  })
}
beforeEach(closePages)

test('every change is kept until the page closes; with the last line its note is forgotten', () => {
  const { bill, change, unanswered } = open()
  // A page above has sent it meanwhile.
  writeStored('kept', { ...stored(), unanswered: '￥13' })
  // `change` starts from the stored bill, not the shown one; otherwise '￥12' would overwrite the
  // '￥13' written above.
  change({ lines: ['a', 'b'] })
  expect(stored()).toEqual({ house: 'A', lines: ['a', 'b'], billNo: '7', count: 2, unanswered: '￥13' })
  change({ lines: [] })
  expect(unanswered.value).toBeUndefined()
  // Goes through `change` and stores the bill once more; the line list stays empty.
  unanswered.value = undefined
  expect(stored()).toEqual(bill.value)

  closePages()
  change({ lines: ['late'] })
  expect(stored()!.lines).toEqual([])
})

test('a saved bill is gone, and no late answer brings it back', () => {
  const { bill, change, finish } = open()
  finish()
  // `billNo` is gone because `next` hands on the house alone. `toEqual` overlooks the `unanswered`
  // that is left as undefined.
  expect(bill.value).toEqual({ house: 'A', lines: [], count: 0 })
  change({ lines: ['late'] })
  expect(stored()).toBeUndefined()
})

/*
 * Picks goods and promotion sets, lets the delayed draft be written and opens the picks again to
 * see what is found. A second test ticks goods that need a cause first.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import type { Goods } from '@/domain/bill/line'
import type { PlanLine } from '@/domain/bill/plans'
import { removeStored, writeStored } from '@/platform/storage'
import { editEntries } from '@/use/lineEditor'
import { SALE_LINES } from '../saleLines'
import { usePicks } from './picks'

// The mocked editEntries answers undefined, which edit takes as a closed editor: the entries stay
// as they were.
vi.mock('@/use/lineEditor')

const goods = { itemID: '1', itemName: '', salUnitName: '箱', salUnitPrice: 40 } as Goods
const plan = (planID: string, qty = 0) => ({ planID, qty, totalAmt: 9, itemList: [] }) as unknown as PlanLine
const open = (customerID = 'A') =>
  usePicks({
    kind: SALE_LINES.XSD,
    customerID,
    isStockChecked: false,
    taken: [],
    plans: [plan('more', 2), plan('gone', 1), plan('same', 1)],
  })
const filled = (picks: ReturnType<typeof open>) => [
  picks.entriesOf(goods)[0]!.cells[0]!.salUnitQty,
  ...['more', 'gone', 'same', 'new'].map((id) => picks.setsOf(plan(id))),
]

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-05-20T10:00:00') })
  removeStored('pickedGoods')
})
afterEach(() => void vi.useRealTimers())

// In the first case "gone" went from 1 to 0, so it is kept as a change and deleted again on
// reopening; "same" is not in the draft and gets its 1 from the plans passed in.
test.each([
  ['are found again when the app was killed', () => {}, 'A', [3, 5, 0, 1, 2]],
  ['are for one customer', () => {}, 'B', [undefined, 2, 1, 1, 0]],
  ['end with the day', () => vi.setSystemTime('2026-05-21T08:00:00'), 'A', [undefined, 2, 1, 1, 0]],
  ['end with their list', (picks: ReturnType<typeof open>) => picks.end(), 'A', [undefined, 2, 1, 1, 0]],
])('picked goods and sets %s', async (_, happens, customerID, expected) => {
  const picks = open()
  picks.setQty(goods, 0, 'salUnitQty', 3)
  picks.setSets(plan('more'), 5)
  picks.setSets(plan('gone'), 0)
  picks.setSets(plan('new'), 2)
  // The watcher that calls keep runs at the next flush; before it there is no timer that
  // runAllTimers could fire.
  await nextTick()
  vi.runAllTimers()
  happens(picks)
  expect(filled(open(customerID))).toEqual(expected)
})

test('where returns need a cause, a tick enters nothing before one is chosen', async () => {
  // A cause is needed only with "Y" and a version above 101, and usePicks reads both once, when it
  // is called.
  writeStored('power', { isReturnReason: 'Y', enterpriseVersion: 102 })
  const picks = usePicks({ kind: SALE_LINES.XST, isStockChecked: false, taken: [] })
  picks.tick(goods, true)
  await nextTick()
  expect(vi.mocked(editEntries).mock.lastCall![0].entries).toEqual([])
  expect(picks.isPicked(goods)).toBe(false)
})

/*
 * Checks which orders stay ticked when taking them fails, with the server's answer and the user's
 * consent both mocked.
 */
import { shallowRef } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { takeOrder } from '@/api/bills'
import type { OrderRow } from '@/api/orderManagement'
import { ServerFailure } from '@/common/request'
import { confirm } from '@/runtime/modal'
import { useTaking } from './taking'

vi.mock('@/api/bills')
vi.mock('@/runtime/modal')
vi.mock('@/runtime/page')
vi.mock('@/platform/feedback')

beforeEach(() => void vi.mocked(confirm).mockResolvedValue(true))

test.each([
  ['refused, as another driver has one of them', new ServerFailure({ code: 1, data: null }), ['2', '3'], 0],
  ['lost', new TypeError('Failed to fetch'), [], 1],
])('after an answer that is %s only what surely waits stays ticked', async (_, error, left, restarts) => {
  const rows = shallowRef(['1', '2', '3'].map((billNo) => ({ billNo }) as OrderRow))
  // `taking` is declared further down; that works because this runs only after it was made.
  const changed = vi.fn(() => taking.clear())
  const taking = useTaking({
    rows: () => rows.value,
    deliverer: () => ({}),
    changed,
    // Order 1 is gone from the renewed list, so ticking all three again leaves 2 and 3. A lost
    // answer goes through `changed` instead, which clears the ticks.
    async renew() {
      taking.clear()
      rows.value = rows.value.slice(1)
    },
  })
  taking.toggleAll()
  vi.mocked(takeOrder).mockRejectedValueOnce(error)
  await taking.take()
  expect(taking.ticked.map(({ billNo }) => billNo)).toEqual(left)
  expect(changed).toHaveBeenCalledTimes(restarts)
})

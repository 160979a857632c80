/*
 * Checks with the real `isUndone` that `useOfferedMenu` takes a word away, and tells the opener
 * once, when the bill's new state forbids it.
 */
import { expect, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { isUndone } from '@/domain/bill/billMenu'
import { useOfferedMenu } from './offeredMenu'

test.each([
  ['a return', { billType: 'JRD', billStatus: 'RED' }, []],
  ['a return that was voided', { billType: 'JRD', billStatus: 'CANCEL' }, []],
  ['an order, which has only been delivered', { billType: 'JOD', billStatus: 'RED' }, ['红冲']],
])(
  'what somebody else has struck is struck no more, and the opener hears of it: %s',
  async (_, now, left) => {
    const bill = ref({ ...now, billStatus: 'REVIEW' })
    const tell = vi.fn<() => void>()
    const { menu, offer } = useOfferedMenu(() => !isUndone(bill.value), tell)
    offer(['红冲'])
    expect(menu.value).toEqual(['红冲'])
    bill.value = now
    // `tell` hangs on a watcher, which runs at the next flush; `menu` alone would be up to date at
    // once.
    await nextTick()
    expect(menu.value).toEqual(left)
    expect(tell).toHaveBeenCalledTimes(left.length ? 0 : 1)
  },
)

/*
 * Lets the bills on the server change between readings and checks which ticks outlive that. A tick
 * counts only while its row is in the list, so the results depend on when deal, restart and the
 * timers empty the rows or read them again.
 */
import { expect, test, vi } from 'vitest'
import { ServerFailure } from '@/common/request'
import type { Paging } from '@/domain/paging'
import { useTickedList } from './tickedList'

vi.mock('@/runtime/navigation')
vi.mock('@/runtime/page')

const success = '签收成功'

/**
 * Each letter is a bill, two to a page: page 2 of 'abcd' is 'cd'. A negative size brings them all,
 * as "全选" needs.
 */
async function listOf(numbers: string) {
  let bills = [...numbers]
  const load = async ({ page, size }: Paging) =>
    (size < 0 ? bills : bills.slice((page - 1) * size, page * size)).map((billNo) => ({ billNo }))
  const ticks = useTickedList(load, { size: 2, start: 'manual' })
  await ticks.list.reload()
  return {
    ...ticks,
    become: (next: string) => void (bills = [...next]),
    tick: (some: string) => [...some].forEach((billNo) => ticks.toggle({ billNo })),
    shown: () => ticks.ticked.value.map(({ billNo }) => billNo).join(''),
  }
}

test('who ticks every bill in sight has not ticked those further down', async () => {
  const ticks = await listOf('abcd')
  ticks.tick('ab')
  // The first page is full, so the list isn't known to have ended, and isAll stays off though both
  // rows are ticked.
  expect(ticks.isAll.value).toBe(false)
  await ticks.list.more()
  expect(ticks.shown()).toBe('ab')
})

test('"全选" ticks all there are, and after a refresh those that still are', async () => {
  const ticks = await listOf('abcd')
  await ticks.toggleAll()
  expect([ticks.shown(), ticks.isAll.value]).toEqual(['abcd', true])
  ticks.become('xbcd')
  await ticks.list.reload({ keepRows: true })
  // The row x is new and was never ticked, which is enough to end isAll.
  expect([ticks.shown(), ticks.isAll.value]).toEqual(['bcd', false])
})

test.each([
  ['stays on for another query', true, 'xyz'],
  ['ends with a search', false, ''],
])('"全选" %s', async (_, keepsAll, shown) => {
  const ticks = await listOf('abcd')
  await ticks.toggleAll()
  ticks.become('xyz')
  await ticks.restart({ keepsAll })
  expect(ticks.shown()).toBe(shown)
})

test('after a lost answer nothing can be done to the bills before the list has been read', async () => {
  const ticks = await listOf('ab')
  ticks.tick('ab')
  ticks.become('b')
  await ticks.deal(['a', 'b'], { success, run: () => Promise.reject(new Error('lost')) })
  // The lost answer empties the rows at once but not the ticks: that of b counts again when renew
  // brings it back.
  expect(ticks.numbers()).toBeUndefined()
  await vi.waitFor(() => expect(ticks.numbers()).toEqual(['b']))
})

test('a bill that somebody else has dealt with stands in the way of the others only once', async () => {
  vi.useFakeTimers()
  const ticks = await listOf('abc')
  await ticks.toggleAll()
  ticks.become('ac')
  const refused = new ServerFailure({ code: 1, message: 'b已签收，不能签收', data: null })
  await ticks.deal([...'abc'], { success, run: () => Promise.reject(refused) })
  // Runs the 1500 ms that a refusal by the server leaves before the list is read anew.
  await vi.runAllTimersAsync()
  vi.useRealTimers()
  expect(ticks.numbers()).toEqual(['a', 'c'])
})

test('bills that have moved on leave the list at once, and no page skips those behind them', async () => {
  const ticks = await listOf('abcd')
  await ticks.deal(['a'], { success, run: async () => ticks.become('bcd') })
  await ticks.list.more()
  // Page 2 of 'bcd' would be 'd' and skip c; with the state back at 'first', more adds nothing.
  expect(ticks.list.rows).toEqual([{ billNo: 'b' }])
})

/*
 * Runs useOverview against a replaced API and checks which period is on the page and which dates
 * were asked for. Both tests use one composable from its first load onwards, so every step builds
 * on the choice and figures left by the step before.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { queryCapital, queryCustomerAccount } from '@/api/home'
import { useOverview } from './overview'

vi.mock('@/api/home', () => {
  const noAnswer = async () => undefined
  return {
    queryCapital: vi.fn(async () => ({})),
    queryCustomerAccount: vi.fn(noAnswer),
    ...{ queryWarehouseAccount: noAnswer, queryOrderAccount: noAnswer },
  }
})
afterEach(() => void vi.useRealTimers())

test('a home that stays open asks for the new day, also after a question without an answer', async () => {
  vi.useFakeTimers({ now: new Date(2026, 4, 20, 23, 55) })
  const ask = vi.mocked(queryCapital)
  const { period, load, choose, pick } = useOverview()
  await load()
  vi.setSystemTime(new Date(2026, 4, 21, 0, 5))
  // The other queries answer undefined, so with this rejection no part has an answer and choose()
  // puts back the choice of the 20th.
  ask.mockRejectedValueOnce(new Error())
  await load()
  expect(period.value.value).toBe('2026-05-20')
  await load()
  expect(period.value.value).toBe('2026-05-21')

  await pick('2026-05-18')
  await choose(1)
  await choose(0)
  expect(ask.mock.calls.map(([{ queryDate }]) => queryDate)).toEqual([
    ...['2026-05-20', '2026-05-21', '2026-05-21'],
    ...['2026-05-18', '2026-05', '2026-05-18'],
  ])
})

test('what an answer leaves out of the customers’ accounts stays, but not for another period', async () => {
  const ask = vi.mocked(queryCustomerAccount)
  const { customers, load, choose } = useOverview()
  ask.mockResolvedValueOnce({ arrearAddAmt: 1, prePayAddAmt: 2 })
  await load()
  ask.mockResolvedValueOnce({ arrearAddAmt: 3 })
  await load()
  expect(customers.value).toEqual({ arrearAddAmt: 3, prePayAddAmt: 2 })
  // The month is asked for while the shown value is still a day, so nothing is merged and
  // prePayAddAmt 2 disappears.
  ask.mockResolvedValueOnce({ arrearAddAmt: 4 })
  await choose(1)
  expect(customers.value).toEqual({ arrearAddAmt: 4 })
})

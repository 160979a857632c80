/*
 * Plays a phone fix that comes soon, late or not at all, and records which place each list request
 * carried.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { getLocationToGaode } from '@/use/location'

vi.mock('@/use/location')
afterEach(() => void vi.useRealTimers())

test.each([
  ['at once', 200, ['near']],
  ['late: then the list is read again, and its new rows take no tap at first', 3000, ['', 'near']],
  ['never', undefined, ['']],
])('the phone finds its place %s', async (_, delay, places) => {
  vi.useFakeTimers()
  // The last fix lives in a module variable; without fresh modules one case would hand its place
  // to the next.
  vi.resetModules()
  const [{ useNearby }, { isShielded }] = await Promise.all([import('./nearby'), import('@/runtime/waiting')])
  vi.mocked(getLocationToGaode).mockReturnValue(
    new Promise((resolve) => {
      if (delay) setTimeout(resolve, delay, { lng: 118, lat: 24 })
    }),
  )
  const asked: string[] = []
  const load = async () => void asked.push((await nearby.position()).longitude ? 'near' : '')
  const nearby = useNearby(load)
  void nearby.locate(false)
  void load()
  await vi.advanceTimersByTimeAsync(3000)
  // With a fix at 3000 ms, the list stops waiting at 1000 and asks without a place, then reload
  // asks again.
  expect(asked).toEqual(places)
  expect(isShielded.value).toBe(places.length > 1)
})

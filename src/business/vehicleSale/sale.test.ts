/*
 * Checks when distance stops a sale. Both the phone's fix and the converted point are mocked, so
 * the latitude given to `at` decides how far away the user seems.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { toShopPoint } from '@/api/visits'
import { locate } from '@/platform/location'
import { writeStored } from '@/platform/storage'
import { isTooFar } from './sale'

vi.mock('@/api/visits')
vi.mock('@/platform/location')

/** 111 metres lie between two thousandths of a degree of latitude. */
const SHOP = { singeLongitude: 118.08, singeLatitude: '24.48' }
const at = (latitude: number) => vi.mocked(toShopPoint).mockResolvedValue({ longitude: '118.08', latitude })

beforeEach(() => {
  vi.mocked(locate).mockResolvedValue({ lng: 118, lat: 24 })
  writeStored('power', { isAllowOffsetDistance: 'Y', offsetDistance: '500' })
})

test.each([
  ['300 metres away', 24.4827, SHOP, false],
  ['25 km away', 24.7, SHOP, true],
  ['of a copied bill', 24.7, {}, false],
])('a sale %s', async (_, latitude, visit, isRefused) => {
  at(latitude)
  expect(await isTooFar(visit)).toBe(isRefused)
})

// A limit without the 'Y' beside it doesn't hold, and a failed fix is caught and lets the sale
// pass.
test.each([
  ['the enterprise sets no limit', () => writeStored('power', { offsetDistance: 500 })],
  ['the phone has no fix', () => vi.mocked(locate).mockRejectedValue(new Error())],
])('the sale goes on when %s', async (_, arrange) => {
  at(24.7)
  arrange()
  expect(await isTooFar(SHOP)).toBe(false)
})

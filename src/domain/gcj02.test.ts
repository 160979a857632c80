/*
 * Compares converted points with fixed coordinates: two are shifted, and one east of the rectangle
 * comes back unchanged.
 */
import { expect, test } from 'vitest'
import { toGcj02 } from './gcj02'

test.each([
  ['Beijing', 116.397428, 39.90923, 116.403672, 39.910634],
  ['Shanghai', 121.4737, 31.2304, 121.478223, 31.228458],
  ['Tokyo, outside', 139.6917, 35.6895, 139.6917, 35.6895],
])('%s', (_, lng, lat, expectedLng, expectedLat) => {
  const point = toGcj02({ lng, lat })
  expect(point.lng).toBeCloseTo(expectedLng, 6)
  expect(point.lat).toBeCloseTo(expectedLat, 6)
})

test('the border belongs to the inside', () => {
  // The limits are compared with < and >, so 72.004 itself is still shifted.
  expect(toGcj02({ lng: 72.004, lat: 35 }).lng).not.toBe(72.004)
})

/*
 * Checks distances in metres to two decimals.
 */
import { expect, test } from 'vitest'
import { offsetDistance } from './distance'

// One degree of latitude is 6378137 × π / 180 = 111319.49; a first longitude of 0 counts as
// missing.
test.each([
  [116.397, 39.909, 116.407, 39.909, 853.89],
  [116, 39, 116, 40, 111319.49],
  [116, 39, 116, 39, 0],
  [0, 39, 116, 39, 0],
  [116, undefined, 116, 39, 0],
])('from %s, %s to %s, %s it is %s m', (longitude1, latitude1, longitude2, latitude2, metres) => {
  expect(offsetDistance(longitude1, latitude1, longitude2, latitude2)).toBeCloseTo(metres, 2)
})

/*
 * Checks that a rating draft counts while it belongs to the open visit or names none.
 */
import { expect, test } from 'vitest'
import { writeStored } from '@/platform/storage'
import { countRated } from './drafts'

test.each([
  ['of the open visit', 'V2', 1],
  ['of a visit that was ended on another phone', 'V1', 0],
  ['that an older version has left', undefined, 1],
])('a rating %s', (_, shopSalesBillNo, count) => {
  writeStored('shopSalesBillNo', { billNo: 'V2', customerID: '7' })
  // The row with an empty number isn't rated, so the count is 1 and not 2.
  writeStored('visitRatingList', { list: [{ number: 3 }, { number: '' }], shopSalesBillNo })
  expect(countRated('7')).toBe(count)
})

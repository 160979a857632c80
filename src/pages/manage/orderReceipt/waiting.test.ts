/*
 * Checks places and totals with strings in which each letter stands for one order of that
 * customer.
 */
import { expect, test } from 'vitest'
import { placesOf, totalsOf } from './waiting'

test.each([
  ['AAB', [1, 2, 1], 2],
  ['ABA', [1, 1, 1], 3],
  ['', [], 0],
])('orders of the customers %j', (customers, places, stops) => {
  const orders = [...customers].map((customerID) => ({ customerID, totalAmt: '0.1' }))
  expect(placesOf(orders)).toEqual(places)
  // Amounts must be exact: plain addition of three 0.1 gives 0.30000000000000004, not 0.3.
  expect(totalsOf(orders)).toEqual({ stops, bills: places.length, amount: places.length / 10 })
})

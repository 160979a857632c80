/*
 * Checks the price arithmetic with plain figures: one typed price spread over all three units,
 * prices after a changed conversion, and the trimming of typed numbers. The functions are pure, so
 * results are compared exactly.
 */
import { expect, test } from 'vitest'
import { cleanPrice, convertedPrices, cutNumber, pricesBy } from './unitPrices'

const of = (conversion: number | string, midConversion: number | string) => ({ conversion, midConversion })

test.each([
  ['salUnitPrice', 10, of(3, 2), [10, 6.6666, 3.3333]],
  ['midUnitPrice', 10, of(6, 3), [19.9998, 10, 3.3333]],
  ['midUnitPrice', '6.6667', of(3, 2), [10.0002, 6.6667, 3.3334]],
  ['invUnitPrice', 3, of(24, ''), [72, 0, 3]],
  ['salUnitPrice', 10, of('', ''), [10, 0, 0]],
] as const)('%s of %s', (field, typed, conversions, [salUnitPrice, midUnitPrice, invUnitPrice]) => {
  expect(pricesBy(field, typed, conversions)).toEqual({ salUnitPrice, midUnitPrice, invUnitPrice })
})

// Normally 3 × 12 gives 36. With 72 typed, 72 / 12 makes the smallest unit 6 and the middle one 6
// × 6 = 36.
test('a carton with fewer bottles costs less, unless its own price was typed', () => {
  const prices = { salUnitPrice: 72, midUnitPrice: 18, invUnitPrice: 3 }
  expect(convertedPrices(prices, 'salUnitPrice', of(12, 6))).toEqual({ ...prices, salUnitPrice: 36 })
  expect(
    convertedPrices({ ...prices, typed: 'salUnitPrice' as const }, 'salUnitPrice', of(12, 6)),
  ).toMatchObject({
    ...{ salUnitPrice: 72, midUnitPrice: 36, invUnitPrice: 6 },
  })
})

test('typed numbers keep what there is room for', () => {
  expect(['123456789', '1.23456', '', '99999999.99999'].map(cleanPrice)).toEqual([0, 1.2345, 0, 0])
  expect([cutNumber('.5', 8, 3), cutNumber('123456789.12345', 8, 3), cutNumber('12.5', 6, 0)]).toEqual([
    '0.5',
    '12345678.123',
    '12',
  ])
})

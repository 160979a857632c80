/*
 * Checks how a route is edited, how typed numbers are cut and which missing field of an order is
 * reported first. The route helpers return new arrays, so each step works on what the step before
 * it returned.
 */
import { expect, test } from 'vitest'
import { blankOrder, missingIn, typedNumber, withPlace, withStop, withSwap, withoutStop } from './freight'

const at = (address: string) => ({ address, latitude: 24, longitude: 118 })
const told = (route: { typeName: string; address: string }[]) =>
  route.map(({ typeName, address }) => `${typeName}${address}`).join(' ')

test('places change along the route, their names stay where they are', () => {
  let route = withPlace(withStop(withStop(blankOrder(1).locationList)), 0, at('A'))
  route = withPlace(withPlace(route, 1, at('B')), 2, at('C'))
  expect(told(route)).toBe('始发地A 途径地B 途径地C 目的地')
  // Only address and coordinates trade places, so 始发地 stays in front although B now stands there.
  expect(told(withSwap(route, 0))).toBe('始发地B 途径地A 途径地C 目的地')
  expect(told(withoutStop(route, 1))).toBe('始发地A 途径地C 目的地')
})

test.each([
  ['', '0'],
  ['-3', '0'],
  ['2.567', '2.56'],
  ['007', '7'],
  ['5', '5'],
  ['5.', '5'],
  [0, '0'],
])('the number %j goes out as %j', (typed, text) => expect(typedNumber(typed)).toBe(text))

test('a price of 0 is none, typed or not; a vehicle has none', () => {
  const known = { loadingStartTime: '2026-12-24 14:00', unloadingStartTime: '2026-12-24 18:00' }
  const cargo = { ...blankOrder(1), ...known, goodsName: '纸箱' }
  const missing = ['bidPrice', '请正确填写出价金额']
  expect(missingIn(cargo, 1)).toEqual(missing)
  // The text '0' is truthy, so missingIn has to turn the price into a number before it can count
  // as missing.
  expect(missingIn({ ...cargo, bidPrice: '0' }, 1)).toEqual(missing)
  // With 300 the price passes, and the search goes on to the next empty answer.
  expect(missingIn({ ...cargo, bidPrice: '300' }, 1)?.[1]).toBe('请填写联系人')
  expect(missingIn({ ...blankOrder(2), ...known, vehicleModel: '1' }, 2)?.[1]).toBe('请填写联系人')
})

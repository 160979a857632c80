/*
 * Checks the two texts of ItemFormat, first with an item given to the constructor, then with one
 * passed to each method.
 */
import { expect, test } from 'vitest'
import { getItemFormatExample, ItemFormat, type ItemUnits } from './itemFormat'

const beer = { conversion: 24, midConversion: 6, salUnitName: '箱', midUnitName: '盒', invUnitName: '瓶' }
const qty = { salUnitQty: 2, midUnitQty: '1.00', invUnitQty: 2.5 }

// A conversion of 1 becomes salConversion, so the 2.5瓶 are left out. A conversion of 0 falls back
// to the given salConversion of 1, with the same effect, and also drops the large unit's equation.
test.each<[ItemUnits, string, string]>([
  [{ ...beer, ...qty }, '1箱 = 24瓶 1盒 = 6瓶', '2箱1盒2.5瓶'],
  [{ ...beer, ...qty, conversion: 1 }, '1箱 = 1瓶 1盒 = 6瓶', '2箱1盒'],
  [{ ...beer, ...qty, conversion: 0, salConversion: 1 }, '1盒 = 6瓶', '2箱1盒'],
  [{ ...beer, salUnitQty: 0, midUnitQty: '0', invUnitQty: null }, '1箱 = 24瓶 1盒 = 6瓶', ''],
  [{ conversion: 24, salUnitQty: 2 }, '', ''],
])('%o', (item, conversions, quantities) => {
  const format = getItemFormatExample(item)
  expect([format.conversionFormat(), format.unitQtyFormat()]).toEqual([conversions, quantities])
})

test('one formatter serves other items too', () => {
  // An item passed here skips the constructor, so its salConversion is not filled in and the size
  // comes from conversion, 24.
  expect(new ItemFormat().conversionFormat(beer)).toBe('1箱 = 24瓶 1盒 = 6瓶')
  expect(new ItemFormat().unitQtyFormat({ ...beer, ...qty })).toBe('2箱1盒2.5瓶')
})

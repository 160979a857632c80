import { describe, expect, test } from 'vitest'
import { settledLine, type BillLine } from './line'
import { isFree, isPriceLocked, priceDifference, pricesFrom, repriced } from './prices'
import { markShortages } from './shortage'
import { checkSpecificKey, pressKey, type Key } from './typedNumber'
import { qtyText, smallestQty, unitsOf } from './units'

const GOODS = {
  salUnitName: '箱',
  midUnitName: '提',
  invUnitName: '瓶',
  salUnitConversion: 12,
  midUnitConversion: 6,
}
const NO_RIGHT = { isUpdatePirce: 'N' }
const line = (more: Partial<BillLine>): BillLine => ({
  ...GOODS,
  itemID: '1',
  itemName: '可乐',
  billType: 'XSD',
  availableQty: 14,
  ...more,
})

test('quantities are counted and written per unit', () => {
  // 1 × 12 + 1 × 6 + 0.5 = 18.5; the string quantity has to be added as a number, not joined as
  // text.
  expect(smallestQty({ ...GOODS, salUnitQty: 1, midUnitQty: '1', invUnitQty: 0.5 })).toBe(18.5)
  expect(qtyText({ ...GOODS, salUnitQty: 1, midUnitQty: 0, invUnitQty: 2.5 })).toBe('1箱2.5瓶')
  // With one 瓶 to the 箱 and no middle name, only the large unit is left to offer.
  expect(unitsOf({ ...GOODS, midUnitName: '', salUnitConversion: '1' }).map((unit) => unit.letter)).toEqual([
    'S',
  ])
})

// Prices pass through the smallest unit, rounded to four decimals: 10 / 12 gives 0.8333, and 6 ×
// 0.8333 gives 4.9998, not 5. The typed price itself stays exact. Where no middle unit exists, its
// old price of 7 is left alone.
test.each([
  ['large', GOODS, 'salUnitPrice', 10, [10, 4.9998, 0.8333]],
  ['large, even', { ...GOODS, salUnitConversion: 24 }, 'salUnitPrice', 24, [24, 6, 1]],
  [
    'large without a middle unit',
    { ...GOODS, midUnitName: '', midUnitPrice: 7 },
    'salUnitPrice',
    12,
    [12, 7, 1],
  ],
  ['middle', { ...GOODS, midUnitConversion: 3 }, 'midUnitPrice', 10, [39.9996, 10, 3.3333]],
  ['smallest', { ...GOODS, midUnitConversion: 3 }, 'invUnitPrice', 0.5, [6, 1.5, 0.5]],
  ['without conversions', { salUnitName: '箱' }, 'salUnitPrice', 5, [5, 0, 0]],
] as const)('prices follow a %s price', (_, goods, field, price, expected) => {
  const { salUnitPrice, midUnitPrice, invUnitPrice } = pricesFrom(goods, field, price)
  expect([salUnitPrice, midUnitPrice, invUnitPrice]).toEqual(expected)
})

// Surplus digits are cut, not rounded: 5.129 becomes 5.12, and the whole part keeps six digits. A
// trailing point survives so that typing can go on.
test.each([
  ['1234567.123456', 4, '123456.1234'],
  ['007.5', 4, '7.5'],
  ['5.129', 2, '5.12'],
  ['0.', 2, '0.'],
  ['', 2, '0'],
])('typed %s with %i decimals is %s', (text, decimals, expected) => {
  expect(checkSpecificKey(text, decimals)).toBe(expected)
})

test('the keyboard builds a number key by key', () => {
  const texts: string[] = []
  const keys: Key[] = ['.', 5, '.', 'delete', 'delete', 3, 3]
  // push returns the new length, so each step stores its text and passes it on to the next key. A
  // second point is ignored, and 3 replaces a lone 0 instead of following it.
  keys.reduce((text, key) => texts[texts.push(pressKey(text, key, 2)) - 1]!, '')
  expect(texts).toEqual(['0.', '0.5', '0.5', '0.', '0', '3', '33'])
})

test('a line carries its amount and sums', () => {
  const prices = { salUnitPrice: 10.005, invUnitPrice: '0.1' }
  // 10.005 + 3 × 0.1 is 10.305, settled as 10.31. The total of 4 adds up the quantities as
  // entered, without converting them to 瓶.
  expect(settledLine(line({ ...prices, salUnitQty: 1, invUnitQty: 3 }))).toMatchObject({
    totalAmt: 10.31,
    amt: 10.31,
    sal: 1,
    mid: 0,
    inv: 3,
    total: 4,
  })
})

test('the difference is measured by the reference price of the enterprise', () => {
  const prices = { salUnitPrice: 9.5, salItemDefinePrice: 10, salLastPrice: 9 }
  // N compares with nothing, A with the defined price (9.5 − 10), B with the last price (9.5 − 9).
  expect(['N', 'A', 'B'].map((kind) => priceDifference(prices, kind))).toEqual([0, -0.5, 0.5])
})

// A factor that is present decides, even against the gift mark; when it is missing or empty, the
// mark L decides.
test.each([
  ['a gift', { isLargess: 'L', priceRatio: 0 }, true],
  ['a factor with decimals', { isLargess: 'S', priceRatio: '0.00' }, true],
  ['a gift that has a price', { isLargess: 'L', priceRatio: '1.00' }, false],
  ['a gift of a saved bill', { isLargess: 'L' }, true],
  ['the same with an empty factor', { isLargess: 'L', priceRatio: '' }, true],
  ['a normal line without a factor', { isLargess: 'Z', priceRatio: null }, false],
])('%s: free or not', (_, line, free) => {
  expect(isFree(line)).toBe(free)
})

// The old price of 7 must not survive a change of customer. S takes the 9 of its own sale type, D
// has none there and falls back to 10, and T is not among the types, so the line turns normal. A
// gift stays a gift at 0 though no type lists it.
test.each([
  ['a normal line', { isLargess: 'Z' }, ['Z', 10]],
  ['a gift of a saved bill', { isLargess: 'L', salUnitPrice: 0 }, ['L', 0]],
  ['a special price', { isLargess: 'S' }, ['S', 9]],
  ['a way that has no price of its own', { isLargess: 'D' }, ['D', 10]],
  ['a way that this customer is not offered', { isLargess: 'T' }, ['Z', 10]],
])('%s for another customer', (_, sold, expected) => {
  const types = [
    { isLargess: 'S', priceRatio: 0.9, salUnitPrice: '9.00' },
    { isLargess: 'D', priceRatio: 1 },
  ]
  const { isLargess, salUnitPrice } = repriced(
    line({ salUnitPrice: 7, ...sold }),
    { salUnitPrice: 10 },
    types,
  )
  expect([isLargess, salUnitPrice]).toEqual(expected)
})

// Lacking the price right locks a normal line but not sale type T; for owed goods the order item
// type decides instead.
test.each([
  ['a gift', { isLargess: 'L', priceRatio: 0 }, {}, {}, true],
  ['a normal line', { isLargess: 'Z', priceRatio: 1 }, { priceRight: 'isUpdatePirce' }, {}, false],
  ['a normal line without the right', { isLargess: 'Z' }, { priceRight: 'isUpdatePirce' }, NO_RIGHT, true],
  [
    'another sale type without the right',
    { isLargess: 'T' },
    { priceRight: 'isUpdatePirce' },
    NO_RIGHT,
    false,
  ],
  ['owed goods', { orderItemType: 'A' }, { isOwed: true }, {}, true],
  ['owed goods with a price of their own', { orderItemType: 'C' }, { isOwed: true }, {}, false],
] as const)('%s: price locked or not', (_, goods, kind, rights, locked) => {
  expect(isPriceLocked(goods, kind, rights)).toBe(locked)
})

describe('stock is judged for all lines of the same goods together', () => {
  const short = (lines: BillLine[], isChecked = () => true) =>
    markShortages(lines, isChecked).map((each) => !!each.notEnough)

  // One 箱 and 2 瓶 use up the 14 exactly; a third 瓶 is one too many. Two lines of 8 need 16
  // together, so both are marked, and the 99 on the second doesn't help. Flavours and bill types
  // are summed apart, and unknown stock marks nothing.
  test.each([
    ['exactly the stock', [{ salUnitQty: 1, invUnitQty: 2 }], [false]],
    ['one more', [{ salUnitQty: 1, invUnitQty: 3 }], [true]],
    ['two lines that fit alone', [{ invUnitQty: 8 }, { invUnitQty: 8, availableQty: 99 }], [true, true]],
    [
      'different flavours',
      [
        { invUnitQty: 8, flavorID: 'a' },
        { invUnitQty: 8, flavorID: 'b' },
      ],
      [false, false],
    ],
    ['another part of the bill', [{ invUnitQty: 8 }, { invUnitQty: 8, billType: 'CHD' }], [false, false]],
    ['no stock known', [{ salUnitQty: 9, availableQty: undefined }], [false]],
  ])('%s', (_, lines, expected) => expect(short(lines.map(line))).toEqual(expected))

  test('different flavours that share the stock', () => {
    const flavoured = ['a', 'b'].map((flavorID) => line({ invUnitQty: 8, flavorID }))
    // The third argument pools the flavours: 8 + 8 exceeds 14, where the same lines counted apart
    // would pass.
    expect(markShortages(flavoured, () => true, true).map(({ notEnough }) => notEnough)).toEqual([true, true])
  })

  test('a warehouse that may go below zero is never short', () => {
    // The line comes in already marked, so this also proves that an outdated mark is cleared.
    expect(short([line({ salUnitQty: 9, notEnough: true })], () => false)).toEqual([false])
  })
})

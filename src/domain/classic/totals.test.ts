/*
 * Checks that the amount a cart shows equals what the goods it sends add up to, then how single
 * lines behave. `enter` builds an entry, `linesOf` or `setsOf` turns input into cart entries, and
 * `counted` gives the amount together with the goods to send, which `booked` multiplies and rounds
 * again independently. The later tests take one line at a time: flavours, refusals, and what
 * `withOffer` takes over from an earlier bill.
 */
import { expect, test } from 'vitest'
import { toFixedRe } from '@/domain/rounding'
import { entryOf, entryProblem, linesOf, type Entry } from './add'
import { BEER as ONE_BEER } from './beer.fixture'
import { counted, type CartEntry } from './cart'
import { CLASSIC_KINDS } from './kinds'
import { fieldsOf, settledLine, withOffer, withPrice, type ClassicLine } from './line'
import { setsOf } from './sets'

const [SALE] = CLASSIC_KINDS.salesOrder as [any]
const BEER: ClassicLine = {
  ...ONE_BEER,
  availableQty: 240,
  flavorList: [
    { value: 'a', text: '清爽' },
    { value: 'b', text: '原浆' },
    { value: 'c', text: '纯生' },
  ],
}
const GIFT = { ...BEER, itemID: '2', isLargess: 'L', salUnitPrice: 0, midUnitPrice: 0, invUnitPrice: 0 }
/**
 * The goods must add up to the price of one set (27.35 + 2 × 0), or the cart and `booked` would
 * differ. The price is text, so `setsOf` has to turn it into a number.
 */
const PLAN = {
  planID: 'P1',
  planDesc: '买一箱送两瓶',
  totalAmt: '27.35',
  itemList: [
    { ...BEER, salUnitPrice: 27.35, salUnitQty: 1 },
    { ...GIFT, invUnitQty: 2 },
  ],
}

/**
 * `more` replaces whole fields of the entry, so a `line` given in it must carry the goods as well
 * as the quantities.
 */
const enter = (more: Partial<Entry>, line = BEER): Entry => ({ ...entryOf(line, SALE), ...more })
const ONE_OF_EACH = { salUnitQty: 1, midUnitQty: 1, invUnitQty: 1 }

/** What the server makes of the goods that are sent. */
const booked = (lines: readonly ClassicLine[]) =>
  toFixedRe(
    lines.reduce(
      (sum, line) =>
        fieldsOf(line).reduce(
          (part, { qty, price }) => part + toFixedRe(Number(line[qty] || 0) * Number(line[price] || 0)),
          sum,
        ),
      0,
    ),
  )

// The typed price gives 10 + 5.00 + 0.83 = 15.83, each unit rounded before the sum. The set that
// is taken twice starts from the result of an earlier `setsOf`, whose `totalAmt` must still be the
// price of one set: 27.35 × 2 = 54.7.
test.each<[string, CartEntry[], number]>([
  ['three units', linesOf(enter({ line: { ...BEER, ...ONE_OF_EACH } }), SALE), 47.5],
  [
    'a typed price, from which the others follow',
    // 10 for twelve bottles: 0.8333 for one, 4.9998 for six.
    linesOf(enter({ line: withPrice({ ...BEER, ...ONE_OF_EACH }, 'salUnitPrice', 10) }), SALE),
    15.83,
  ],
  ['a gift', linesOf(enter({ line: { ...BEER, salUnitQty: 2 }, gifts: { invUnitQty: 3 } }), SALE), 60],
  [
    'three flavours, of which two are ordered',
    linesOf(enter({ flavours: { a: { salUnitQty: 2 }, b: { salUnitQty: 0 }, c: { invUnitQty: 1 } } }), SALE),
    62.5,
  ],
  ['a set', [setsOf(PLAN, 1)], 27.35],
  ['a set that was taken twice', [setsOf(setsOf(PLAN, 1), 2)], 54.7],
  [
    'a set between goods',
    [settledLine({ ...BEER, invUnitQty: 1 }), setsOf(PLAN, 3), settledLine({ ...BEER, salUnitQty: 1 })],
    114.55,
  ],
])('%s: the cart and the server come to the same total', (_, entries, total) => {
  const { amt, saleList } = counted(entries)
  expect([amt, booked(saleList)]).toEqual([total, total])
})

test('each flavour is a line with its own quantities', () => {
  const lines = linesOf(enter({ flavours: { a: { salUnitQty: 2 }, c: { salUnitQty: 1 } } }), SALE)
  expect(lines.map(({ flavorDesc, salUnitQty }) => [flavorDesc, salUnitQty])).toEqual([
    ['清爽', 2],
    ['纯生', 1],
  ])
})

// Rounded once, 10.004 + 0.004 = 10.008 becomes 10.01; rounded by unit, 10.00 + 0.00 stays 10.
test('of a flavour the whole amount is rounded, of other goods that of each unit', () => {
  const line = { ...BEER, salUnitPrice: 10.004, invUnitPrice: 0.004 }
  const quantities = { salUnitQty: 1, invUnitQty: 1 }
  const amtOf = (entry: Partial<Entry>) => linesOf(enter(entry, line), SALE)[0]!.amt
  expect([amtOf({ flavours: { a: quantities } }), amtOf({ line: { ...line, ...quantities } })]).toEqual([
    10.01, 10,
  ])
})

// Either flavour alone takes 12 bottles and would fit into 20; only the 24 of both together are
// too much.
test.each([
  ['is too much together', { availableQty: 20 }, '库存不足'],
  ['has no price', { salUnitPrice: 0 }, '销售价格不允许为0'],
])('goods entered by flavour: what %s is refused', (_, fields, problem) => {
  const flavours = { a: { salUnitQty: 1 }, b: { salUnitQty: 1 } }
  const entry = enter({ flavours }, { ...BEER, ...fields })
  expect(entryProblem(entry, SALE, { isAllowPriceIsZero: 'N' })).toBe(problem)
})

const EARLIER = {
  salUnitQty: 5,
  salUnitPrice: 24,
  midUnitPrice: 12,
  invUnitPrice: 2,
  priceType: '历史价',
  isLargessFormat: '特价',
  productionDate: '2024-05-01',
}

// The amount is 5 × 24 = 120. With a matching entry in `itemProductDateList`, the line takes the
// date and its 7 bottles in place of the 240.
test('a line of an earlier bill brings its price, and a date only with what lies there of it', () => {
  const stock = { productionDate: '2024-05-01', availableQty: 7, availableQtyFormat: '7瓶' }
  expect(withOffer(BEER, EARLIER)).toMatchObject({ amt: 120, isLargessFormat: '正常', availableQty: 240 })
  expect(withOffer(BEER, EARLIER)).not.toHaveProperty('productionDate')
  expect(withOffer({ ...BEER, itemProductDateList: [stock] }, EARLIER)).toMatchObject(stock)
})

test('a gift stays one, whatever was paid for the goods before', () => {
  const row = { ...EARLIER, isLargess: 'Z', remark: '赠' }
  const gift = { isLargess: 'L', salUnitQty: 5, salUnitPrice: 0, amt: 0, remark: '赠' }
  expect(withOffer(GIFT, row)).toMatchObject(gift)
})

// Zero prices or `isLargess` "L" each mark the earlier line as a gift, the latter even with a
// price of 24.
test('what was given away before is given again, or nothing is taken over', () => {
  const row = { ...EARLIER, salUnitPrice: 0, midUnitPrice: 0, invUnitPrice: 0, isLargessFormat: '赠品' }
  const gift = { isLargess: 'L', isLargessFormat: '赠品', salUnitQty: 5, amt: 0 }
  expect(withOffer(BEER, row, { mayBeGift: true })).toMatchObject(gift)
  expect(withOffer(BEER, { ...EARLIER, isLargess: 'L' }, { mayBeGift: true })).toMatchObject(gift)
  // Without `mayBeGift` the very same object comes back, not a copy.
  expect(withOffer(BEER, row)).toBe(BEER)
})

// The amount follows the quantity handed over, 2 × 24 = 48, not the 3 ordered or the 5 of the
// earlier line.
test('of an order that is being delivered only the prices change', () => {
  const line = { ...BEER, isDelivery: true, salUnitQty: 3, consignSalUnitQty: 2 }
  expect(withOffer(line, EARLIER)).toMatchObject({ salUnitQty: 3, consignSalUnitQty: 2, amt: 48 })
})

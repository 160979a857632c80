/*
 * Checks how transfer lines are priced, merged, restocked and measured against what lies in the
 * warehouse. The cases work on one goods, BEER, and mostly get their lines from a helper that
 * prices them as the server's rows are priced. The expected amounts are plain products of quantity
 * and unit price, so a change of prices in the fixture shifts the totals.
 */
import { expect, test } from 'vitest'
import {
  isShort,
  mergedLines,
  pickedLines,
  pricedLine,
  renewedLines,
  restocked,
  undatedLines,
  type TransferGoods,
} from './line'

/**
 * There is no contract price for the bottle, so on basis "C" a bottle counts as 0.
 */
const BEER: TransferGoods = {
  itemID: '7',
  itemName: '啤酒',
  salUnitName: '箱',
  invUnitName: '瓶',
  salUnitConversion: 12,
  salCostPrice: 20,
  invCostPrice: 1.67,
  salUnitPrice: 30,
  invUnitPrice: 2.5,
  salContractPrice: 27,
}
/**
 * Without a moneyType in the extra fields the sale price holds: each case adds 30 to the total.
 */
const line = (salUnitQty: number, productionDate: string, more: Partial<TransferGoods> = {}) =>
  pricedLine({ ...BEER, salUnitQty, productionDate, ...more }, 100)

// Two cases and two bottles: at cost 2 × 20 + 2 × 1.67 = 43.34, at sale 60 + 5 = 65, by contract
// 54 + 0. Edition 99 falls back to the sale price even for "A".
test.each([
  ['A', 100, 43.34],
  ['B', 100, 65],
  ['C', 100, 54],
  ['', 100, 65],
  ['A', 99, 65],
])(
  'goods of price basis "%s" in edition %i are moved at their own prices',
  (moneyType, edition, totalAmt) => {
    expect(pricedLine({ ...BEER, moneyType, salUnitQty: 2, invUnitQty: '2' }, edition).totalAmt).toBe(
      totalAmt,
    )
  },
)

test('rows that come at once go into one line of their date, and the others on top', () => {
  const lines = [line(1, '2026-01-02'), line(1, '2026-01-02')]
  // Of two lines with the same date the first takes the row: 1 + 3 = 4 cases, 120.
  const merged = mergedLines(lines, [line(5, '2026-01-01'), line(3, '2026-01-02')])
  expect(
    merged.map(({ productionDate, salUnitQty, totalAmt }) => [productionDate, salUnitQty, totalAmt]),
  ).toEqual([
    ['2026-01-01', 5, 150],
    ['2026-01-02', 4, 120],
    ['2026-01-02', 1, 30],
  ])
})

test('in other warehouses lines keep their quantities, and those that nobody lists are gone', () => {
  const former = { productDateList: [{ productionDate: '2025-12-31', outUseAvailableQty: 99 }] }
  const lines = [line(2, '2026-01-01', former), line(3, '2026-01-09'), line(1, '', { itemID: '8' })]
  const dates = [{ productionDate: '2026-01-01', outUseAvailableQty: 5, outUseAvailableQtyFormat: '5瓶' }]
  // The basis comes from the row, not from the line, so two cases now cost 2 × 27 = 54.
  const row = { ...BEER, moneyType: 'C', productDateList: dates, outUseAvailableQty: 90 }
  const renewed = renewedLines(lines, [row], 100, false)
  expect(renewed.map((each) => [each.salUnitQty, each.outUseAvailableQty, each.totalAmt])).toEqual([
    [2, 5, 54],
    [3, 0, 81],
  ])
  // What can be chosen lies there, too.
  expect(renewed[0]!.productDateList).toBe(dates)
  // No stock is listed for 2026-01-09, so the words are built from the unit names that the goods
  // have.
  expect(renewed[1]!.inUseAvailableQtyFormat).toBe('0箱0瓶')
  expect(renewedLines(lines, [row], 100, true)[1]!.outUseAvailableQty).toBe(90)
})

test('without production dates goods have one line, and all that lies there', () => {
  const lines = undatedLines([
    line(2, '2026-01-01', { outUseAvailableQty: 24 }),
    line(1, '', { itemID: '8', outUseAvailableQty: 12 }),
    line(3, '2026-01-09'),
  ])
  // This date would match the undated line and give 1; the 90 of the goods themselves must win.
  const dates = [{ productionDate: '', outUseAvailableQty: 1 }]
  const moved = restocked(lines, [{ ...BEER, outUseAvailableQty: 90, productDateList: dates }])
  expect(
    moved.map((each) => [each.productionDate, each.salUnitQty, each.totalAmt, each.outUseAvailableQty]),
  ).toEqual([
    ['', 5, 150, 90],
    ['', 1, 30, 12],
  ])
})

test('a line is short beyond what lies there, unless more may leave', () => {
  // One case is 12 bottles: 11 are too few, 12 are just enough.
  const short = { ...line(1, ''), outUseAvailableQty: 11 }
  expect([isShort(short), isShort({ ...short, outUseAvailableQty: 12 }), isShort(short, 'Y')]).toEqual([
    true,
    false,
    false,
  ])
})

test('picked goods make a line for each date that has a quantity', () => {
  const cell = { flavorID: '', flavorDesc: '' }
  const entry = { billType: 'DBD', isLargess: '', isLargessFormat: '', remark: '轻放' }
  const entries = [
    {
      ...entry,
      productionDate: '2026-01-01',
      cells: [{ ...cell, salUnitQty: 2 }],
      stock: { outUseAvailableQty: 5 },
    },
    { ...entry, productionDate: '2026-01-02', cells: [cell] },
  ]
  // The second entry has a cell without a quantity and makes no line.
  const [only, ...others] = pickedLines({ goods: BEER, entries }, 100)
  expect(others).toEqual([])
  expect(only).toMatchObject({
    productionDate: '2026-01-01',
    outUseAvailableQty: 5,
    totalAmt: 60,
    remark: '轻放',
  })
})

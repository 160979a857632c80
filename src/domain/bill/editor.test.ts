/*
 * Takes goods through the line editor's round trip: they become entries, entries become lines, and
 * a line becomes an entry again to be changed and written back. A long seeded run compares the
 * bill's totals with a separate sum in cents after each step; the smaller tests pin single rules
 * on dates, gifts, stock and causes. Changes are made on copies, so the shared goods and entries
 * stay as they are.
 */
import { expect, test } from 'vitest'
import { billAmounts } from './compositeCart'
import { cardEntries, entryFromLine, entryOf, findCause, isShort, lineFromEntry } from './editor'
import { linesFrom, startEntries, withQty, type Entry } from './entries'
import type { BillLine, Goods } from './line'
import type { Cause, LineKind } from './lineKind'
import { totalOf } from './parts'
import { isPlanLine, planLine } from './plans'
import { pricesFrom } from './prices'
import { UNITS } from './units'

const COLA: Goods = {
  itemID: '1',
  itemName: '可乐',
  salUnitName: '箱',
  midUnitName: '提',
  invUnitName: '瓶',
  salUnitConversion: 12,
  midUnitConversion: 6,
  salUnitPrice: 40.1,
  midUnitPrice: 20.95,
  invUnitPrice: 3.6,
  productionDate: '2026-05-01',
  availableQty: 18,
}
const CHIPS: Goods = { ...COLA, itemID: '2', moreCodeList: [{ flavorID: 'a', flavorDesc: '原味' }] }
const SALE = { billType: 'XSD', hasFlavours: true } as LineKind
const sale = startEntries(COLA, SALE)

test('totals agree with the lines after any changes', () => {
  // A fixed seed gives the same draws on each run, so a failure can be repeated.
  let seed = 7
  const below = (end: number) => (seed = (seed * 48271) % 2147483647) % end
  const any = <T>(list: readonly T[]) => list[below(list.length)]!

  // One set is worth 2 × 40.1 + 3.6 = 83.8 and holds two boxes; `worth` and `boxes` rely on both.
  const set = { ...COLA, billType: 'XSD', salUnitQty: 2, midUnitQty: 0, invUnitQty: 1 }
  let lines: BillLine[] = [
    planLine({ planID: '7', planDesc: '', totalAmt: 83.8, itemList: [set] }, 1, { billType: 'XSD' }),
  ]

  const add = () => {
    const goods = any([COLA, CHIPS])
    const entries = startEntries(goods, SALE).map((entry) => withQty(entry, 0, any(UNITS).qty, below(9)))
    lines = [...lines, ...linesFrom({ goods, entries }, [SALE])]
  }
  // A promotion set changes only in its number, 0 to 4; other lines get a new price or a new
  // quantity, and stay in the list even at 0.
  const edit = () => {
    const line = any(lines)
    const entry = entryFromLine(line, SALE)
    const typed = { ...entry, ...pricesFrom(line, any(UNITS).price, below(10000) / 100) }
    const changed = isPlanLine(line)
      ? planLine(line, below(5))
      : lineFromEntry(line, any([typed, withQty(entry, 0, any(UNITS).qty, below(99))]), SALE)
    lines = lines.map((each) => (each === line ? changed : each))
  }
  // A promotion set that is drawn stays, so the list is never empty and `any(lines)` finds a line.
  const remove = () => {
    const gone = below(lines.length)
    lines = lines.filter((line, at) => at !== gone || isPlanLine(line))
  }

  /** In cents; prices have four decimals. */
  const worth = (line: BillLine) =>
    isPlanLine(line)
      ? 8380 * line.qty
      : Math.round(
          UNITS.reduce((sum, u) => sum + Number(line[u.qty]) * Math.round(Number(line[u.price]) * 1e4), 0) /
            100,
        )
  const boxes = (line: BillLine) => (isPlanLine(line) ? 2 * line.qty : Number(line.salUnitQty))

  for (let step = 0; step < 500; step++) {
    any([add, edit, edit, edit, remove])()
    const cents = lines.reduce((sum, line) => sum + worth(line), 0)
    expect(billAmounts({ saleItemList: lines }).saleTotalAmt).toBe(cents / 100)
    expect(totalOf(lines).sums.sal).toBe(lines.reduce((sum, line) => sum + boxes(line), 0))
  }
})

// The card offers COLA's own type Z and the gift L; T is not on it, so its entry starts with an
// empty date.
test('where dates are named anew, only the goods card assumes one', () => {
  const kind = { ...SALE, startsUndated: true }
  const dates = ['Z', 'L', 'T'].map((isLargess) => {
    const way = { billType: 'XSD', isLargess, isLargessFormat: '' }
    return entryOf(COLA, way, kind, []).productionDate
  })
  expect(dates).toEqual(['2026-05-01', '2026-05-01', ''])
})

test('an owed gift is handed over once', () => {
  const goods = { ...COLA, isLargess: 'L' }
  const [gift] = startEntries(goods, SALE)
  // Both fields of the card match the same entry here. The second has to get a blank one, or the
  // gift would make two lines of 2.
  const entries = cardEntries(goods, SALE, [withQty(gift!, 0, 'salUnitQty', 2)])
  expect(linesFrom({ goods, entries }, [SALE]).map((line) => line.salUnitQty)).toEqual([2])
})

// The stock is 18: a box of 12 and 6 bottles fit, 7 bottles make 19. With a gift of another date
// only the 12 count; with 2 in the cart, 12 + 5 + 2 is 19.
test.each([
  ['all of one date together, exactly the stock', { invUnitQty: 6 }, {}, [], false],
  ['one more', { invUnitQty: 7 }, {}, [], true],
  ['a gift of another date', { invUnitQty: 7 }, { productionDate: '2026-06-01' }, [], false],
  [
    'with what the cart holds of it',
    { invUnitQty: 5 },
    {},
    [{ ...COLA, billType: 'XSD', invUnitQty: 2 }],
    true,
  ],
])('stock in the editor: %s', (_, quantities, more, others: BillLine[], expected) => {
  const own = withQty(sale[0]!, 0, 'salUnitQty', 1)
  const gift: Entry = { ...sale[1]!, ...more, cells: [{ flavorID: '', flavorDesc: '', ...quantities }] }
  expect(isShort(COLA, [own, gift], own, others)).toBe(expected)
})

// An id decides alone where there is one: 2 finds "2" despite other words, and 9 finds nothing
// although its words fit the first cause.
test.each([
  ['by its id', { causeID: 2, causeDesc: '旧称' }, '2'],
  ['by its words, where a saved line tells no id', { causeDesc: '破损' }, '1'],
  ['not by its words against its id', { causeID: 9, causeDesc: '破损' }, undefined],
  ['not without either', {}, undefined],
])('a cause is known %s', (_, line, expected) => {
  const causes = ['破损', '临期'].map((text, at) => ({
    ...{ value: `${at + 1}`, text },
    ...{ causeID: `${at + 1}`, causeDesc: text },
  }))
  expect(findCause(line as Partial<Cause>, causes)?.causeID).toBe(expected)
})

/*
 * Checks how a stock count is worked out, sent, merged with another phone's count and refreshed
 * when the books move. The goods built here have no third unit name or price unless a case adds
 * it, and the expected numbers follow from their conversions. Several cases feed the result of one
 * function into the next: lines go through `counted` before their difference is written out or the
 * books are renewed, and through `countsOf` to give the state that a merge starts from.
 */
import { expect, test } from 'vitest'
import {
  counted,
  countsOf,
  differenceText,
  mergedCounts,
  onOtherDate,
  sentCount,
  signedDifference,
  unitParts,
  withBooks,
  type CountLine,
} from './stocktaking'

const BOX = { itemID: '1', itemName: '水', salUnitName: '箱', invUnitName: '瓶', salUnitConversion: 12 }
const SIX = { ...BOX, midUnitName: '提', salUnitConversion: 24, midUnitConversion: 6 }
const qty = (salUnitQty: number, midUnitQty: number, invUnitQty: number) => ({
  salUnitQty,
  midUnitQty,
  invUnitQty,
})

// Each row is goods, a quantity in the smallest unit, and its parts. 53 at 24 to the box leaves 5,
// too few for a middle unit of 6. Division cuts towards zero, so -14 gives -1 and -2 rather than
// -2 and 10, and a fraction stays in the smallest unit.
test.each([
  [SIX, 53, qty(2, 0, 5)],
  [BOX, 30, qty(2, 0, 6)],
  [BOX, -14, qty(-1, 0, -2)],
  [BOX, 18.5, qty(1, 0, 6.5)],
])('%o: %d in its units', (goods, smallest, parts) => {
  expect(unitParts(goods, smallest)).toEqual(parts)
})

test('a loss has the size of its parts on the newer pages, their sign on the older ones', () => {
  // One box is 24 against 53 booked, so the difference is -29, or 24 and 5 in parts. 24 is also
  // below the 25 reserved, which sets `isLess`.
  const line: CountLine = { ...SIX, ...qty(1, 0, 0), onhandQty: 53, onLoadQty: 25 }
  expect(counted(line)).toMatchObject({
    ...{ realQty: 24, realQtyFormat: '1箱', adjustQty: -29, profitAndlossStatus: 'A', isLess: true },
    ...{ adjustQty4Sal: 1, adjustQty4Mid: 0, adjustQty4Inv: 5 },
  })
  expect(counted(line, true)).toMatchObject({
    ...{ realQtyFormat: '1箱0提0瓶', adjustQty4Sal: -1, adjustQty4Mid: 0, adjustQty4Inv: -5 },
  })
  expect([differenceText(counted(line)), signedDifference(counted(line))]).toEqual(['1箱5瓶', '-1箱-5瓶'])
})

test('nothing was found, or just what is booked', () => {
  expect(counted({ ...BOX, onhandQty: 0 })).toMatchObject({
    realQtyFormat: '0箱0瓶',
    profitAndlossStatus: 'C',
  })
  // 0.1 + 0.2 is slightly more than 0.3 in floating point; without rounding the difference this
  // would come out as a loss.
  const third = counted({ ...BOX, invUnitQty: 0.3, onhandQty: 0.1 + 0.2 })
  expect(third).toMatchObject({ adjustQty: 0, profitAndlossStatus: 'C' })
})

test('a count is sent with its sums and what was gained or lost', () => {
  // The loss is worth -2 × 1.005 = -2.01 and the gain 3, hence 0.99 in all. The quantity given as
  // text must come out as a number.
  const loss = { ...BOX, salUnitQty: 1, adjustQty: -2, invUnitPrice: 1.005 }
  const gain = { ...BOX, itemID: '2', invUnitQty: '3', adjustQty: 1, invUnitPrice: 3 }
  const sent = sentCount([loss, gain])
  expect(sent).toMatchObject({ totalAmt: 0.99, invCheckProfitAmt: 0.99, billSalQty: 1, billInvQty: 3 })
  expect(JSON.parse(sent.itemList)).toMatchObject([{ lineNum: 1 }, { lineNum: 2, amt: 3, invUnitQty: 3 }])
  expect(sentCount([loss])).toMatchObject({ totalAmt: -2.01, invCheckLossAmt: -2.01 })
  expect(sentCount([])).toEqual({ totalAmt: 0, billSalQty: 0, billMedQty: 0, billInvQty: 0, itemList: '' })
})

test('of two phones that count one warehouse each line holds as it was changed last', () => {
  const lines = (counts: Record<string, number>) =>
    Object.entries(counts).map(([itemName, invUnitQty]) => ({
      ...BOX,
      itemID: itemName,
      itemName,
      invUnitQty,
    }))
  // A line still as in `known` was not touched by that side, so the other side's change or removal
  // wins: `theirs` becomes 3, `gone` and `dropped` vanish. `kept` was removed here but changed
  // there, so it comes back. Only `both` differs on each side and is disputed.
  const known = countsOf(lines({ same: 1, ours: 1, theirs: 1, dropped: 1, gone: 1, kept: 1, both: 1 }))
  const own = lines({ same: 1, ours: 2, theirs: 1, gone: 1, both: 2, alike: 5, new: 2 })
  const saved = lines({ same: 1, ours: 1, theirs: 3, dropped: 1, kept: 3, both: 3, alike: 5, other: 3 })
  const { lines: merged, disputed } = mergedCounts(own, saved, known)
  expect(Object.fromEntries(merged.map(({ itemName, invUnitQty }) => [itemName, invUnitQty]))).toEqual({
    ...{ same: 1, ours: 2, theirs: 3, both: 2, alike: 5, new: 2 },
    ...{ kept: 3, other: 3 },
  })
  expect(disputed.map((each) => [each.own.invUnitQty, each.saved.invUnitQty])).toEqual([[2, 3]])
})

test('lines that wait tell what the books say by now, and that they have moved', () => {
  const [moved, gone, same] = ['a', 'b', 'c'].map((itemID) =>
    counted({ ...BOX, itemID, salUnitQty: 2, onhandQty: 24, availableQty: 20, productionDate: '' }),
  )
  // The books drop from 24 to 14, so the free stock falls by the same 10, from 20 to 10, and the
  // 24 counted are now 10 too many. Goods without a row count as 0 booked.
  const rows = [{ ...moved!, onhandQty: 14 }, same!]
  const renewed = withBooks([moved!, gone!, same!], rows)
  expect(renewed).toMatchObject([
    { onhandQtyFormat: '1箱2瓶', availableQty: 10, adjustQty: 10, realQty: 24, isOutdated: true },
    { onhandQtyFormat: '0箱0瓶', adjustQty: 24, isOutdated: true },
    { adjustQty: 0 },
  ])
  expect(renewed[2]!.isOutdated).toBeFalsy()
  // Who counts it again has looked, and the server never hears of it.
  expect(counted(renewed[0]!).isOutdated).toBeFalsy()
  expect(sentCount(renewed).itemList).not.toContain('isOutdated')
})

test('only what was found goes along to another date; else the books say how much is there', () => {
  const itemProductDateList = [{ productionDate: '2026-01-02', onhandQty: 12, onhandQtyFormat: '1箱' }]
  // Nine boxes are 108 bottles. Kept on a date with 12 booked they make a gain of 96; if not found
  // there, the booked 12 replace them.
  const line = { ...BOX, salUnitQty: 9, onhandQty: 108, itemProductDateList }
  const result = (day: string, isFound: boolean) => {
    const { realQty, adjustQty } = onOtherDate(line, day, isFound)
    return [realQty, adjustQty]
  }
  expect(result('2026-01-02', false)).toEqual([12, 0])
  expect(result('2026-01-03', false)).toEqual([0, 0])
  expect(result('2026-01-02', true)).toEqual([108, 96])
})

/*
 * Follows goods through a classic bill, from the prices and amounts of a line to the entry that is
 * added and the cart that is sent. One beer with 20 bottles in stock serves most cases, varied by
 * spreading other fields over it. The kinds come from the real tables and the rights are passed as
 * small objects, so a case shows which of the two decides. Problems are compared by their exact
 * Chinese wording, so a changed message fails here too.
 */
import { expect, test } from 'vitest'
import { entryProblem, linesOf, type Entry } from './add'
import { BEER } from './beer.fixture'
import { cartProblem, counted, holds, withOneLine, type PromotionSet } from './cart'
import { factsOf, hasGifts, isPriceFixed } from './kind'
import { CLASSIC_KINDS, kindFor } from './kinds'
import { settledLine, shownUnits, stockOfDay, withGoods, withPrice, type ClassicLine } from './line'

const WINE: ClassicLine = { ...BEER, itemID: '2', itemName: '红酒', midUnitName: '', midUnitConversion: 0 }

/**
 * Only the line gets what was entered; the goods stay bare, since a gift line is built from them
 * with quantities of its own.
 */
const enter = (line: object, gifts = {}): Entry => ({ goods: BEER, line: { ...BEER, ...line }, gifts })
/**
 * Kinds are picked by their position in the table, with the third skipped, so reordering a table
 * changes what these tests examine.
 */
const [SALE, RETURN, , OWED] = CLASSIC_KINDS.salesOrder as [any, any, any, any]
const PRIZE = CLASSIC_KINDS.purchase[2]!
const [LENDING] = CLASSIC_KINDS.lending as [any]
const [LENT] = CLASSIC_KINDS.lentGoods as [any]
/**
 * A cause is asked for only above version 101, so 102 is the lowest whole number that does it.
 */
const CAUSES = { isReturnReason: 'Y', enterpriseVersion: 102 }

test('each unit is rounded before the line is added up', () => {
  // 24 for a box of 12 makes 2 a bottle and 12 for a pack of 6, so two boxes and a pack come to
  // 60.
  const repriced = withPrice({ ...BEER, salUnitQty: 2, midUnitQty: 1 }, 'salUnitPrice', 24)
  expect(repriced).toMatchObject({ midUnitPrice: 12, invUnitPrice: 2, midUnitAmt: 12, amt: 60 })
  // 0.005 for each unit: rounded once, the line would come to 0.02.
  const line = { ...BEER, salUnitPrice: 0.005, midUnitPrice: 0.005, invUnitPrice: 0.005 }
  const settled = settledLine({ ...line, salUnitQty: 1, midUnitQty: '1', invUnitQty: 1 })
  expect(settled).toMatchObject({ salUnitAmt: 0.01, midUnitAmt: 0.01, invUnitAmt: 0.01, amt: 0.03 })
  expect(settledLine({ ...line, salUnitQty: 0, midUnitQty: 2 })).toMatchObject({ salUnitQty: '', amt: 0.01 })
  // Nobody sees the amounts of goods that stand for a fee: they are rounded once.
  const entry = enter({ ...line, salUnitQty: 1, midUnitQty: 1, invUnitQty: 1 })
  // Added up before rounding, 3 × 0.005 is 0.015, which becomes 0.02 instead of the 0.03 above.
  expect(linesOf(entry, CLASSIC_KINDS.goodsFee[0]!)).toMatchObject([{ amt: 0.02 }])
})

test.each([
  ['goods', { salUnitQty: 1 }, {}, [['Z', 30]]],
  ['gifts', {}, { salUnitQty: 2 }, [['L', 0]]],
  [
    'both',
    { salUnitQty: 1 },
    { invUnitQty: 1 },
    [
      ['Z', 30],
      ['L', 0],
    ],
  ],
])('%s become lines of their own', (_, line, gifts, expected) => {
  // An entry yields a sold line and a gift line, and those without a quantity are dropped, so
  // gifts alone leave just the line marked L.
  const lines = linesOf(enter(line, gifts), SALE)
  expect(lines.map(({ isLargess, amt }) => [isLargess, amt])).toEqual(expected)
})

// The checks run in a fixed order: zero prices, order meeting, cause and quantity, prizes, then
// stock. Most cases therefore fail at one point only. Where both cause and quantity are missing, a
// return names the cause first and a loan the quantity. A box and a gift box make 24 bottles
// against 20. A middle unit without a price counts even if only boxes are sold.
test.each([
  ['nothing entered', {}, {}, SALE, {}, '请填写商品数量'],
  [
    'a unit without a price',
    { salUnitQty: 1, midUnitPrice: 0 },
    {},
    SALE,
    { isAllowPriceIsZero: 'N' },
    '销售价格不允许为0',
  ],
  ['gifts that make it too much', { salUnitQty: 1 }, { salUnitQty: 1 }, SALE, {}, '库存不足'],
  ['goods that come back', { salUnitQty: 9 }, {}, RETURN, {}, undefined],
  ['no cause', { salUnitQty: 1 }, {}, RETURN, CAUSES, '请选择退货原因'],
  [
    'an edition without causes',
    { salUnitQty: 1 },
    {},
    RETURN,
    { isReturnReason: 'Y', enterpriseVersion: 101 },
    undefined,
  ],
  ['no order meeting', { salUnitQty: 1 }, {}, OWED, {}, '请选择订货会'],
  ['a return without anything', {}, {}, RETURN, CAUSES, '请选择退货原因'],
  ['a loan without anything', {}, {}, LENDING, CAUSES, '请填写商品数量'],
  ['no cause to borrow', { salUnitQty: 9 }, {}, LENDING, CAUSES, '请选择借货原因'],
  ['borrowed goods that are sold out', { salUnitQty: 9 }, {}, LENT, {}, '库存不足'],
  ['more than the prizes left', { salUnitQty: 1, prizeQty: 6 }, {}, PRIZE, {}, '可用兑奖数量不足'],
  ['as many prizes as are left', { salUnitQty: 9, prizeQty: 108 }, {}, PRIZE, {}, undefined],
])('what stands against adding: %s', (_, line, gifts, kind, rights, problem) => {
  expect(entryProblem(enter(line, gifts), kind, rights)).toBe(problem)
})

test('a warehouse may let orders exceed its stock', () => {
  const entry = enter({ salUnitQty: 9 })
  // Nine boxes are 108 bottles against 20 in stock, so only the permission lets them through.
  expect(entryProblem(entry, SALE, {}, { mayExceedStock: true })).toBeUndefined()
  expect(entryProblem(entry, SALE, {})).toBe('库存不足')
})

test('the rights of each kind decide about prices and gifts', () => {
  const sold = kindFor(CLASSIC_KINDS.directBill, 'XSD')
  expect(isPriceFixed(BEER, SALE, { isUpdateSalOrderPrice: 'N' })).toBe(true)
  expect(isPriceFixed(BEER, sold, { isUpdateSalOrderPrice: 'N' })).toBe(false)
  // The right to change prices binds normal lines, marked Z; a line marked S stays open although
  // the right is denied.
  expect(isPriceFixed({ ...BEER, isLargess: 'S' }, SALE, { isUpdateSalOrderPrice: 'N' })).toBe(false)
  expect(isPriceFixed({ ...BEER, priceRatio: '0' }, SALE, {})).toBe(true)
  expect(hasGifts(BEER, SALE, { isAllowGiveaway: 'Y' })).toBe(false)
  expect(hasGifts(BEER, SALE, { isSalOrderAllowGiveaway: 'Y' })).toBe(true)
  expect(hasGifts({ ...BEER, isDelivery: true }, SALE, { isSalOrderAllowGiveaway: 'Y' })).toBe(false)
  expect(hasGifts({ ...BEER, isLargess: 'F' }, sold, { isAllowGiveaway: 'Y' })).toBe(false)
  expect(hasGifts(BEER, OWED, { isAllowGiveaway: 'Y' })).toBe(false)
  // Owed goods that are gifts themselves take gifts without any right, while the normal line above
  // gets none even with one.
  expect(hasGifts({ ...BEER, isLargess: 'L' }, OWED, {})).toBe(true)
})

test('a transfer is valued by its own prices, and tells the stock of both warehouses', () => {
  const moved = { ...BEER, moneyType: 'A', salUnitPrice1: 3.5, salUnitQty: 2, caronhandQtyFormat: '1箱' }
  // With money type A the line is valued by salUnitPrice1, 2 × 3.5, and not by the selling price
  // of 30.
  expect(settledLine(moved).amt).toBe(7)
  const [loading, unloading] = CLASSIC_KINDS.transfer
  const goods = { ...moved, availableQtyFormat: '9箱' }
  const rights = { isAllowShowVehicleInv: 'N' }
  // The vehicle is the receiving side when loading and the giving side when unloading, so the
  // hidden figure changes places. The other right is not set, and only an explicit N hides a
  // figure.
  expect(factsOf(goods, loading!, rights)).toEqual([
    ['出', '9箱'],
    ['入', '**'],
  ])
  expect(factsOf(goods, unloading!, rights)).toEqual([
    ['出', '**'],
    ['入', '1箱'],
  ])
})

test('what can be borrowed is told in the cart alone; goods go back for what they cost', () => {
  const goods = { ...BEER, availableQtyFormat: '9箱' }
  expect(factsOf(goods, LENDING, {})).toEqual([])
  expect(factsOf(goods, LENDING, {}, { isInCart: true })).toEqual([['库存', '9箱']])
  // No right is denied here, so the difference comes from the kinds alone.
  expect([LENDING, LENT].map((kind) => isPriceFixed(BEER, kind, {}))).toEqual([false, true])
})

test('what an agreement fixes may be left out, and stays as a line of nothing', () => {
  const [chosen, fixed] = CLASSIC_KINDS.redeemedGoods as [any, any]
  expect(entryProblem(enter({}), chosen, {})).toBe('请填写商品数量')
  expect(entryProblem(enter({}), fixed, {})).toBeUndefined()
  // Only the entered line may stay with nothing; the empty gift line is still dropped, which
  // leaves one line.
  expect(linesOf(enter({}), fixed)).toMatchObject([{ itemID: '1', amt: 0 }])
  expect(entryProblem(enter({ salUnitQty: 2 }), fixed, {})).toBe('库存不足')
})

test.each([
  ['large units', { unitState: 0 }, ['箱']],
  // Their large unit holds one piece, which else would leave the smallest out.
  ['smallest units', { unitState: 1, salUnitConversion: 1 }, ['瓶']],
  ['all units', { unitState: null }, ['箱', '提', '瓶']],
])('what a customer chooses for a display is counted in %s', (_, state, names) => {
  const line = { ...BEER, ...state }
  expect(shownUnits(line).map(({ name }) => line[name])).toEqual(names)
})

test('a goods that has one line keeps its place', () => {
  const lines = [BEER, WINE]
  // Lines are matched by goods id, so the beer is replaced where it stands and the wine stays
  // second.
  expect(withOneLine(lines, { ...BEER, salUnitQty: 2 })).toMatchObject([{ salUnitQty: 2 }, WINE])
  expect(withOneLine(lines, { ...BEER, itemID: '3' })).toHaveLength(3)
})

test('nothing lies there of a day that is not in the list', () => {
  const itemProductDateList = [{ productionDate: '2024-05-01', availableQty: 3, availableQtyFormat: '3瓶' }]
  const wine = { ...WINE, itemProductDateList }
  expect(stockOfDay(wine, '2024-05-01').availableQty).toBe(3)
  const copied = { ...WINE, productionDate: '2024-05-01' }
  // The copied line already names a day, so the 3 of that day win over the 9 of the goods as a
  // whole.
  expect(withGoods(copied, { ...wine, availableQty: 9 }).availableQty).toBe(3)
  expect(stockOfDay(wine, '2024-05-02')).toMatchObject({ availableQty: 0, availableQtyFormat: '0箱0瓶' })
})

test('a row finds its own entry in the cart', () => {
  const owed = { itemID: '1', salOrderMeetID: '31', isLargess: 'Z' }
  expect(holds(BEER, { itemID: '1' })).toBe(true)
  expect(holds({ ...BEER, ...owed }, owed)).toBe(true)
  expect(holds({ ...BEER, ...owed }, { ...owed, isLargess: 'L' })).toBe(false)
  // A field that an entry lacks compares as empty text, so plain beer is not taken for the goods
  // of agreement 7.
  expect(holds(BEER, { itemID: '1', cashBillId: '7' })).toBe(false)
})

/**
 * The quantities are totals for two sets, and the fields ending in Old hold those of one set.
 * Counting multiplies the latter by the number of sets; taking the totals would double them.
 */
const SET: PromotionSet = {
  planID: 'P1',
  planDesc: '礼盒',
  totalNum: 2,
  totalAmt: 50,
  amt: 100,
  itemList: [
    { ...BEER, salUnitQty: 2, salUnitQtyOld: 1 },
    { ...WINE, invUnitQty: 6, invUnitQtyOld: 3 },
  ],
}

test('a cart counts sets by their price and their goods', () => {
  const wine = settledLine({ ...WINE, invUnitQty: 3 })
  const cart = counted([{ ...SET, remark: '要礼袋' }, wine, { ...wine, isLargess: 'L', amt: 0 }])
  // The set adds 100 and the wine 3 × 2.5. Bottles are 2 × 3 from the set, 3 sold and 3 given. The
  // wine lines are neighbours, so they count as one kind.
  expect(cart).toMatchObject({ amt: 107.5, qty: [2, 0, 12], kinds: 2 })
  // The set fills two lines of the sale list but shows only the first number, so the wine after it
  // is number 3.
  expect(cart.list.map(({ lineNum }) => lineNum)).toEqual([1, 3, 4])
  expect(cart.saleList.map(({ itemID, lineNum, remark }) => [itemID, lineNum, remark])).toEqual([
    ['1', 1, '要礼袋'],
    ['2', 2, '要礼袋'],
    ['2', 3, undefined],
    ['2', 4, undefined],
  ])
  expect(cartProblem(cart.list, SALE, {})).toBeUndefined()
  const { list } = counted([SET, { ...WINE, invUnitQty: '' }])
  expect(cartProblem(list, SALE, {})).toBe('第3行商品"红酒"数量不能为0')
})

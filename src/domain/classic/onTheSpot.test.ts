/*
 * Builds the carts of a vehicle sale, runs them through `counted`, and checks what the customer
 * pays and which complaint is reported.
 */
import { expect, test } from 'vitest'
import { counted, type CartEntry } from './cart'
import { CLASSIC_KINDS } from './kinds'
import type { ClassicLine } from './line'
import { spotProblem, spotTotal } from './onTheSpot'

const BEER: ClassicLine = { itemID: '1', itemName: '啤酒', isLargess: 'Z', salUnitQty: 1, amt: 30 }
/**
 * Lists go to the tabs by position: sale, return, exchange, owed. A missing one gives an empty
 * cart.
 */
const carts = (...lists: CartEntry[][]) =>
  CLASSIC_KINDS.vehicleSale.map((kind, at) => ({ kind, sums: counted(lists[at] ?? []) }))

test('what comes back is taken off; what is exchanged or owed costs nothing', () => {
  const back = { ...BEER, amt: 45.5 }
  // 30 - 45.5; the other two carts are barter and are skipped.
  expect(spotTotal(carts([BEER], [back], [BEER], [BEER]))).toBe(-15.5)
})

const CAUSES = { isReturnReason: 'Y', enterpriseVersion: 102 }
// The price check reads the unit prices, which BEER lacks, so its `amt` of 30 does not help; a
// gift is not "Z" and passes.
test.each([
  ['nothing at all', carts(), {}, '无数据，请先加入购物车'],
  [
    'a line without a quantity',
    carts([BEER], [{ ...BEER, salUnitQty: '' }]),
    {},
    '退货中第1行商品"啤酒"数量不能为0',
  ],
  ['a return without a cause', carts([], [BEER]), CAUSES, '退货中第1行商品请选择退货原因'],
  ['goods without a price', carts([BEER]), { isAllowPriceIsZero: 'N' }, '销售中第1行商品"啤酒"价格不允许为0'],
  ['gifts', carts([{ ...BEER, isLargess: 'L' }]), { isAllowPriceIsZero: 'N' }, undefined],
])('what stands against handing over: %s', (_, parts, rights, problem) => {
  expect(spotProblem(parts, rights, { isPriceNeeded: true })).toBe(problem)
})

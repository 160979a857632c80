/*
 * Follows bill rows through `entriesOf` into cart entries and checks amounts, delivery and
 * materials from there. Materials are counted in a step of their own: after a change,
 * `withItsMaterials` gets the new entry together with the one before it, because a difference in
 * quantity is what makes it count again. Changing the number of sets with `setsOf` moves the
 * quantities of the members, and so their materials.
 */
import { expect, test } from 'vitest'
import { cartProblem, counted, isSet, type CartEntry, type PromotionSet } from './cart'
import { CLASSIC_KINDS } from './kinds'
import { settledLine, withOffer, withPrice, type ClassicLine } from './line'
import { withItsMaterials } from './materials'
import { entriesOf } from './saved'
import { setsOf } from './sets'

/**
 * 3 × 2.335 is 7.005, so the amounts below show the rounding to 7.01.
 */
const BEER = { itemID: '1', itemName: '啤酒', salUnitQty: 3, salUnitPrice: 2.335, midUnitQty: '' }

test('saved lines stand in a cart as they were sold', () => {
  const plan = { isLargess: 'C', planID: '9', planDesc: '买三送一', planTotalAmt: 10.5, groupCount: 3 }
  // The last row names a plan but has no `itemList`, and yields no entry.
  const [beer, set, ...others] = entriesOf([BEER, { ...plan, itemList: [BEER] }, { planID: '8' }])
  expect(beer).toMatchObject({ salUnitAmt: 7.01, midUnitAmt: 0, amt: 7.01 })
  expect(set).toMatchObject({ planID: '9', totalNum: 3, totalAmt: 10.5, amt: 31.5 })
  // `salUnitQtyOld` keeps the quantity of one set; three sets make 9.
  expect(set!.itemList).toMatchObject([{ salUnitQtyOld: 3, salUnitQty: 9 }])
  expect(others).toEqual([])
})

test('an order is delivered as it was ordered, unless less was noted; its sets count as delivered', () => {
  const plan = { isLargess: 'C', planID: '9', planDesc: '买三送一', planTotalAmt: 10.5, groupCount: 3 }
  const member = { ...BEER, salUnitQty: 2, salUnitPrice: 5.25 }
  const gift = { ...BEER, isLargess: 'L' }
  const rows = [BEER, { ...BEER, consignSalUnitQty: 1 }, { ...plan, itemList: [member] }, gift]
  const { list, amt, qty } = counted(entriesOf(rows, { isDelivery: true }))
  expect(list).toMatchObject([
    { isOldBill: true, salUnitQty: 3, consignSalUnitQty: 3, amt: 7.01 },
    { isOldBill: true, salUnitQty: 3, consignSalUnitQty: 1, amt: 2.34 },
    { isOldBill: true, totalNum: 3, consignTotalNum: 3, amt: 31.5 },
    { isOldBill: true, consignSalUnitQty: 3, amt: 0 },
  ])
  // 7.01 + 2.34 + 31.5 + 0, and 3 + 1 + 3×2 + 3 large units: the gift costs nothing but is
  // counted.
  expect([amt, qty]).toEqual([40.85, [13, 0, 0]])

  const fewer = setsOf(list[2] as PromotionSet, 1)
  expect(fewer).toMatchObject({ totalNum: 3, consignTotalNum: 1, amt: 10.5 })
  // The 6 that were ordered stay; what is handed over is one set of 2.
  expect(fewer.itemList).toMatchObject([{ salUnitQty: 6, consignSalUnitQty: 2 }])
})

test('what was ordered may stay behind, what the driver adds may not be nothing', () => {
  const [ordered] = entriesOf([BEER], { isDelivery: true })
  const left = settledLine({ ...(ordered as ClassicLine), consignSalUnitQty: 0 })
  // Differs from `left` in `isOldBill` alone, which decides whether an empty delivery is accepted.
  const added = { ...left, isOldBill: false }
  const problem = (...entries: CartEntry[]) =>
    cartProblem(counted(entries).list, CLASSIC_KINDS.salesOrder[0]!, {})
  expect(problem(left)).toBeUndefined()
  expect(problem(left, added)).toBe('第2行商品"啤酒"配送数量不能为0')
})

const CRATES = { materialID: '201', itemQty: 1, itemUnitName: 'sal', materialQty: 1 }
const cratesOf = (entry: CartEntry) =>
  (isSet(entry) ? entry.itemList : [entry]).map(({ materialDetail }) => materialDetail![0]!.materialNum)

test('crates follow the boxes, however these change; what was set by hand stays until then', () => {
  const beer: ClassicLine = { ...BEER, salUnitQty: 4, materialDetail: [CRATES] }
  const taken = withItsMaterials(beer) as ClassicLine
  const byHand = { ...taken, materialDetail: [{ ...taken.materialDetail![0]!, materialNum: 1 }] }
  // A new price leaves the quantities alone, so the 1 set by hand survives; the offer after it
  // brings 12 boxes and with them a new count.
  const repriced = withPrice(byHand, 'salUnitPrice', 3)
  const earlier = withOffer(repriced, { salUnitQty: 12, salUnitPrice: 75 })
  expect([taken, withItsMaterials(repriced, byHand)].flatMap(cratesOf)).toEqual([4, 1])
  expect(cratesOf(withItsMaterials(earlier, repriced))).toEqual([12])

  const set = withItsMaterials(setsOf({ planID: '9', planDesc: '', itemList: [beer] }, 1))
  // Members are compared with those at the same place in the former set: 4 boxes become 12.
  expect(cratesOf(withItsMaterials(setsOf(set as PromotionSet, 3), set))).toEqual([12])
})

test('an order is delivered with the crates that were promised, or with those of what is handed over', () => {
  const crates = { ...CRATES, materialNumRel: 6, materialNum: 1 }
  const beer = { ...BEER, salUnitQty: 6, materialDetail: [crates] }
  const plan = { isLargess: 'C', planID: '9', planDesc: '', groupCount: 3 }
  // Delivered as ordered, 6 of 6 or three sets of 2, the saved 1 stands; 4 of 6 is counted anew.
  const rows = [beer, { ...beer, consignSalUnitQty: 4 }, { ...plan, itemList: [{ ...beer, salUnitQty: 2 }] }]
  const [whole, short, sets] = entriesOf(rows, { isDelivery: true }).map((entry) => withItsMaterials(entry))
  expect([whole!, short!, sets!].flatMap(cratesOf)).toEqual([1, 4, 1])
  const fewer = setsOf(sets as PromotionSet, 2)
  const none = settledLine({ ...(whole as ClassicLine), consignSalUnitQty: 0 })
  // Both differ from a former quantity of 6: two sets of 2 bring 4 crates, a line left behind
  // brings none.
  expect([withItsMaterials(fewer, sets), withItsMaterials(none, whole)].flatMap(cratesOf)).toEqual([4, 0])
  // Nobody has ordered what the driver adds.
  const added = { ...beer, salUnitQty: '', consignSalUnitQty: 5, isDelivery: true, materialDetail: [CRATES] }
  expect(cratesOf(withItsMaterials(added))).toEqual([5])
})

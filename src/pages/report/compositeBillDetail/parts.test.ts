/*
 * Checks the totals and the unfolded promotion lines of a composite bill against hand-worked
 * figures.
 */
import { expect, test } from 'vitest'
import { linesOf, type SavedPart } from '@/business/compositeBill/savedBill'
import { totalsOf } from './parts'

const goods = (salUnitQty: number, invUnitQty = 0, price = 1) => ({
  itemID: '1',
  itemName: '可乐',
  billType: '',
  salUnitQty,
  invUnitQty: String(invUnitQty),
  salUnitPrice: price,
  invUnitPrice: 0.335,
})
const part = (billType: string, sumTotalAmt: number, itemList: SavedPart['itemList']): SavedPart => ({
  billNo: billType,
  billType,
  typeName: billType,
  sumTotalAmt,
  itemList,
})
/**
 * One line worth 3 × 10 + 1 × 0.335 = 30.335, within two groups at 40 each.
 */
const PLAN = {
  planID: '9',
  planDesc: '买一送一',
  planTotalAmt: '40',
  groupCount: 2,
  itemList: [goods(3, 1, 10)],
}

test('returns may outweigh sales, and promotions count as sold in any part', () => {
  const parts = [
    part('XSD', 40.1, [goods(2, 4.5)]),
    part('XST', 100, [goods(1), PLAN]),
    part('CHD', 0, [goods(0, 2)]),
  ]
  // Sold is 2大4.5小 from the first part plus the promotion's 3大1小, although that stands in the XST
  // part. The total is 40.1 − 100 without its sign.
  expect(totalsOf(parts)).toEqual({
    sold: 40.1,
    returned: 100,
    total: 59.9,
    counts: { sold: '5大5.5小', returned: '1大', exchanged: '2小', handedOver: '' },
  })
})

test('a promotion stands as in a cart', () => {
  const [plan] = linesOf(part('XSD', 80, [PLAN]))
  expect(plan).toMatchObject({ billType: 'XSD', totalAmt: 40, qty: 2 })
  // The amount rounds to 30.34; the old quantities are those of one group: 3 / 2 and 1 / 2.
  expect(plan!.itemList).toMatchObject([{ amt: 30.34, salUnitQtyOld: 1.5, invUnitQtyOld: 0.5 }])
})

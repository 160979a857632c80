/*
 * Checks how a delivered order becomes a receipt. Rows made by hand go through receivedRows, some
 * are then changed as a user would change them, and the result is summed or turned into what the
 * settlement takes over. The helpers at the top hold figures that several tests share, so a new
 * price or quantity there shifts many expected sums. Nothing is mocked: the rounding and material
 * rules of the domain modules run too.
 */
import { expect, test } from 'vitest'
import type { DeliveredOrder } from '@/api/orderReceipts'
import {
  isBeyondLeft,
  MOVE_KINDS,
  movedPlan,
  withQty,
  type MovedLine,
  type MovedPlan,
} from '@/domain/bill/movedLine'
import type { Recycling } from '@/domain/lineMaterials'
import {
  directReceipt,
  hasMaterials,
  receiptToSettle,
  receiptTotals,
  receivedRows,
  withItsMaterials,
  type Signing,
} from './receipt'

/**
 * The quantity on the bill and the one that left the warehouse differ by default, so a result
 * shows which was read. The itemID marks a row as goods; a row with a planID and no itemID is a
 * promotion.
 */
const line = (billPromotionType: string, invUnitPrice: number, left: number, onBill = 1) => ({
  itemID: billPromotionType,
  billPromotionType,
  invUnitName: '瓶',
  invUnitPrice,
  invUnitQty: onBill,
  outWarehouseInvQty: left,
})
/**
 * Three sets at 20 come to 60, and so do 10 bottles at 6. Since 10 can't be divided evenly by 3,
 * going by sets would show any rounding loss.
 */
const plan = {
  planID: '9',
  planDesc: '三组',
  planTotalAmt: '20',
  outGroupCount: 3,
  detail: [line('XS', 6, 10)],
}
const orderOf = (...rows: object[]) =>
  ({
    id: '1',
    customerID: '7',
    discountAmt: 5,
    itemDetail: [{ itemDetail: rows }],
  }) as unknown as DeliveredOrder
const id = { billNo: 'FX1', billType: 'FX' }
/**
 * The signing is spread after the default id, so a test can put in another kind of bill.
 */
const toSettle = (signing: Omit<Signing, 'id'> & Partial<Signing>) =>
  receiptToSettle({ id, ...signing }, { billDate: '2026-05-01', salesmanID: '3' })

test('what has left the warehouse is signed for, and what comes back is as on the bill', () => {
  const rows = receivedRows(orderOf(line('XS', 10, 4, 5), line('XT', 15, 0, 2), line('XH', 9, 3), plan))
  expect(rows.map((row) => ('invUnitQty' in row ? row.invUnitQty : row.qty))).toEqual([4, 2, 3, 3])
  // Sold goods are 4 × 10 = 40, the sets 3 × 20 = 60, and 2 × 15 = 30 comes back: 40 + 60 − 30 =
  // 70. The XH row counts for nothing here.
  expect(receiptTotals(rows, 'FX')).toEqual({
    totalAmtAll: 70,
    totalAmtAllSum: 70,
    materialAmtAll: 0,
    totalAmt: 70,
  })
})

test('sets that are refused and taken again are whole, also where they hold no even part', () => {
  const [row] = receivedRows(orderOf(plan)) as [MovedPlan]
  const none = movedPlan(row, MOVE_KINDS.FX!, false)
  expect([none.qty, none.detail[0]!.invUnitQty]).toEqual([0, 0])
  const all = movedPlan(none, MOVE_KINDS.FX!, true)
  expect([all.qty, all.detail[0]!.invUnitQty, all.detail[0]!.totalAmt]).toEqual([3, 10, 60])
})

test('a refusal leaves the receipt as it was for the next try', () => {
  const order = orderOf(plan, line('XS', 10, 4))
  const rows = receivedRows(order)
  const refused = toSettle({ order, rows, isRejection: true })
  expect(refused).toMatchObject({ isRejection: true, totalAmt: 0, totalAmtAll: 0 })
  expect(
    refused.itemList.map(({ consignInvUnitQty, signTotalAmt }) => consignInvUnitQty + signTotalAmt),
  ).toEqual([0, 0])
  // The same rows are used again after the refusal, so this fails if refusing had changed them: 60
  // for the sets and 4 × 10 for the goods.
  expect(toSettle({ order, rows, isRejection: false })).toMatchObject({
    totalAmt: 100,
    itemList: [
      { lineNum: 1, planID: '9', groupCount: 3, consignInvUnitQty: 10 },
      { lineNum: 2, consignInvUnitQty: 4, invSignPrice: 10, signTotalAmt: 40 },
    ],
  })
})

test('what was left off a sale is not kept back from a customer who only gives back', () => {
  const order = orderOf(line('XS', 10, 4), line('XT', 15, 0, 2))
  const [sold, back] = receivedRows(order) as [MovedLine, MovedLine]
  const nothing = withQty(sold, { invUnitQty: 0 }, MOVE_KINDS.FX!)
  // With the sale, 40 − 30 leaves the customer paying, as the order did at first, and the 5 stays.
  // Without it the sum is −30, the direction has turned, and the discount becomes 0.
  const discounts = [sold, nothing].map(
    (taken) => toSettle({ order, rows: [taken, back], isRejection: false }).discountAmt,
  )
  expect(discounts).toEqual([5, 0])
})

test('no more owed goods are signed for than have left the warehouse', () => {
  const order = orderOf(line('DH', 1, 4))
  const [row] = receivedRows(order) as [MovedLine]
  const { DH, FX } = MOVE_KINDS
  expect([4, 5].map((invUnitQty) => isBeyondLeft(withQty(row, { invUnitQty }, DH!), DH!))).toEqual([
    false,
    true,
  ])
  // The limit belongs to the kind of bill: the same 5 that is too much under DH passes under FX.
  expect(isBeyondLeft(withQty(row, { invUnitQty: 5 }, FX!), FX!)).toBe(false)
  const receipt = directReceipt({ id: { ...id, billType: 'DH' }, order, rows: [row], isRejection: false }, '')
  expect(receipt).toMatchObject({ totalAmt: 4, itemList: [{ lineNum: 1, consignInvUnitQty: 4 }] })
})

test('goods that were paid for before cost nothing at the door', () => {
  const order = orderOf(line('DH', 10, 4))
  const signing = { id: { ...id, billType: 'DH' }, order, rows: receivedRows(order), isRejection: false }
  // Only an FX bill is due at the door, so the head says 0 while the line keeps its worth of 4 ×
  // 10.
  expect(toSettle(signing)).toMatchObject({
    totalAmt: 0,
    itemList: [{ consignInvUnitQty: 4, invSignPrice: 10, signTotalAmt: 40 }],
  })
})

/** A crate for each large unit against a deposit, and a box that is in the price. */
const rule = { itemQty: 1, itemUnitName: 'inv', materialQty: 1 }
const beer = (billPromotionType: string, left: number) => ({
  ...line(billPromotionType, 75, left, left),
  materialDetail: [
    { ...rule, materialID: '201', materialAttribute: 'MaterialAttribute_B', investRecoverPrice: 20 },
    { ...rule, materialID: '101', materialAttribute: 'MaterialAttribute_A', investRecoverPrice: 3 },
  ],
})
const emptiesBack: Recycling = { convertType: 'ConvertType_C', totalAmt: 80, customerID: '6' }

test('crates go with what is signed for, and empties into the vehicle', () => {
  const houses = { warehouseID: '1', warehouseName: '总仓', vehicleID: '5', vehicleName: '货车' }
  const order = { ...orderOf(plan, beer('XS', 6), beer('XT', 2), beer('XH', 1)), ...houses }
  const [sets, sold, ...others] = receivedRows(order, true) as [MovedPlan, MovedLine, ...MovedLine[]]
  // Taking 5 of the 6 boxes counts their materials anew: 5 crates at 20 make 100, the stand adds
  // 150 and the empties take off 80, which leaves 170. The goods are 60 + 375 − 150 = 285.
  const taken = withItsMaterials(withQty(sold, { invUnitQty: 5 }, MOVE_KINDS.FX!), sold)
  const stand = { materialID: '401', materialNum: 1, totalAmt: 150, invQty: 1 }
  const rows = [
    { ...sets, detail: [{ ...sets.detail[0]!, materialDetail: [stand] }] },
    { ...taken, recoveryInfoList: [emptiesBack] },
    ...others,
  ]
  // 60 for the sets, 5 boxes and 2 back; crates and the stand less the empties.
  expect(receiptTotals(rows, 'FX')).toEqual({
    totalAmtAll: 285,
    materialAmtAll: 170,
    totalAmtAllSum: 455,
    totalAmt: 285,
  })
  const receipt = toSettle({ order, rows, isRejection: false })
  expect(receipt).toMatchObject({
    materialPutList: [{ warehouseID: '1', customerID: '7', totalAmt: 250, invQty: 6, salesmanID: '3' }],
    materialRecoveryList: [{ warehouseID: '5', customerID: '7', lineNumber: 2, queryType: 'B' }],
  })
  expect(receipt.itemList.map(({ materialDetail }) => materialDetail!.length)).toEqual([0, 1, 0, 0])

  expect(hasMaterials(rows)).toBe(true)
  // A refusal empties both lists and the materials on each line, though the rows passed in still
  // hold them.
  const refused = toSettle({ order, rows, isRejection: true })
  expect(refused).toMatchObject({ materialPutList: [], materialRecoveryList: [], materialAmtAll: 0 })
  expect(
    refused.itemList.flatMap(({ materialDetail, recoveryInfoList = [] }) => [
      materialDetail,
      recoveryInfoList,
    ]),
  ).toEqual(rows.flatMap(() => [[], []]))
  // Who refuses the sets alone doesn't keep their stand.
  expect(hasMaterials([movedPlan(rows[0] as MovedPlan, MOVE_KINDS.FX!, false), ...others])).toBe(false)
})

test('a new price leaves materials that were set by hand', () => {
  const [sold] = receivedRows(orderOf(beer('XS', 6)), true) as [MovedLine]
  const byHand = { ...sold, materialDetail: [{ ...sold.materialDetail![0]!, materialNum: 4 }] }
  // The count was set to 4 by hand. A new price keeps it, but a new quantity of 5 replaces it with
  // the 5 that the rule gives.
  const countAfter = (change: Partial<MovedLine>) =>
    (withItsMaterials({ ...byHand, ...change }, byHand) as MovedLine).materialDetail![0]!.materialNum
  expect([countAfter({ invUnitPrice: 70 }), countAfter({ invUnitQty: 5 })]).toEqual([4, 5])
})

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
import { directReceipt, receiptToSettle, receiptTotals, receivedRows } from './receipt'

const line = (billPromotionType: string, invUnitPrice: number, left: number, onBill = 1) => ({
  itemID: billPromotionType,
  billPromotionType,
  invUnitName: '瓶',
  invUnitPrice,
  invUnitQty: onBill,
  outWarehouseInvQty: left,
})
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

test('what has left the warehouse is signed for, and what comes back is as on the bill', () => {
  const rows = receivedRows(orderOf(line('XS', 10, 4, 5), line('XT', 15, 0, 2), line('XH', 9, 3), plan))
  expect(rows.map((row) => ('invUnitQty' in row ? row.invUnitQty : row.qty))).toEqual([4, 2, 3, 3])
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
  const refused = receiptToSettle({ id, order, rows, isRejection: true })
  expect(refused).toMatchObject({ isRejection: true, totalAmt: 0, totalAmtAll: 0 })
  expect(
    refused.itemList.map(({ consignInvUnitQty, signTotalAmt }) => consignInvUnitQty + signTotalAmt),
  ).toEqual([0, 0])
  expect(receiptToSettle({ id, order, rows, isRejection: false })).toMatchObject({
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
  const discounts = [sold, nothing].map(
    (taken) => receiptToSettle({ id, order, rows: [taken, back], isRejection: false }).discountAmt,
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
  expect(isBeyondLeft(withQty(row, { invUnitQty: 5 }, FX!), FX!)).toBe(false)
  const receipt = directReceipt({ id: { ...id, billType: 'DH' }, order, rows: [row], isRejection: false }, '')
  expect(receipt).toMatchObject({ totalAmt: 4, itemList: [{ lineNum: 1, consignInvUnitQty: 4 }] })
})

test('goods that were paid for before cost nothing at the door', () => {
  const order = orderOf(line('DH', 10, 4))
  const signing = { id: { ...id, billType: 'DH' }, order, rows: receivedRows(order), isRejection: false }
  expect(receiptToSettle(signing)).toMatchObject({
    totalAmt: 0,
    itemList: [{ consignInvUnitQty: 4, invSignPrice: 10, signTotalAmt: 40 }],
  })
})

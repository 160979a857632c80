/*
 * Follows one bill, with a loose line and a promotion, from the rows that the keeper begins with
 * to the rows that are sent. It compares cases, bottles and sets, in that order, for untouched
 * rows, typed rows and rows taken as on the bill.
 */
import { expect, test } from 'vitest'
import type { WarehouseBillDetail } from '@/api/warehouseBills'
import { movedPlan, withQty, type MovedLine, type MovedPlan } from '@/domain/bill/movedLine'
import { OUTBOUND } from './kinds'
import { rowsOnBill, sentRows, waitingRows } from './rows'

const units = { salUnitName: '箱', invUnitName: '瓶', salUnitConversion: 12 }
/** 3 sets of 5 bottles are a case of 12 and 3 bottles: no even part of that is in a set. */
const bill = {
  detail: [
    { itemID: '1', ...units, sourceSalUnitQty: 5, salUnitQty: 5 },
    {
      planID: '9',
      planDesc: '三组',
      groupCount: 3,
      planTotalAmt: 20,
      detail: [{ itemID: '2', ...units, salUnitQty: 1, invUnitQty: 3 }],
    },
  ],
} as unknown as WarehouseBillDetail
const { move } = OUTBOUND
const numbers = (rows: object[]) =>
  (rows as Record<string, unknown>[]).map((row) => [
    row.outWarehouseSalNumber,
    row.outWarehouseInvNumber,
    row.groupCount,
  ])

test('whole sets leave as they were counted, whatever was typed before', () => {
  const rows = waitingRows(bill)
  const whole = [
    [5, 0, undefined],
    [1, 3, 3],
  ]
  expect(numbers(sentRows(rows, false))).toEqual(whole)

  // The loose line goes down to 4 cases, and the promotion doesn't move at all.
  const typed = [
    withQty(rows[0] as MovedLine, { salUnitQty: 4 }, move),
    movedPlan(rows[1] as MovedPlan, move, false),
  ]
  expect(numbers(sentRows(typed, false))).toEqual([
    [4, 0, undefined],
    [0, 0, 0],
  ])
  // `true` passes over both changes: the line takes its 5 from `sourceSalUnitQty`, the promotion
  // its goods from `whole`.
  expect(numbers(sentRows(typed, true))).toEqual(whole)
  expect(numbers(sentRows(rowsOnBill(bill), false))).toEqual(whole)
})

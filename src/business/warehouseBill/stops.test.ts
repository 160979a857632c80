/*
 * Checks the order of customers and bills on a vehicle's list, and the totals of a load.
 */
import { expect, test } from 'vitest'
import type { WarehouseBill } from '@/api/warehouseBills'
import { billNosOf, loadOf, stopsOf, withoutBill, withStops } from './stops'

/** "B1": the first bill of customer B. */
const bills = (numbers: string) =>
  numbers.split(' ').map((billNo) => ({ billNo, customerID: billNo[0] }) as WarehouseBill)

test('customers keep their places while bills are added and taken off', () => {
  const first = stopsOf(bills('B1 A1 B2'))
  expect(billNosOf(first)).toEqual(['B1', 'B2', 'A1'])
  // A2 joins its customer in the middle; only C, who is new, goes to the end.
  const more = withStops(first, stopsOf(bills('C1 A2')))
  expect(billNosOf(more)).toEqual(['B1', 'B2', 'A1', 'A2', 'C1'])
  // B still has B2 and stays, C leaves with his only bill.
  expect(withoutBill(withoutBill(more, 'B1'), 'C1').map(({ value }) => value)).toEqual(['B', 'A'])
})

// Quantities may come as text, and 0.1 + 0.2 must give exactly 0.3, which plain addition doesn't.
test.each([
  [
    [
      { billSalQty: 2, weight: 0.1 },
      { billInvQty: '3', weight: 0.2 },
    ],
    '2大3小',
    0.3,
  ],
  [[{ billSalQty: 0 }], '', 0],
])('%j come to "%s" and %skg', (rows, billQtyStr, weight) => {
  expect(loadOf(rows)).toEqual({ billQtyStr, weight, volume: 0 })
})

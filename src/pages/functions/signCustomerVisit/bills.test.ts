/*
 * Checks which bill a shop goes on with when a visit begins, and whether it still has something
 * unsent. Each case lays an open bill and the drafts of the shops into storage, calls the function
 * and reads storage again. The number of the current visit, DXD2, tells this visit's bills from
 * older ones.
 */
import { beforeEach, expect, test } from 'vitest'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { COMPOSITE, hasUnsentLines, takeBill, VISIT_ORDER } from './bills'

const HERE = { id: '7', customerName: '好邻居' }
const lines = (itemID: string) => ({ saleItemList: [{ itemID }] })

beforeEach(() => {
  removeStored(COMPOSITE.record, COMPOSITE.drafts)
  writeStored('order', { customerID: '7', userID: '1002' })
  writeStored('shopSalesBillNo', { billNo: 'DXD2', customerID: '7' })
})

// The draft bears DXD1 from an earlier visit and is renumbered. In the second case the open bill
// is the shop's own, though its id is a number, and first becomes a draft that is then taken up.
// In the third it belongs to shop 8, so shop 7 starts without lines.
test.each([
  ['its draft', {}, { 7: { customerID: '7', vehicleNo: 'DXD1', ...lines('a') } }, [{ itemID: 'a' }]],
  ['what a killed app left of it', { customerID: 7, ...lines('b') }, {}, [{ itemID: 'b' }]],
  ['a new bill', { customerID: '8', ...lines('c') }, {}, []],
])('a shop goes on with %s, under the number of this visit', (_, last, drafts, saleItemList) => {
  writeStored(COMPOSITE.record, last)
  writeStored(COMPOSITE.drafts, drafts)
  takeBill(HERE, COMPOSITE)
  expect(readStored(COMPOSITE.record)).toMatchObject({ customerID: '7', vehicleNo: 'DXD2', saleItemList })
})

test("another shop's bill becomes its draft before this one begins", () => {
  const other = { customerID: '8', ...lines('c') }
  writeStored(COMPOSITE.record, other)
  takeBill(HERE, COMPOSITE)
  expect(readStored(COMPOSITE.drafts)).toMatchObject({ 8: other })
})

// With a `billNo` and the same shop the bill is left untouched and keeps DXD1. At another shop the
// saved order is dropped, and `former`, the bill begun before the change, is put among the drafts
// of shop 8.
test.each([
  ['at its shop', '7', { billNo: 'FX1', shopSalesBillNo: 'DXD1', saleItemList: [{ itemID: 'saved' }] }],
  ['but not at another one', '8', { shopSalesBillNo: 'DXD2', saleItemList: [] }],
])('a saved order that was being changed goes on %s', (_, customerID, expected) => {
  const former = { customerID: '8', ...lines('begun') }
  const edit = { customerID, billNo: 'FX1', shopSalesBillNo: 'DXD1', former, ...lines('saved') }
  writeStored(VISIT_ORDER.record, edit)
  writeStored(VISIT_ORDER.drafts, {})
  takeBill(HERE, VISIT_ORDER)
  expect(readStored(VISIT_ORDER.record)).toMatchObject({ customerID: '7', ...expected })
  if (customerID !== '7') expect(readStored(VISIT_ORDER.drafts)).toMatchObject({ 8: former })
})

// An open bill of this shop counts whatever its number. If the open one is another shop's, the
// draft counts only under this visit's number: DXD2 does, DXD1 does not.
test.each([
  ['as the open one', { customerID: 7, ...lines('a') }, {}, true],
  ['under a copy for somebody else', { customerID: '8' }, { vehicleNo: 'DXD2', ...lines('a') }, true],
  ['from another visit', { customerID: '8' }, { vehicleNo: 'DXD1', ...lines('a') }, false],
  ['without lines', { customerID: '7' }, {}, false],
])('whether a shop has an unsent bill: %s', (_, open, draft, expected) => {
  writeStored(COMPOSITE.record, open)
  writeStored(COMPOSITE.drafts, { 7: draft })
  expect(hasUnsentLines(HERE)).toBe(expected)
})

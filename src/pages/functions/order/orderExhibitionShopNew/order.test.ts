/*
 * Checks the body that `orderBody` makes from a cart, the stored head and the user's notes: which
 * visit it is filed under, and which type it carries.
 */
import { expect, test } from 'vitest'
import { counted } from '@/domain/classic/cart'
import { writeStored } from '@/platform/storage'
import { orderBody } from './order'

const CART = counted([{ itemID: '1', itemName: '啤酒', salUnitQty: 2, amt: 60 }])
const NOTES = { payType: 'A', remark: '' } as const

// `order` 0 counts as begun on the visit and "1" as not. In the last case the stored number
// belongs to customer 7, so customer 8 gets none.
test.each([
  ['begun on the visit', { order: 0 }, '7', 'DXD1'],
  ['begun on the work-bench', { order: '1' }, '7', ''],
  ['of another shop than the visit', {}, '8', ''],
])('an order %s is filed accordingly', (_, head, customerID, visit) => {
  writeStored('shopSalesBillNo', { billNo: 'DXD1', customerID: 7 })
  writeStored('wareHouse', { customerID, customerName: '好邻居', ...head })
  const body = orderBody(CART, { customerID, warehouseID: '401', billType: 'XSY' }, NOTES)
  expect(body).toMatchObject({ shopSalesBillNo: visit, billType: 'A', billBackType: 'A', billSalQty: 2 })
  expect(JSON.parse(body.itemList)).toEqual(CART.saleList)
})

test('what comes back has no type of its own, and owed goods have theirs', () => {
  const body = (billType: string) => orderBody(CART, { customerID: '7', billType }, NOTES)
  // The field must be missing altogether, not merely empty.
  expect(body('XTY')).not.toHaveProperty('billType')
  expect(body('HDD')).toMatchObject({ billType: 'B' })
})

/*
 * Checks the two records behind a visit: 'order', with the chosen shop and the visit's details,
 * and 'shopSalesBillNo', with the open visit's number and its customer. Each test brings them into
 * a state through the exported functions or by writing storage directly, then reads them back.
 * Storage isn't cleared between tests, so each sets up what it relies on.
 */
import { expect, test } from 'vitest'
import { readStored, writeStored } from '@/platform/storage'
import {
  chooseShop,
  noVisitFound,
  readVisit,
  readVisitNumber,
  resumeVisit,
  shopRead,
  visitBegun,
  visitEnded,
  visitFound,
} from './visit'

const VISIT = { billNo: 'CXD1', customerID: '7', customerName: '好邻居', userID: '1002' }

test.each([
  ['stay with their user, however the server writes his id', 1002, { list: [1] }],
  ['of another user are not for this one', '1003', undefined],
])("the vehicle's carts %s", (_, userID, left) => {
  writeStored('order', { userID, warehouseID: '451' })
  writeStored('sale', { list: [1] })
  resumeVisit(VISIT)
  expect(readStored('sale')).toEqual(left)
  // The warehouse survives in both rows, since resumeVisit merges its fields into the order and
  // removes just the carts.
  expect(readVisit()).toMatchObject({ customerID: '7', vehicleNo: 'CXD1', warehouseID: '451' })
})

test.each([
  ["the visit's own photos go", 7, undefined],
  ["another shop's photos stay", '8', { customerID: '8' }],
])('after signing out %s', (_, customerID, left) => {
  writeStored('userInfo', { id: '1002' })
  writeStored('displayPhotoList', { customerID })
  resumeVisit(VISIT)
  // The shop of the photos is compared with that of the visit, so this has to happen before the
  // order is reduced to the user's id.
  visitEnded()
  expect(readStored('displayPhotoList')).toEqual(left)
  expect(readStored('order')).toEqual({ userID: '1002' })
})

test('a shop that was renamed is called so on the bills of its visit', () => {
  chooseShop({ id: '7', customerName: '旧名' })
  // Shop 8 isn't the chosen one, so its name must not land on the visit to shop 7.
  shopRead({ id: '8', customerName: '别家' })
  expect(readVisit().customerName).toBe('旧名')
  shopRead({ id: '7', customerName: '新名' })
  expect(readVisit().customerName).toBe('新名')
})

test('goods are sold where the open visit began, also when that was on another phone', () => {
  resumeVisit({ ...VISIT, singeLongitude: 118.08, singeLatitude: 24.48 })
  const next = { billNo: 'CXD2', singeLongitude: 118.2, singeLatitude: 24.7 }
  visitFound({ ...VISIT, ...next })
  const { billNo: vehicleNo, ...point } = next
  expect(readVisit()).toMatchObject({ vehicleNo, ...point })
})

const OTHER = { id: '8', customerName: '惠民批发部' }
// Each row gives a change made after the visit to shop 7 was resumed, then the number expected for
// customer 7 and for customer 8. An undefined customer never gets one.
test.each([
  ['while it is open', () => {}, 'CXD1', undefined],
  ['while another shop is looked at', () => chooseShop(OTHER), 'CXD1', undefined],
  [
    'once the shop is chosen again',
    () => (chooseShop(OTHER), chooseShop({ ...OTHER, id: '7' })),
    'CXD1',
    undefined,
  ],
  ['not once it has ended', visitEnded, undefined, undefined],
  ['not once it has ended on another phone', noVisitFound, undefined, undefined],
  [
    'not once the next one has begun',
    () => (visitEnded(), chooseShop(OTHER), visitBegun({ vehicleNo: 'CXD2', userID: '1002' }, '8')),
    undefined,
    'CXD2',
  ],
  [
    'not when an older version has noted it, which did not say whose it is',
    () => writeStored('shopSalesBillNo', { billNo: 'CXD1' }),
    undefined,
    undefined,
  ],
])("a customer's bill goes under his visit %s", (_, change, here, there) => {
  resumeVisit(VISIT)
  change()
  expect([readVisitNumber(7), readVisitNumber('8'), readVisitNumber(undefined)]).toEqual([
    here,
    there,
    undefined,
  ])
  const { customerID, vehicleNo } = readVisit()
  // Looking at shop 8 leaves CXD1 in the stored order, yet readVisit has to leave it out, because
  // the number belongs to customer 7. Otherwise a bill for 8 would be filed under the visit to 7.
  expect(vehicleNo).toBe(readVisitNumber(customerID))
})

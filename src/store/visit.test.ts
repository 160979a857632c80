import { expect, test } from 'vitest'
import { readStored, writeStored } from '@/platform/storage'
import { readVisit, resumeVisit, visitEnded, visitFound } from './visit'

const VISIT = { billNo: 'CXD1', customerID: '7', customerName: '好邻居', userID: '1002' }

test.each([
  ['stay with their user, however the server writes his id', 1002, { list: [1] }],
  ['of another user are not for this one', '1003', undefined],
])("the vehicle's carts %s", (_, userID, left) => {
  writeStored('order', { userID, warehouseID: '451' })
  writeStored('sale', { list: [1] })
  resumeVisit(VISIT)
  expect(readStored('sale')).toEqual(left)
  expect(readVisit()).toMatchObject({ customerID: '7', vehicleNo: 'CXD1', warehouseID: '451' })
})

test.each([
  ["the visit's own photos go", 7, undefined],
  ["another shop's photos stay", '8', { customerID: '8' }],
])('after signing out %s', (_, customerID, left) => {
  writeStored('userInfo', { id: '1002' })
  writeStored('displayPhotoList', { customerID })
  resumeVisit(VISIT)
  visitEnded()
  expect(readStored('displayPhotoList')).toEqual(left)
  expect(readStored('order')).toEqual({ userID: '1002' })
})

test('goods are sold where the open visit began, also when that was on another phone', () => {
  resumeVisit({ ...VISIT, singeLongitude: 118.08, singeLatitude: 24.48 })
  const next = { billNo: 'CXD2', singeLongitude: 118.2, singeLatitude: 24.7 }
  visitFound({ ...VISIT, ...next })
  const { billNo: vehicleNo, ...point } = next
  expect(readVisit()).toMatchObject({ vehicleNo, ...point })
})

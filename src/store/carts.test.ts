/*
 * Checks that the current draft in `dataInfo` and the stored records change separately, unless a
 * call joins them. Both outlast a test, and clearCartData leaves the storage alone, so both are
 * emptied before each one.
 */
import { beforeEach, expect, test } from 'vitest'
import { readStored, removeStored } from '@/platform/storage'
import { clearCartData, dataInfo, getCartData, getCartDataByID, setCartData, setCartDataByID } from './carts'

beforeEach(() => {
  removeStored('entryInfo', 'purchaseAllInfo')
  clearCartData()
})

test('a draft is changed in place, stored, and found again', () => {
  setCartData({ desc: 'entryInfo', data: { remark: 'a' }, isSet: true })
  Object.assign(dataInfo.value, { remark: 'b' })
  // The change in place hasn't reached the storage: it gets there only when the draft is set
  // again.
  expect(readStored('entryInfo')).toEqual({ remark: 'a' })
  setCartData({ desc: 'entryInfo', data: dataInfo.value })
  clearCartData()
  expect(dataInfo.value).toEqual({})
  getCartData({ desc: 'entryInfo' })
  expect(dataInfo.value).toEqual({ remark: 'b' })
  getCartData({ desc: 'inStoreEntry' })
  expect(dataInfo.value).toEqual({})
})

test('without isSet the current draft stays', () => {
  setCartData({ desc: 'entryInfo', data: { remark: 'a' } })
  setCartDataByID({ desc: 'purchaseAllInfo', id: 12, data: { remark: 'a' } })
  expect(dataInfo.value).toEqual({})
})

test('each supplier has his own draft, by number or text', () => {
  const desc = 'purchaseAllInfo'
  setCartDataByID({ desc, id: 7, data: { of: 7 }, isSet: true })
  setCartDataByID({ desc, id: 12, data: { of: 12 }, isSet: true })
  // An id that is falsy returns before anything is written, and `isSet` is then ignored too, so
  // the draft of 12 stays current.
  for (const id of [0, '', undefined]) setCartDataByID({ desc, id, data: { of: 'no one' }, isSet: true })
  expect(dataInfo.value).toEqual({ of: 12 })
  expect(readStored(desc)).toEqual({ 7: { of: 7 }, 12: { of: 12 } })

  // Record keys are text, so what was stored under the number 7 is found by '7'.
  getCartDataByID({ desc, id: '7' })
  expect(dataInfo.value).toEqual({ of: 7 })
  getCartDataByID({ desc })
  expect(dataInfo.value).toEqual({})
})

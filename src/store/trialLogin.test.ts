/*
 * Follows one phone through a formal user, two trial logins in a row and the formal user's
 * automatic login. The first trial puts his drafts and loginInfo aside, the second must not
 * overwrite them with the first trial's, and his own login brings them back and drops what the
 * trials began. Each stage works on the storage the stage before has left, so their order matters.
 */
import { expect, test, vi } from 'vitest'
import { registerTrial } from '@/api/accounts'
import { fetchPower } from '@/api/enterprise'
import { login as askToLogIn } from '@/api/session'
import { writeSecret } from '@/platform/secrets'
import { readStored, writeStored } from '@/platform/storage'
import { switchTab } from '@/runtime/navigation'
import { tabBar } from '@/runtime/tabBar'
import { writeDraft } from './drafts'
import { handleAutoLogin, signInForTrial } from './session'

vi.mock('@/api/accounts')
vi.mock('@/api/enterprise')
vi.mock('@/api/session')
vi.mock('@/platform/secrets')
vi.mock('@/runtime/navigation')

test('while a trial user has the phone, all of the former user waits for his next login', async () => {
  vi.useFakeTimers()
  const drafts = { entryInfo: { customerID: 7, saleItemList: [1] }, purchaseAllInfo: { 9: {} } }
  for (const [key, value] of Object.entries(drafts)) writeStored(key, value)
  writeDraft('displayPhotoList', ['photo'], 'untilLogout')
  const loginInfo = { time: Date.now(), uuid: 'his' }
  writeStored('loginInfo', loginInfo)
  const former = {
    previousUser: { id: 'former' },
    mallInfo: { enterprisecode: 'M1' },
  }
  for (const [key, value] of Object.entries(former)) writeStored(key, value)
  writeStored('power', { isOpenOrderDelivery: 'Y' })
  const user = { id: 'trial', userName: '体验', accountName: '139', enterpriseCode: '', enterpriseName: '' }
  vi.mocked(registerTrial).mockResolvedValue({
    ...user,
    userTypeCode: '004',
    uuid: 'u',
    mallPassword: 'secret',
  })
  // Stays in force to the end of the test. signInForTrial ignores the failure, and the former
  // user's settings must be gone all the same.
  vi.mocked(fetchPower).mockRejectedValue(new Error('no network'))
  tabBar.hidden.add(5)

  const login = signInForTrial('13900000000', '123456')
  // The home opens after a pause of 1500 ms: nothing at 1499, and the one millisecond below
  // completes it.
  await vi.advanceTimersByTimeAsync(1499)
  expect(switchTab).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  await login

  for (const [key, value] of Object.entries(former)) expect(readStored(key)).toEqual(value)
  expect(writeSecret).not.toHaveBeenCalled()
  expect(readStored('userInfo')).toEqual({ ...user, userTypeCode: '004', uuid: 'u' })
  expect(readStored('power')).toBeUndefined()
  expect([...tabBar.hidden]).toEqual([6])
  expect(switchTab).toHaveBeenCalledExactlyOnceWith('/pages/index/index')

  const left = () => [...Object.keys(drafts), 'displayPhotoList'].map((key) => readStored(key))
  const begin = () => writeStored('entryInfo', { customerID: 8, saleItemList: ['trial'] })
  expect(left()).toEqual([undefined, undefined, undefined])
  begin()
  // This time the phone is already lent, so the trial's drafts are dropped and the record of the
  // former user's loginInfo stays as it is.
  const next = signInForTrial('13900000001', '123456')
  await vi.runAllTimersAsync()
  await next
  expect(left()).toEqual([undefined, undefined, undefined])
  vi.useRealTimers()

  begin()
  writeStored('purchaseReturnAllInfo', { 9: {} })
  vi.mocked(askToLogIn).mockResolvedValue({ code: 0, data: { ...user, id: 'former', userTypeCode: '004' } })
  // The settings fail here as well and the login ends in the catch of handleAutoLogin, but by then
  // keepUser has given the drafts back.
  await handleAutoLogin({ userName: 'former', password: 'pw', isLogin: true })
  expect(left()).toEqual([...Object.values(drafts), ['photo']])
  expect(readStored('purchaseReturnAllInfo')).toBeUndefined()
  // Put back from the lent record before the age is checked, so his own login counts and not the
  // trial's.
  expect(readStored('loginInfo')).toEqual(loginInfo)
})

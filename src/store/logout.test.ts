/*
 * Runs the real logout and session code over stored keys, while the HTTP layer, navigation and the
 * secret store are mocked. One test fills storage and compares what survives a logout. Another
 * lets a settings request overlap the logout, and the last follows the remembered login through
 * it.
 */
import { expect, test, vi } from 'vitest'
import { sendHttp, type HttpAnswer } from '@/platform/http'
import { readSecret, removeSecret, writeSecret } from '@/platform/secrets'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { reLaunch } from '@/runtime/navigation'
import { logout } from './logout'
import { getPower } from './session'

vi.mock('@/platform/http')
vi.mock('@/platform/network', () => ({ networkType: async () => 'wifi' }))
vi.mock('@/runtime/navigation')
vi.mock('@/platform/secrets', () => {
  const kept = new Map<string, unknown>()
  return {
    readSecret: async (key: string) => kept.get(key),
    writeSecret: async (key: string, value: unknown) => void kept.set(key, value),
    removeSecret: async (key: string) => void kept.delete(key),
  }
})

const SESSION = 'shiro userInfo mallInfo userTypeCode power loginSuccess loginInfo'
const VISIT = 'order waitingOrder displayPhotoList visitRatingList sale reject still exchange'
const DRAFTS = 'entryInfo inStoreEntry invInfo allocateInfo promotionInfo inStorePromotion'
const STAYING =
  'previousUser agreeProtocol adBroadcastDate update shopSalesBillNo menuID isSaleReport orderList billList ' +
  'cartList storeList allocationList wareHouse inStoreBillInfo inStorePromotionInfo inStoreCarInfo poster'

test('logging out removes the session, the open visit and the drafts, and nothing else', async () => {
  const keys = [SESSION, VISIT, DRAFTS, STAYING].join(' ').split(' ')
  keys.forEach((key) => writeStored(key, 1))
  await logout()
  // The filter keeps the order of the keys and STAYING was joined last, so one string comparison
  // catches both a key too many and a key too few.
  expect(keys.filter((key) => readStored(key) !== undefined).join(' ')).toBe(STAYING)
  expect(reLaunch).toHaveBeenCalledWith('/pages/login/index')
  removeStored(...keys)
})

test('an answer that comes after the logout brings no settings back', async () => {
  let answer!: (value: HttpAnswer) => void
  vi.mocked(sendHttp).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const asked = getPower().catch(() => {})
  // The request has to be on its way before the logout begins; otherwise no late answer would be
  // tested.
  await vi.waitFor(() => expect(sendHttp).toHaveBeenCalled())
  await logout()
  // Body and status are those of a success and a cookie comes along, so settings and session both
  // have a chance to return.
  answer({ status: 200, text: '{"code":0,"data":{"isOrderNew":"Y"}}', cookies: ['SESSION=late'] })
  await asked
  expect([readStored('power'), readStored('shiro')]).toEqual([undefined, undefined])
})

test('name and password stay remembered, and the next start does not sign in by itself', async () => {
  await writeSecret('rememberUser', { userName: 'a', password: 'b', isLogin: true })
  await logout()
  expect(await readSecret('rememberUser')).toEqual({ userName: 'a', password: 'b', isLogin: false })
  // With nothing remembered, logout must not create an entry that holds just isLogin.
  await removeSecret('rememberUser')
  await logout()
  expect(await readSecret('rememberUser')).toBeUndefined()
})

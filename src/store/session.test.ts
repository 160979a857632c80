/*
 * Drives signIn and handleAutoLogin with mocked server calls and navigation, and reads the outcome
 * from storage, the hidden tabs and the home_update event. Before each test the listed keys are
 * removed and the mocks answer with success again; a test then overrides the one answer it is
 * about. The cases cover a change of user, a login by code, refused settings and the age limit of
 * the automatic login.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { fetchPower } from '@/api/enterprise'
import { login, signInToMall } from '@/api/session'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { onAppEvent } from '@/runtime/appEvents'
import { switchTab } from '@/runtime/navigation'
import { tabBar } from '@/runtime/tabBar'
import { handleAutoLogin, readRememberedLogin, signIn } from './session'

vi.mock('@/api/session')
vi.mock('@/api/enterprise')
vi.mock('@/runtime/navigation')
vi.mock('@/platform/device', async (original) => ({ ...(await original<object>()), appVersion: () => '1.0' }))
vi.mock('@/platform/secrets', () => {
  const kept = new Map<string, unknown>()
  return {
    readSecret: async (key: string) => kept.get(key),
    writeSecret: async (key: string, value: unknown) => void kept.set(key, value),
    removeSecret: async (key: string) => void kept.delete(key),
  }
})

const USER = {
  id: '7',
  userName: '王磊',
  accountName: 'wanglei',
  enterpriseCode: 'E1',
  enterpriseName: '鹭岛食品',
  userTypeCode: '004',
  uuid: 'new',
  mallEnterpriseCode: 'M1',
  mallPassword: 'secret',
}
const PASSWORD = { loginWay: 0, userName: 'wanglei', password: 'pw' } as const
const KEYS = [
  'userInfo',
  'loginInfo',
  'loginSuccess',
  'userTypeCode',
  'power',
  'previousUser',
  'entryInfo',
  'mallInfo',
]
const DAY = 86_400_000

let updates: number
// Registered once for the whole run, so the counter is set back before each test instead of
// subscribing again.
onAppEvent('home_update', () => updates++)

beforeEach(() => {
  vi.clearAllMocks()
  removeStored(...KEYS)
  updates = 0
  // A copy, so that nothing a test does to the answer's top-level fields reaches the shared USER.
  vi.mocked(login).mockResolvedValue({ code: 0, data: { ...USER } })
  vi.mocked(fetchPower).mockResolvedValue({ code: 0, data: { isOpenOrderDelivery: 'Y' } })
  vi.mocked(signInToMall).mockResolvedValue({ tokenHead: 'Bearer ', token: 't' })
})

test('a login by hand leaves its records, without the mall password, and opens the home of the user type', async () => {
  expect(await signIn(PASSWORD, { userName: 'wanglei', password: 'pw', isLogin: true })).toBe(true)
  const { mallPassword: _, ...user } = USER
  expect(readStored('userInfo')).toEqual(user)
  expect(readStored('loginInfo')).toEqual({ time: expect.any(Number), uuid: 'new' })
  // signIn doesn't wait for the mall. The token, 'Bearer ' + 't', is merged into the record while
  // signIn is still waiting for the settings.
  expect(readStored('mallInfo')).toEqual({ enterprisecode: 'M1', mallToken: 'Bearer t' })
  expect(await readRememberedLogin()).toEqual({ userName: 'wanglei', password: 'pw', isLogin: true })
  expect(switchTab).toHaveBeenCalledWith('/pages/index/saleIndex')
  // isOpenOrderDelivery 'Y' shows item 6 and hides item 5.
  expect([...tabBar.hidden]).toEqual([5])
  expect(updates).toBe(1)
})

test("another user loses the former one's drafts and settings, even when his own can't be read", async () => {
  const drafts =
    'entryInfo outStoreBillInfo inStoreBillInfo outStorePromotionInfo inStorePromotionInfo orderMeetBackInfo ' +
    'inStoreCarInfo sale reject exchange still cartList variable textData halfSettledBills displayPhotoList ' +
    'shopSalesBillNo'
  // Unfinished purchases are the enterprise's, not the user's.
  const others = 'purchaseAllInfo purchaseReturnAllInfo'
  const keys = `${drafts} ${others}`.split(' ')
  const left = () => keys.filter((key) => readStored(key)).join(' ')
  keys.forEach((key) => writeStored(key, { 12: { list: [1] } }))
  writeStored('power', { isOpenOrderDelivery: 'Y' })
  // The server sends an id now as a number, now as a text.
  writeStored('previousUser', { id: 7 })
  // Code 500 is neither a success nor one of the two refusals: the login goes on, but getPower
  // writes nothing, so whatever 'power' holds afterwards was there before.
  vi.mocked(fetchPower).mockResolvedValue({ code: 500, data: {} })
  await signIn(PASSWORD, undefined)
  // The stored 7 and the answered '7' count as the same user, so nothing is cleared.
  expect(left()).toBe(keys.join(' '))

  writeStored('previousUser', { id: '8' })
  await signIn(PASSWORD, undefined)
  expect(left()).toBe(others)
  expect(readStored('power')).toBeUndefined()
  // Without stored settings readPower gives an empty object, which counts as no delivery: item 6
  // is hidden and item 5 comes back.
  expect([...tabBar.hidden]).toEqual([6])

  // The open half of a split bill waits for the user who settled the other one.
  vi.mocked(login).mockResolvedValue({ code: 0, data: { ...USER, id: '8' } })
  // The former user is now '7', noted by the login before. Going back to '8' brings out the half
  // that was put by when '7' took over.
  await signIn(PASSWORD, undefined)
  expect(readStored('halfSettledBills')).toEqual({ 12: { list: [1] } })
  removeStored(...keys)
})

test('a login by code signs in to the mall under the name that the server gives', async () => {
  await signIn({ loginWay: 1, phone: '13800000002', smsVerificationCode: '1' }, { isLogin: false })
  // Credentials by code hold no userName, so the mall gets the accountName of the answer.
  expect(signInToMall).toHaveBeenCalledWith('wanglei', 'secret', true)
})

test('settings that end the session end the login: no mark, no home', async () => {
  vi.mocked(fetchPower).mockResolvedValue({ code: 'AUTH_NO_ALLOW', data: {} })
  expect(await signIn(PASSWORD, undefined)).toBe(false)
  // The refused signIn above had already written loginInfo, so this attempt is young enough to
  // reach the settings, where it is refused as well.
  expect(await handleAutoLogin({ userName: 'wanglei', password: 'pw', isLogin: true })).toEqual({
    canAutoLogin: false,
    isReturning: true,
  })
  expect(readStored('loginSuccess')).toBeUndefined()
  expect(switchTab).not.toHaveBeenCalled()
  expect(updates).toBe(0)
})

// The age is counted in whole days, rounded down: 15 days less a second gives 14 and is tried,
// exactly 15 is not. A clock set back by a day gives -1, which is below the limit too.
test.each([
  ['within 15 days', { isLogin: true }, 15 * DAY - 1000, true],
  ['after 15 whole days', { isLogin: true }, 15 * DAY, false],
  ['with the clock set back', { isLogin: true }, -DAY, true],
  ['switched off', { isLogin: false }, 0, false],
])('the automatic login %s', async (_, remembered, age, isTried) => {
  const loginInfo = { time: Date.now() - age, uuid: 'old' }
  writeStored('loginInfo', loginInfo)
  expect(await handleAutoLogin({ userName: 'wanglei', password: 'pw', ...remembered })).toEqual(
    isTried ? { canAutoLogin: true, path: '/pages/index/saleIndex' } : { canAutoLogin: false },
  )
  expect(login).toHaveBeenCalledTimes(isTried ? 1 : 0)
  // An automatic login leaves time and uuid alone although the server answers with 'new'. The 15
  // days thus run from the last login by hand and are not prolonged by each start.
  expect(readStored('loginInfo')).toEqual(loginInfo)
})

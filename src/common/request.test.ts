/*
 * Drives the request functions against a mocked network and checks what is sent, what the caller
 * gets, what the user is told and where he is led. The session is state of the module, and cookies
 * and tokens lie in storage, so `beforeEach` resets both. Time is faked, because the return to the
 * login page after an unknown session waits for a timer. Several tests depend on the order in
 * which calls reach `sendHttp` and on which session they were made in.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { showLoading, toast, toastText } from '@/platform/feedback'
import { sendHttp, type HttpRequest } from '@/platform/http'
import { networkType } from '@/platform/network'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { reLaunch } from '@/runtime/navigation'
import {
  ask,
  askByGet,
  get,
  NotSent,
  post,
  renewing,
  ServerFailure,
  SessionLost,
  startSession,
  unlessLost,
} from './request'

vi.mock('@/platform/http')
vi.mock('@/platform/network')
// Spied on, not replaced: the real `toast` still sets `toastText`, which the test of `renewing`
// reads.
vi.mock('@/platform/feedback', { spy: true })
vi.mock('@/runtime/navigation')

const LOGIN = '/erpnew/c/wkxgl31jfc/loginValidate.html'
const ADVERTS = '/erpnew/account/c/wkxgl31jfc/login/new/getAdvertisement'
const SETTINGS = '/erpnew/account/c/wkxgl31jfc/common/getUserEnterpriseAuth.html'
const QUIET = '/Account/pay/QrCodePayServlet'
const SYSTEM_ERROR = '系统错误，请稍后再试'

const answer = (body: unknown, cookies: string[] = [], status = 200) => ({
  status,
  text: typeof body === 'string' ? body : JSON.stringify(body),
  cookies,
})
const answerWith = (body: unknown, cookies?: string[]) =>
  vi.mocked(sendHttp).mockResolvedValue(answer(body, cookies))
const sent = () => vi.mocked(sendHttp).mock.lastCall![0] as HttpRequest
const toasts = () => vi.mocked(toast).mock.calls.map(([text]) => text)
const returns = () => vi.mocked(reLaunch).mock.calls.map(([target]) => target)

/** A call whose answer the test gives later. */
function hold(path: string) {
  let reply!: (body: unknown, cookies?: string[]) => void
  // Holds for the next `sendHttp` only. `post` first awaits the network check, so this call must
  // get there before a later one, or that one takes the held answer.
  vi.mocked(sendHttp).mockReturnValueOnce(
    new Promise((resolve) => (reply = (body, cookies) => resolve(answer(body, cookies)))),
  )
  return { reply, result: post(path) }
}

beforeEach(() => {
  vi.useFakeTimers()
  // Takes away the answers given to the mocks, so the defaults have to follow it.
  vi.resetAllMocks()
  vi.mocked(networkType).mockResolvedValue('wifi')
  vi.mocked(reLaunch).mockResolvedValue()
  vi.mocked(showLoading).mockReturnValue(() => {})
  removeStored('shiro', 'loginInfo', 'mallInfo', 'loginSuccess')
  // A new session object also cuts off calls left over from an earlier test, and nobody counts as
  // signed in.
  startSession()
})
afterEach(() => vi.useRealTimers())

test('a request carries the session as it stands in storage', async () => {
  answerWith({ code: 0 })
  writeStored('shiro', 'SESSION=a')
  writeStored('loginInfo', { uuid: 'u1' })
  // Neither `previousUser` nor `userInfo` is stored, so the two owners compare as equal and the
  // token is sent.
  writeStored('mallInfo', { mallToken: 'Bearer t', enterprisecode: 'e1' })
  const common = { 'X-Requested-With': 'XMLHttpRequest', Authorization: 'Bearer t', enterprisecode: 'e1' }
  const json = { ...common, 'content-type': 'application/json;charset=utf-8' }
  const form = { ...common, 'content-type': 'application/x-www-form-urlencoded' }

  await post('/a', { name: '可乐 & 茶' })
  expect(sent()).toEqual({
    method: 'POST',
    url: `${location.origin}/a`,
    headers: { ...json, Cookie: 'SESSION=a', 'auth-uuid': 'u1' },
    body: '{"name":"可乐 & 茶"}',
    timeout: 30_000,
  })
  // An undefined field is left out, "&" is escaped, and a GET carries no `auth-uuid`.
  await get('/a', { name: 'A&B', page: 1, left: undefined })
  expect(sent()).toEqual({
    method: 'GET',
    url: `${location.origin}/a?name=A%26B&page=1`,
    headers: { ...json, Cookie: 'SESSION=a' },
    timeout: 20_000,
  })
  // A login path goes without the stored cookie. In a form the list becomes "1,2" and the record
  // JSON.
  await post(LOGIN, { ids: [1, 2], more: { a: 1 } }, { formEncoded: true })
  expect(sent().headers).toEqual({ ...form, Cookie: '', 'auth-uuid': 'u1' })
  expect(Object.fromEntries(new URLSearchParams(sent().body))).toEqual({ ids: '1,2', more: '{"a":1}' })
})

test.each([0, 200, '0', '200', ''])('code %j is a success, and no data is an empty list', async (code) => {
  // `null` is first cleared to `undefined`, then replaced by the empty list.
  answerWith({ code, data: null })
  expect(await ask('/a')).toEqual([])
  expect(toasts()).toEqual([])
})

test('null is a missing value, except in what is sent back whole', async () => {
  const data = { rows: null, goods: [{ id: 1, remark: null }] }
  answerWith({ code: 0, data })
  const { rows = [], goods } = await ask<{ rows?: unknown[]; goods: object[] }>('/a')
  expect(rows).toEqual([])
  // Laid over an older record it empties that.
  expect({ remark: '旧', ...goods[0] }).toHaveProperty('remark', undefined)
  expect(await ask('/a', {}, { keepsNull: true })).toEqual(data)
})

test('an odd path has a word of its own for a success, and no other counts', async () => {
  // The word takes the place of the usual codes, so 0 is a failure here.
  const strike = () => ask('/a', {}, { goodCode: 'success' })
  answerWith({ code: 'success', message: '操作成功', data: null })
  expect(await strike()).toEqual([])
  expect(toasts()).toEqual([])
  answerWith({ code: 0, message: '未处理' })
  await expect(strike()).rejects.toThrow(ServerFailure)
})

test('a refusal is told once, and never looks like an answer', async () => {
  answerWith({ code: 5, message: '库存不足', data: null })
  const failure = await ask('/a').catch((error: unknown) => error)
  expect(failure).toBeInstanceOf(ServerFailure)
  expect(failure).toMatchObject({ code: 5, message: '库存不足', envelope: { data: null } })
  expect(toasts()).toEqual(['库存不足'])
})

const REJECTED = 'rejected'
// A text as result is compared as it is, an object only in the fields named. "busy" passes for GET
// because only `null` is unreadable there: it has no code, so it is told as a failure and handed
// back.
test.each([
  // what, call, body of the answer, toasts, result
  ['no code', () => post('/a'), {}, [SYSTEM_ERROR], {}],
  ['quiet path', () => post(QUIET), { code: 'SUCCESS', message: 'x' }, [], { code: 'SUCCESS' }],
  ['automatic login', () => post(LOGIN), { code: 1, message: 'x' }, [], { code: 1 }],
  [
    'login by hand',
    () => post(LOGIN, {}, { showLoading: true }),
    { code: 1, message: 'x' },
    ['x'],
    { code: 1 },
  ],
  ['error page', () => post('/a'), '<html>', [SYSTEM_ERROR], REJECTED],
  ['list instead of an envelope', () => post('/a'), [], [SYSTEM_ERROR], REJECTED],
  ['error page, quiet path', () => post(QUIET), '<html>', [], REJECTED],
  ['text for GET', () => get('/a'), 'busy', [SYSTEM_ERROR], 'busy'],
  ['null for GET', () => get('/a'), 'null', [SYSTEM_ERROR], REJECTED],
])('%s', async (_, call, body, told, result) => {
  answerWith(body)
  const outcome = await call().catch(() => REJECTED)
  if (typeof result === 'string') expect(outcome).toBe(result)
  else expect(outcome).toMatchObject(result)
  expect(toasts()).toEqual(told)
  // A return to the login page could still wait in a timer; running them all shows that there is
  // none.
  await vi.runAllTimersAsync()
  expect(returns()).toEqual([])
})

test.each([
  ['a refusal', { code: 5, message: '不支持', data: null }],
  ['the HTML page of an older server', '<html>'],
])('%s answers a read, a lost connection does not', async (_, body) => {
  answerWith(body)
  // The two reads get there by different ways: the HTML page is an unreadable answer to a POST,
  // but a refusal without a code to a GET.
  for (const read of [ask, askByGet]) expect(await read('/a').catch(unlessLost('as usual'))).toBe('as usual')
  vi.mocked(sendHttp).mockRejectedValue(new Error('timeout'))
  await expect(ask('/a').catch(unlessLost('as usual'))).rejects.toThrow('timeout')
})

// The body counts before the status: 503 with a JSON object is the server's own refusal, 503 with
// a list is a gateway's answer. An empty text is taken for a gateway's even with 200.
test.each([
  // status, body, what a read makes of it
  [502, '<html>', REJECTED],
  [503, '[]', REJECTED],
  [504, '', REJECTED],
  [200, '', REJECTED],
  [503, { code: 5, message: SYSTEM_ERROR }, 'as usual'],
  [404, '<html>', 'as usual'],
  [500, '<html>', 'as usual'],
])('an answer with %s and the body %j', async (status, body, result) => {
  vi.mocked(sendHttp).mockResolvedValue(answer(body, [], status))
  for (const read of [ask, askByGet])
    expect(
      await read('/a')
        .catch(unlessLost('as usual'))
        .catch(() => REJECTED),
    ).toBe(result)
  expect(toasts()).toEqual([SYSTEM_ERROR, SYSTEM_ERROR])
})

test('a page below that fails to renew itself leaves the text that the user reads, a failed save does not', async () => {
  answerWith({ code: 5, message: '库存不足' })
  toast('提交成功')
  // `send` reads the flag before its first `await`, so it still holds for the failure that comes
  // after `renewing` has returned.
  await renewing(() => post('/list'))
  expect(toastText.value).toBe('提交成功')
  await post('/save')
  expect(toastText.value).toBe('库存不足')
  // The text has run out by now, so the failure of the list takes nobody's place and is told.
  vi.runAllTimers()
  await renewing(() => post('/list'))
  expect(toastText.value).toBe('库存不足')
})

test('the time of a POST is that of the call, not of the network check', async () => {
  const start = Date.now()
  // The check moves the clock on by 5 seconds; the stamp must still be the time before it.
  vi.mocked(networkType).mockImplementation(async () => {
    vi.setSystemTime(start + 5000)
    return 'wifi'
  })
  answerWith({ code: 7 })
  expect(await post('/a')).toHaveProperty('sendTimestamp', start)
  expect(await get('/a')).not.toHaveProperty('sendTimestamp')
})

test('without a network nothing is sent', async () => {
  // A phone that says "none" gets a toast, a check that fails gets none; both end as `NotSent`.
  vi.mocked(networkType).mockResolvedValueOnce('none').mockRejectedValueOnce(new Error('unknown'))
  await expect(post('/a')).rejects.toThrow()
  expect(toasts()).toEqual(['网络异常，请检查网络'])
  await expect(post('/a')).rejects.toBeInstanceOf(NotSent)
  expect(toasts()).toHaveLength(1)
  expect(sendHttp).not.toHaveBeenCalled()
})

test('a lost answer is told to who is signed in or signing in, after the mask has gone', async () => {
  const steps: string[] = []
  vi.mocked(showLoading).mockReturnValue(() => void steps.push('hidden'))
  vi.mocked(toast).mockImplementation((text) => void steps.push(text))
  vi.mocked(sendHttp).mockRejectedValue(new Error('timeout'))
  const lose = (path: string, isMasked: boolean) =>
    expect(post(path, {}, { showLoading: isMasked })).rejects.toThrow('timeout')

  // Nobody is signed in yet: a lost call to "/a" only takes the mask away, and the automatic
  // login, which has no mask, leaves no step at all.
  await lose('/a', true)
  await lose(LOGIN, false)
  expect(steps.splice(0)).toEqual(['hidden'])
  await lose(LOGIN, true)
  expect(steps.splice(0)).toEqual(['hidden', SYSTEM_ERROR])
  writeStored('loginSuccess', { isSuccess: 'Y' })
  await lose('/a', false)
  expect(steps).toEqual([SYSTEM_ERROR])
})

test('a session that ended elsewhere leads to the login page once, with its reason', async () => {
  let arrive = () => {}
  // The return stays under way until `arrive` is called, so the refusal of "/c" finds it running
  // and starts no second one.
  vi.mocked(reLaunch).mockReturnValueOnce(new Promise((resolve) => (arrive = resolve)))
  answerWith({ code: 'AUTH_NO_ALLOW' })
  const first = [post('/a'), post('/b')]
  for (const call of first) await expect(call).rejects.toThrow(SessionLost)
  await expect(post('/c')).rejects.toThrow(SessionLost)
  expect(returns()).toEqual(['/pages/login/index?code=3'])
  arrive()
  // Lets `returnWith` finish and open the way for the next return.
  await vi.advanceTimersByTimeAsync(0)

  // The settings fetch learns of it; and a return that failed doesn't bar the next one.
  vi.mocked(reLaunch).mockRejectedValueOnce(new Error())
  answerWith({ code: 'AUTH_INVALID_UUID' })
  // Without a mask the settings call gets the envelope itself; with one it throws like other
  // calls.
  expect(await post(SETTINGS)).toMatchObject({ code: 'AUTH_INVALID_UUID' })
  await expect(post(SETTINGS, {}, { showLoading: true })).rejects.toThrow(SessionLost)
  expect(returns().slice(1)).toEqual(['/pages/login/index?code=1', '/pages/login/index?code=1'])
  expect(toasts()).toEqual([])
})

test('an unknown session is told, and leads to the login page a moment later', async () => {
  answerWith({ code: 'B1615' })
  // An unknown session isn't ended at once, so both calls are told and both set a timer. The first
  // timer begins a new session, and the second then finds its own gone and does nothing.
  await Promise.allSettled([post('/a'), get('/b')])
  expect(toasts()).toEqual(['登录失效，请重新登陆', '登录失效，请重新登陆'])
  await vi.advanceTimersByTimeAsync(1199)
  expect(returns()).toEqual([])
  await vi.advanceTimersByTimeAsync(1)
  expect(returns()).toEqual(['/pages/login/index'])

  await expect(post('/a')).rejects.toThrow(SessionLost)
  answerWith({ code: 0 })
  // The login comes before the new timer runs out, so the user isn't thrown out of his fresh
  // session.
  await post(LOGIN)
  await vi.runAllTimersAsync()
  expect(returns()).toHaveLength(1)
})

test.each([
  ['a refusal', { code: 5, message: 'x' }],
  ['a lost session', { code: 'AUTH_INVALID_UUID' }],
  ['an unknown session', { code: 'B1615' }],
  ['a success', { code: 0 }],
  ['an error page', '<html>'],
])('%s of an ended session changes nothing', async (_, body) => {
  const late = hold('/mall/sso/login')
  // Brings the held call as far as `sendHttp` before the login asks for its own answer.
  await vi.advanceTimersByTimeAsync(0)
  answerWith({ code: 0 }, ['SESSION=new'])
  await post(LOGIN)
  // The session is compared before the body is read, so whatever the late answer says, its cookie
  // isn't stored and nothing is told.
  late.reply(body, ['MALL=old'])
  await expect(late.result).rejects.toThrow(SessionLost)
  await vi.runAllTimersAsync()
  expect([toasts(), returns(), readStored('shiro')]).toEqual([[], [], 'SESSION=new'])
})

test('the cookies of a login stand until the next login', async () => {
  const cookie = async (path: string, ...cookies: string[]) => {
    answerWith({ code: 0 }, cookies)
    await post(path)
    return readStored('shiro')
  }
  const adverts = hold(ADVERTS)
  expect(await cookie('/mall/sso/login', 'MALL=1')).toBe('MALL=1')
  // Cookies are joined with a comma and lose their spaces. From here on a session is signed in,
  // and the mall's cookies are no longer kept.
  expect(await cookie(LOGIN, 'SESSION=a b', 'X=1')).toBe('SESSION=ab,X=1')
  expect(await cookie('/mall/sso/login', 'MALL=2')).toBe('SESSION=ab,X=1')
  expect(await cookie('/a', 'OTHER=1')).toBe('SESSION=ab,X=1')
  // The adverts are asked for before the automatic login has answered; they are shown all the same.
  adverts.reply({ code: 0, data: [1] }, ['VISITOR=1'])
  // The login has changed the session meanwhile, but adverts are exempt from that check; only
  // their cookie is dropped.
  expect(await adverts.result).toMatchObject({ data: [1] })
  expect(readStored('shiro')).toBe('SESSION=ab,X=1')
})

import { isNative } from '@/platform/device'
import { showLoading, toast, toastText } from '@/platform/feedback'
import { sendHttp, type HttpAnswer } from '@/platform/http'
import { networkType } from '@/platform/network'
import { readStored, writeStored } from '@/platform/storage'
import { reLaunch } from '@/runtime/navigation'
import { isWaiting } from '@/runtime/waiting'

export interface Envelope<T = unknown> {
  code: number | string
  message?: string
  data: T
  /** When the call was made (POST only): a list drops an answer that is older than the one it shows. */
  sendTimestamp?: number
}

export interface RequestOptions {
  /** Covers the screen until the answer is there. */
  showLoading?: boolean
  /** Form fields instead of JSON. */
  formEncoded?: boolean
  /** What a good answer of an odd path says in place of the usual codes. */
  goodCode?: string
  /** For a record that is sent back whole: what the server left empty goes back as `null`. */
  keepsNull?: boolean
}

/** The server refused. The user has read the message by then. */
export class ServerFailure extends Error {
  readonly code: number | string

  constructor(readonly envelope: Envelope) {
    super(envelope.message)
    this.code = envelope.code
  }
}

/** The session has ended; the user is at the login page, or on his way there. */
export class SessionLost extends Error {
  /** `isRefused`: the server turned the call away, so nothing was saved by it. */
  constructor(readonly isRefused = false) {
    super('The session has ended')
  }
}

/** There is an answer, but no JSON object: the HTML page of a server that doesn't know the call. */
class UnreadableAnswer extends Error {}

/** Nothing has left the phone: what was to be saved can't have arrived. */
export class NotSent extends Error {}

/** The server has refused, or has not been reached: nothing can have been saved. Without a code it wasn't the server. */
export const isRefusal = (error: unknown) =>
  (error instanceof ServerFailure && error.code !== undefined) ||
  error instanceof NotSent ||
  (error instanceof SessionLost && error.isRefused)

/**
 * For reads, as `.catch(unlessLost(fallback))`: a refusal is an answer. Older servers don't know every call and refuse it,
 * or send an HTML page; asking again would bring nothing else. Only a lost connection leaves something unknown.
 */
export const unlessLost =
  <T>(fallback: T) =>
  (error: unknown): T => {
    if (error instanceof ServerFailure || error instanceof UnreadableAnswer) return fallback
    throw error
  }

let isRenewing = false
/**
 * What `read` asks for at once follows something that the user has just been told, such as "提交成功": its failure doesn't take
 * the place of a text that still stands.
 */
export function renewing<T>(read: () => T): T {
  const before = isRenewing
  isRenewing = true
  try {
    return read()
  } finally {
    isRenewing = before
  }
}

const NO_NETWORK = '网络异常，请检查网络'
const SYSTEM_ERROR = '系统错误，请稍后再试'

const LOGIN_PAGE = '/pages/login/index'
/** Signed in on another phone; not allowed at this time. The login page words them. */
const RETURN_REASONS = new Map<unknown, number>([
  ['AUTH_INVALID_UUID', 1],
  ['AUTH_NO_ALLOW', 3],
])

const ADVERTS = '/erpnew/account/c/wkxgl31jfc/login/new/getAdvertisement'
const MALL_LOGIN = '/mall/sso/login'
/** A good answer to one of these begins a new session. */
const LOGINS = ['/erpnew/c/wkxgl31jfc/loginValidate.html', '/erpnew/c/wkxgl31jfc/trialUserReg.html']
/** Sent without the session cookie; cookies in their answers are kept. */
const LOGIN_PATHS = [...LOGINS, MALL_LOGIN, ADVERTS]
/** A failure on these paths is nothing that the user has to know. */
const QUIET_PATHS = [
  '/mall-app-single/appSingle/createAppletQRCodeForAPP',
  MALL_LOGIN,
  '/Account/InvMoveVue/selectIsEnterDetailUp.html',
  '/erpnew/account/c/wkxgl31jfc/customer/mobileUpdateByVersion.html',
  '/Account/pay/QrCodePayServlet',
  '/Account/pay/GetOrderPayStatusServlet',
  '/erpnew/account/c/wkxgl31jfc/mobileInvMoveHead/exchangeWarehouseEstimate',
  ADVERTS,
]

/** Scheme and host of the server. */
export const baseUrl = () => (isNative ? import.meta.env.VITE_SERVER_ORIGIN : location.origin)

/** The two services behind the server say it differently. */
export const isSuccess = ({ code }: Pick<Envelope, 'code'>) => [0, 200, '0', '200', ''].includes(code)
const isGood = (envelope: Envelope, { goodCode }: RequestOptions = {}) =>
  goodCode ? envelope.code === goodCode : isSuccess(envelope)

export const post = <T = unknown>(path: string, data?: object, options?: RequestOptions) =>
  send<T>('POST', path, data, options)

export const get = <T = unknown>(path: string, data?: object, options?: RequestOptions) =>
  send<T>('GET', path, data, options)

const goodData =
  (call: typeof post) =>
  async <T = unknown>(path: string, data?: object, options?: RequestOptions): Promise<T> => {
    const envelope = await call<T>(path, data, options)
    if (!isGood(envelope, options)) throw new ServerFailure(envelope)
    return envelope.data
  }

/** Posts, and gives the data of a good answer. */
export const ask = goodData(post)

/** The same with GET. */
export const askByGet = goodData(get)

let session = { isSignedIn: false }

/** After a login, a logout or the return to the login page, answers to earlier requests change nothing any more. */
export function startSession(isSignedIn = false) {
  session = { isSignedIn }
}

async function send<T>(
  method: 'GET' | 'POST',
  path: string,
  data: object = {},
  options: RequestOptions = {},
): Promise<Envelope<T>> {
  const sendTimestamp = Date.now()
  const askedIn = session
  const mayYield = isRenewing
  const tellFailure = (text: string) => {
    if (!mayYield || !toastText.value) toast(text)
  }
  const request = buildRequest(method, path, data, options)

  const network = await networkType().catch((cause: unknown) => {
    throw new NotSent('The phone does not tell its network', { cause })
  })
  if (network === 'none') {
    tellFailure(NO_NETWORK)
    throw new NotSent(NO_NETWORK)
  }

  // A tap that waits shows it by itself, and must not lose its way back.
  const closeLoading = options.showLoading && !isWaiting.value ? showLoading() : undefined
  const answer = await sendHttp(request)
    .finally(closeLoading)
    .catch((error: unknown) => {
      checkSession(askedIn, path)
      const isSignedIn = readStored<{ isSuccess?: string }>('loginSuccess')?.isSuccess === 'Y'
      if (isSignedIn || (options.showLoading && LOGIN_PATHS.includes(path))) tellFailure(SYSTEM_ERROR)
      throw error
    })
  checkSession(askedIn, path)

  const body = parse(answer.text)
  const isUnreached = !isRecord(body) && isOfGateway(answer)
  // A GET that answers with a plain text is a failure like others, not an unreadable answer.
  if (isUnreached || (method === 'POST' ? !isRecord(body) : body === null)) {
    if (!QUIET_PATHS.includes(path)) tellFailure(SYSTEM_ERROR)
    if (isUnreached) throw new Error('A gateway has answered in place of the server')
    throw new UnreadableAnswer('The answer is not a JSON object')
  }
  const envelope = body as Envelope<T>
  if (method === 'POST') envelope.sendTimestamp = sendTimestamp
  keepCookies(path, answer.cookies)

  if (isGood(envelope, options)) {
    if (LOGINS.includes(path)) startSession(true)
    if (!options.keepsNull) clearNulls(envelope)
    envelope.data ??= [] as T
    return envelope
  }

  const isAskedQuietly = (part: string) => !options.showLoading && path.includes(part)
  if (envelope.code === 'B1615') {
    toast('登录失效，请重新登陆')
    setTimeout(() => returnFrom(askedIn), 1200)
    throw new SessionLost(true)
  }
  const reason = RETURN_REASONS.get(envelope.code)
  if (reason) {
    void returnWith(reason)
    // Who fetches the settings after a login has to know that it came to nothing.
    if (isAskedQuietly('common/getUserEnterpriseAuth.html')) return envelope
    throw new SessionLost(true)
  }
  // The automatic login words its own failure.
  if (!isAskedQuietly('loginValidate') && !QUIET_PATHS.includes(path))
    tellFailure(envelope.message || SYSTEM_ERROR)
  return envelope
}

function buildRequest(method: 'GET' | 'POST', path: string, data: object, { formEncoded }: RequestOptions) {
  const mall = readStored<{ mallToken?: string; enterprisecode?: string }>('mallInfo')
  // A trial login leaves the former user's record: his token is not for the newcomer.
  const [owner, user] = ['previousUser', 'userInfo'].map((key) => readStored<{ id?: unknown }>(key)?.id)
  const headers: Record<string, string> = {
    'X-Requested-With': 'XMLHttpRequest',
    'content-type': formEncoded ? 'application/x-www-form-urlencoded' : 'application/json;charset=utf-8',
    Cookie: LOGIN_PATHS.includes(path) ? '' : (readStored<string>('shiro') ?? ''),
    Authorization: (String(owner) === String(user) && mall?.mallToken) || '',
    enterprisecode: mall?.enterprisecode ?? '',
  }
  const url = baseUrl() + path
  if (method === 'GET') {
    const query = toFields(data)
    return {
      method,
      url: query ? `${url}${path.includes('?') ? '&' : '?'}${query}` : url,
      headers,
      timeout: 20_000,
    }
  }
  headers['auth-uuid'] = readStored<{ uuid?: string }>('loginInfo')?.uuid ?? ''
  return { method, url, headers, body: formEncoded ? toFields(data) : JSON.stringify(data), timeout: 30_000 }
}

/** Lists are joined with commas, as the server reads several ids; a record goes as JSON. */
function toFields(data: object): string {
  const fields = new URLSearchParams()
  for (const [name, value] of Object.entries(data))
    if (value !== undefined) fields.set(name, isRecord(value) ? JSON.stringify(value) : String(value ?? ''))
  return fields.toString()
}

/** What is no JSON object then comes from a gateway that has lost the server: nobody knows whether the call has arrived. */
const isOfGateway = ({ status, text }: HttpAnswer) => !text || [502, 503, 504].includes(status)

const isRecord = (value: unknown) => typeof value === 'object' && value !== null && !Array.isArray(value)

function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

/**
 * To the server `null` is a missing value. Defaults catch only `undefined`; and the fields stay, so that a record which is
 * laid over an older one empties them there, too.
 */
function clearNulls(value: unknown) {
  if (typeof value !== 'object' || value === null) return
  const fields = value as Record<string, unknown>
  for (const key of Object.keys(fields))
    if (fields[key] === null) fields[key] = undefined
    else clearNulls(fields[key])
}

/** The adverts and the logins themselves belong to no session. */
function checkSession(askedIn: typeof session, path: string) {
  if (askedIn !== session && path !== ADVERTS && !LOGINS.includes(path)) throw new SessionLost()
}

/** Adverts and the mall may bring cookies of their own, which must not displace those of a login. */
function keepCookies(path: string, cookies: string[]) {
  const isWanted = LOGINS.includes(path) || (LOGIN_PATHS.includes(path) && !session.isSignedIn)
  if (isWanted && cookies.length) writeStored('shiro', cookies.join(',').replace(/\s/g, ''))
}

/** While the user read why, another answer may have led him there, and he may have signed in. */
function returnFrom(askedIn: typeof session) {
  if (session !== askedIn) return
  startSession()
  void reLaunch(LOGIN_PAGE)
}

let isReturning = false

/** Several answers may say it at once: one return is enough. */
async function returnWith(reason: number) {
  if (isReturning) return
  isReturning = true
  startSession()
  await reLaunch(`${LOGIN_PAGE}?code=${reason}`).catch(() => {})
  isReturning = false
}

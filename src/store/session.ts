import { registerTrial } from '@/api/accounts'
import { fetchPower, type Power } from '@/api/enterprise'
import { login, type Credentials, type LoginRequest, type User } from '@/api/session'
import { isSuccess, SessionLost } from '@/common/request'
import { isSameId } from '@/domain/values'
import { appVersion, deviceInfo } from '@/platform/device'
import { toast } from '@/platform/feedback'
import { readSecret, removeSecret, writeSecret } from '@/platform/secrets'
import { readStored, removeStored, writeStored } from '@/platform/storage'
import { emitAppEvent } from '@/runtime/appEvents'
import { fetchAhead, switchTab } from '@/runtime/navigation'
import { setTabVisible } from '@/runtime/tabBar'
import { changeDrafts, forgetTrial, lendPhone, returnPhone } from './drafts'
import { openMall } from './mall'

/** The remembered login; it lies in the protected store only. A login by code leaves just `isLogin` false. */
export interface RememberedLogin {
  userName?: string
  password?: string
  isLogin: boolean
}

export const readRememberedLogin = () => readSecret<RememberedLogin>('rememberUser')

export const readUser = () => readStored<User>('userInfo')
export const readUserType = () => readStored<{ userTypeCode?: string }>('userTypeCode')?.userTypeCode
export const readPower = () => readStored<Power>('power') ?? {}

/** Fetches the settings of the enterprise and keeps them; after a refusal the stored ones stay. */
export async function getPower() {
  const answer = await fetchPower()
  if (isSuccess(answer)) writeStored('power', answer.data)
  return answer
}

export const startUp = {
  /** Settled by the automatic login as soon as it makes an attempt, else by the first login page of this run. */
  hasHandleAutoLogin: false,
  /** Begins with the app, under the start picture. */
  autoLogin: Promise.resolve<AutoLogin>({ canAutoLogin: false }),
}

const OWNER_HOME = '/pages/index/index'
const STAFF_HOME = '/pages/index/saleIndex'
const homeOf = (userTypeCode?: string) => (!userTypeCode || userTypeCode === '001' ? OWNER_HOME : STAFF_HOME)

/** Item 5 is "我的", item 6 "共配": the enterprise has one or the other. */
function showDeliveryTab(isOpen: boolean) {
  setTabVisible(5, !isOpen)
  setTabVisible(6, isOpen)
}

/** Settings, open visit and rights of one user. */
const OF_USER = ['power', 'shopSalesBillNo', 'isSaleReport']
const readFormerUser = () => readStored<{ id?: string }>('previousUser')?.id

/** While a trial user has the phone: how the user before him had signed in. */
const LENT = 'lentPhone'
interface Lent {
  loginInfo?: { time?: number; uuid?: string }
}

/** What another user has begun, or may do, is not for this one. */
function forgetFormerUser(id: string) {
  const former = readFormerUser()
  const isLent = !!readStored<Lent>(LENT)
  const isOther = !!former && !isSameId(former, id)
  if (isLent) returnPhone(String(id))
  else if (isOther) changeDrafts(String(former), String(id))
  if (isLent || isOther) removeStored(...OF_USER, LENT)
  writeStored('previousUser', { id })
}

/** What every login leaves behind. */
function keepUser(
  { mallPassword, ...user }: User & { mallPassword?: string },
  mallName: string,
  showLoading: boolean,
) {
  writeStored('userInfo', user)
  writeStored('mallInfo', { enterprisecode: user.mallEnterpriseCode })
  forgetFormerUser(user.id)
  openMall(mallPassword ? { name: mallName, password: mallPassword } : undefined, showLoading)
}

const loginRequest = (isAutoLogin: boolean): LoginRequest => {
  const { brand, model } = deviceInfo()
  return {
    loginType: 1,
    isAutoLogin,
    isMobile: true,
    appVersion: appVersion(),
    deviceInfo: `${brand} ${model}`,
  }
}

/** These two refusals of the settings end the login; the request client is already on its way to the login page. */
const isRefused = (code: unknown) => code === 'AUTH_INVALID_UUID' || code === 'AUTH_NO_ALLOW'

/** Signs in by hand and opens the user's home. Answers false when the server refused. */
export async function signIn(
  credentials: Credentials,
  remember: RememberedLogin | undefined,
): Promise<boolean> {
  const answer = await login({ ...loginRequest(false), ...credentials }, true)
  if (!isSuccess(answer)) return false
  const user = answer.data

  await (remember ? writeSecret('rememberUser', remember) : removeSecret('rememberUser'))
  writeStored('agreeProtocol', { protocol: 'Y' })
  writeStored('loginInfo', { time: Date.now(), uuid: user.uuid ?? '' })
  keepUser(user, credentials.loginWay === 0 ? credentials.userName : user.accountName, true)
  writeStored('userTypeCode', { userTypeCode: user.userTypeCode })

  const settings = await getPower().catch((error: unknown) => {
    toast('企业设置获取失败，请重新登录')
    throw error
  })
  if (isRefused(settings.code)) return false
  writeStored('loginSuccess', { isSuccess: 'Y' })
  emitAppEvent('home_update', { type: 'login' })
  showDeliveryTab(readPower().isOpenOrderDelivery === 'Y')
  await switchTab(homeOf(user.userTypeCode))
  return true
}

const TRIAL_PAUSE = 1500

/**
 * Opens a trial account and the owner's home. What belongs to the former formal user waits for him: his drafts, his
 * remembered login and his mall account.
 */
export async function signInForTrial(phone: string, verifyCode: string): Promise<void> {
  const { isMobile, appVersion, deviceInfo } = loginRequest(false)
  const answer = await registerTrial({ isMobile, appVersion, deviceInfo, phone, verifyCode })
  const { mallPassword: _, ...user } = answer

  writeStored('agreeProtocol', { protocol: 'Y' })
  openMall(undefined)
  if (readStored<Lent>(LENT)) forgetTrial()
  else {
    writeStored(LENT, { loginInfo: readStored('loginInfo') } satisfies Lent)
    lendPhone(String(readFormerUser()))
  }
  writeStored('userInfo', user)
  writeStored('loginInfo', { time: Date.now(), uuid: user.uuid ?? '' })
  // Those of a former company are not for this one, even if its own can't be read.
  removeStored(...OF_USER)
  getPower().catch(() => {})
  writeStored('loginSuccess', { isSuccess: 'Y' })
  emitAppEvent('home_update', { type: 'login' })
  writeStored('userTypeCode', { userTypeCode: user.userTypeCode })

  await new Promise((resolve) => setTimeout(resolve, TRIAL_PAUSE))
  showDeliveryTab(false)
  await switchTab(OWNER_HOME)
}

export type AutoLogin =
  | { canAutoLogin: true; path: string }
  /** `isReturning`: the lost session is already opening the login page with its reason. */
  | { canAutoLogin: false; isReturning?: boolean }

const DAY = 86_400_000
const AUTO_LOGIN_DAYS = 15

async function tryAutoLogin(remembered?: RememberedLogin): Promise<AutoLogin> {
  const own = readStored<Lent>(LENT)?.loginInfo
  if (own) writeStored('loginInfo', own)
  const { time } = readStored<{ time?: number }>('loginInfo') ?? {}
  const days = time ? Math.floor((Date.now() - time) / DAY) : 0
  if (!remembered?.isLogin || days >= AUTO_LOGIN_DAYS) return { canAutoLogin: false }

  startUp.hasHandleAutoLogin = true
  const { userName = '', password = '' } = remembered
  const asked = login({ ...loginRequest(true), loginWay: 0, userName, password }, false)
  // Once the request has left: its answer takes longer than the code of the home.
  setTimeout(() => fetchAhead(homeOf(readUserType())))
  const answer = await asked
  if (!isSuccess(answer)) {
    toast(answer.message ?? '')
    return { canAutoLogin: false }
  }
  const user = answer.data
  keepUser(user, userName, false)

  const settings = await getPower()
  if (isRefused(settings.code)) return { canAutoLogin: false, isReturning: true }
  if (!isSuccess(settings)) return { canAutoLogin: true, path: OWNER_HOME }
  writeStored('loginSuccess', { isSuccess: 'Y' })
  writeStored('userTypeCode', { userTypeCode: user.userTypeCode })
  emitAppEvent('home_update', { type: 'login' })
  showDeliveryTab(settings.data.isOpenOrderDelivery === 'Y')
  return { canAutoLogin: true, path: homeOf(user.userTypeCode) }
}

/** Signs in with the remembered login, if the user wants that and signed in by hand within 15 days. */
export async function handleAutoLogin(remembered?: RememberedLogin): Promise<AutoLogin> {
  try {
    return await tryAutoLogin(remembered)
  } catch (error) {
    // Only the message: an error may carry the request, and with it the password.
    console.warn('自动登录失败:', error instanceof Error ? error.message : '')
    return { canAutoLogin: false, isReturning: error instanceof SessionLost }
  }
}

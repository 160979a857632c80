import { ask, post } from '@/common/request'

/** The signed-in user, as the login answers. */
export interface User {
  id: string
  userName: string
  accountName: string
  enterpriseCode: string
  enterpriseName: string
  phone?: string
  isMall?: string
  /** "001" owner or administrator, "004" salesman with a vehicle warehouse, "005" warehouse keeper, others staff. */
  userTypeCode?: string
  uuid?: string
  mallEnterpriseCode?: string
}

/** Signing in by hand or automatically, with a password or with a code sent to the phone. */
export type Credentials =
  | { loginWay: 0; userName: string; password: string }
  | { loginWay: 1; phone: string; smsVerificationCode: string }

export interface LoginRequest {
  loginType: 1
  isAutoLogin: boolean
  isMobile: true
  appVersion: string
  deviceInfo: string
}

/** Without the loading indicator a refusal shows nothing: the automatic login words its own. */
export const login = (request: LoginRequest & Credentials, showLoading: boolean) =>
  post<User & { mallPassword?: string }>('/erpnew/c/wkxgl31jfc/loginValidate.html', request, { showLoading })

export const sendLoginCode = (phone: string) =>
  ask('/erpnew/c/wkxgl31jfc/getVerificationCodeLogin.html', { phone })

export const signInToMall = (username: string, password: string, showLoading: boolean) =>
  ask<{ tokenHead: string; token: string }>(
    '/mall/sso/login',
    { username, password },
    { showLoading, formEncoded: true },
  )

export interface Advert {
  picUrl: string
}

export const listAdverts = (broadcastDate: string) =>
  ask<Advert[]>('/erpnew/account/c/wkxgl31jfc/login/new/getAdvertisement', { isMobile: 'Y', broadcastDate })

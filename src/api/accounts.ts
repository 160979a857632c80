import { ask } from '@/common/request'
import { busy, ERP } from './calls'
import type { YesNo } from './enterprise'
import type { LoginRequest, User } from './session'

/** `isMethod` "Y": the phone belongs to a formal account already, and no code was sent. */
export const sendTrialCode = (phone: string) =>
  ask<{ isMethod?: YesNo }>('/erpnew/c/wkxgl31jfc/getVerificationCodeNoLogin.html', { phone })

export type TrialRequest = Pick<LoginRequest, 'isMobile' | 'appVersion' | 'deviceInfo'> & {
  phone: string
  verifyCode: string
}

export const registerTrial = (request: TrialRequest) =>
  ask<User & { mallPassword?: string }>('/erpnew/c/wkxgl31jfc/trialUserReg.html', request, {
    showLoading: true,
  })

export interface PasswordChange {
  userName: string
  phone: string
  /** From the answer that sent the code; empty when none was sent. */
  enterpriseCode: string
  code: string
  password: string
}

interface PasswordCalls {
  findPhone(userName: string): Promise<{ phone?: string }>
  sendCode(userName: string, phone: string): Promise<{ phone?: string; enterpriseCode?: string }>
  save(change: PasswordChange): Promise<unknown>
}

/** For the signed-in user, who is named by his display name. */
export const ownPassword: PasswordCalls = {
  findPhone: (userName) => ask('/erpnew/c/wkxgl31jfc/getPhone.html', { userName }, busy),

  sendCode: (userName) => ask('/erpnew/c/wkxgl31jfc/getVerificationCode.html', { userName }),

  save: ({ userName, password, code }) =>
    ask(
      '/erpnew/c/wkxgl31jfc/updatePassword.html',
      { userName, newPassWord: password, verificationCode: code },
      busy,
    ),
}

/** Before a login, when the user is named by his login name. */
export const forgottenPassword: PasswordCalls = {
  findPhone: (userName) => ask('/erpnew/c/wkxgl31jfc/getPhoneByAccountName.html', { userName }, busy),

  sendCode: (userName, phone) =>
    ask('/erpnew/c/wkxgl31jfc/getVerificationCodeForApp.html', { phone, userName }),

  save: ({ userName, phone, enterpriseCode, code, password }) =>
    ask(
      '/erpnew/c/wkxgl31jfc/updatePasswordForApp.html',
      { userName, phone, passWord: password, smsVerificationCode: code, enterpriseCode },
      busy,
    ),
}

/** Lets the watch that showed the code sign in to this user's account. */
export const confirmWatchLogin = (request: { scanID: string }) =>
  ask(`${ERP}customer/updateCustomerUserByUserID.html`, request, busy)

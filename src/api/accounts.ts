import { ask } from '@/common/request'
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

interface Receiver {
  phone?: string
}

/** For the signed-in user, who is named by his display name. */
export const ownPassword = {
  findPhone: (userName: string) =>
    ask<Receiver>('/erpnew/c/wkxgl31jfc/getPhone.html', { userName }, { showLoading: true }),

  sendCode: (userName: string) =>
    ask<Receiver>('/erpnew/c/wkxgl31jfc/getVerificationCode.html', { userName }),

  save: (change: { userName: string; newPassWord: string; verificationCode: string }) =>
    ask('/erpnew/c/wkxgl31jfc/updatePassword.html', change, { showLoading: true }),
}

/** Before a login: the user is named by his login name. */
export const forgottenPassword = {
  findPhone: (userName: string) =>
    ask<Receiver>('/erpnew/c/wkxgl31jfc/getPhoneByAccountName.html', { userName }, { showLoading: true }),

  sendCode: (phone: string, userName: string) =>
    ask<Receiver & { enterpriseCode?: string }>('/erpnew/c/wkxgl31jfc/getVerificationCodeForApp.html', {
      phone,
      userName,
    }),

  save: (change: {
    userName: string
    phone: string
    passWord: string
    smsVerificationCode: string
    enterpriseCode: string
  }) => ask('/erpnew/c/wkxgl31jfc/updatePasswordForApp.html', change, { showLoading: true }),
}

/** Lets the watch that showed the code sign in to this user's account. */
export const confirmWatchLogin = (request: { scanID: string }) =>
  ask('/erpnew/account/c/wkxgl31jfc/customer/updateCustomerUserByUserID.html', request, { showLoading: true })

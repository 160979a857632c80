/*
 * Gives out phone numbers, sends verification codes, changes passwords and closes accounts. A user
 * who is signed in has to name himself, while somebody who isn't is found by his account name;
 * after that both ways share the same steps. A code goes to the user's phone first, and
 * setPassword hands it to the sessions before it writes the new password.
 */
import type { Staff } from '../company/people.ts'
import { ACCOUNT, anyone, Refusal, signedIn, type Area, type Call, type UserCall } from '../route.ts'

function byAccountName({ company, body }: Call): Staff {
  const user = company.userBy('accountName', body.userName)
  if (!user) throw new Refusal('用户名不存在')
  return user
}

/** Signed in, a user asks for himself; the client names him by his display name. */
function self({ user, body }: UserCall): Staff {
  if (body.userName !== user.userName) throw new Refusal('只能修改自己的密码')
  return user
}

function setPassword({ sessions }: Call, user: Staff, password: unknown, code: unknown) {
  // The form is checked before the code is used, so a password that is refused here doesn't cost
  // the user his code.
  if (!/^[a-z\d]{1,16}$/i.test(String(password))) throw new Refusal('密码只能是1~16个字母或数字')
  // If this throws, the old password stays.
  sessions.useCode(user.phone, code)
  user.password = String(password)
}

export default {
  [`${ACCOUNT}getPhone.html`]: signedIn((call) => ({ phone: self(call).phone })),
  [`${ACCOUNT}getVerificationCode.html`]: signedIn((call) => {
    const { phone } = self(call)
    call.sessions.sendCode(phone)
    return { phone }
  }),
  [`${ACCOUNT}updatePassword.html`]: signedIn((call) =>
    setPassword(call, self(call), call.body.newPassWord, call.body.verificationCode),
  ),

  [`${ACCOUNT}getPhoneByAccountName.html`]: anyone((call) => ({ phone: byAccountName(call).phone })),
  [`${ACCOUNT}getVerificationCodeForApp.html`]: anyone((call) => {
    const { phone } = byAccountName(call)
    call.sessions.sendCode(phone)
    return { phone, enterpriseCode: call.company.enterpriseCode }
  }),
  [`${ACCOUNT}updatePasswordForApp.html`]: anyone((call) =>
    setPassword(call, byAccountName(call), call.body.passWord, call.body.smsVerificationCode),
  ),

  [`${ACCOUNT}cancelAcount.html`]: signedIn(({ sessions, user, body }) => {
    if (body.accountName !== user.accountName || body.userID !== user.id)
      throw new Refusal('请输入正确的登录名')
    // The account is kept but disabled. Ending its sessions as well stops phones that are still
    // signed in.
    user.isEnabled = 'N'
    sessions.end(user)
  }),
} satisfies Area

/*
 * Signs people in, by password or by a code sent to their phone, and sets up trial users and the
 * mall session. The login and the trial registration both end in signIn, which opens the session
 * and pairs the answer with its cookie. Codes must be sent by one of the two sending routes before
 * a login can use them up; the sessions object holds that state between requests.
 */
import { randomUUID } from 'node:crypto'
import { createPerson, type Staff } from '../company/people.ts'
import { ACCOUNT, anyone, BUSINESS, Refusal, signedIn, WithCookies, type Area, type Call } from '../route.ts'

/**
 * Both sending a code and logging in with it pass through here, so an unbound number is refused at
 * either step.
 */
function ownerOf({ company }: Call, phone: unknown): Staff {
  const user = company.userBy('phone', phone)
  if (!user) throw new Refusal('该手机号未绑定账号')
  return user
}

function checkCredentials(call: Call): Staff {
  const { company, sessions, body } = call
  // Number() lets the login way arrive as 1 or '1'; whatever else comes is treated as a login by
  // password.
  if (Number(body.loginWay) === 1) {
    const user = ownerOf(call, body.phone)
    // The result isn't looked at, so a wrong code stops the login only by useCode throwing.
    sessions.useCode(user.phone, body.smsVerificationCode)
    return user
  }
  const user = company.userBy('accountName', body.userName)
  // An unknown name and a wrong password get the same answer.
  if (!user || user.password !== body.password) throw new Refusal('用户名或密码错误')
  return user
}

/** What every login answers, with the cookie of the new session. */
function signIn({ company, sessions }: Call, user: Staff, former?: { uuid?: string }) {
  const { cookie, uuid } = sessions.signIn(user, former)
  const { id, userName, accountName, phone, userTypeCode, mallPassword, isTrial } = user
  const { enterpriseCode, enterpriseName, mallEnterpriseCode } = company
  // A trial user is marked as having no mall.
  const person = { id, userName, accountName, phone, userTypeCode, isMall: isTrial ? 'N' : 'Y', uuid }
  const enterprise = { enterpriseCode, enterpriseName, mallEnterpriseCode, mallPassword }
  return new WithCookies({ ...person, ...enterprise }, { SESSION: cookie })
}

export default {
  [`${ACCOUNT}loginValidate.html`]: anyone((call) => {
    // Only a real true counts, not the text 'true'. Then the uuid the client kept is passed on to
    // the session; otherwise signIn gets no former one.
    const isAutoLogin = call.body.isAutoLogin === true
    return signIn(call, checkCredentials(call), isAutoLogin ? { uuid: call.headers['auth-uuid'] } : undefined)
  }),

  [`${ACCOUNT}getVerificationCodeLogin.html`]: anyone((call) => {
    call.sessions.sendCode(ownerOf(call, call.body.phone).phone)
  }),

  [`${ACCOUNT}getVerificationCodeNoLogin.html`]: anyone(({ company, sessions, body }) => {
    // A number must be a 1 followed by exactly ten digits.
    if (!/^1\d{10}$/.test(body.phone)) throw new Refusal('请输入有效手机号')
    const user = company.userBy('phone', body.phone)
    // A regular user gets 'Y' and no code. Unknown numbers and returning trial users get a code
    // and 'N'.
    if (user && !user.isTrial) return { isMethod: 'Y' }
    sessions.sendCode(body.phone)
    return { isMethod: 'N' }
  }),

  // A trial user looks at this very company, as its owner would.
  [`${ACCOUNT}trialUserReg.html`]: anyone((call) => {
    const { company, sessions, body } = call
    const { phone, verifyCode } = body
    // The code is used before the staff is touched, so a failed code creates no user.
    sessions.useCode(phone, verifyCode)
    let user = company.userBy('phone', phone)
    if (!user) {
      const person = {
        accountName: phone,
        userName: '体验用户',
        userTypeCode: '001',
        phone,
        password: randomUUID(),
      }
      // The number grows with the staff list: with 8 people the new one gets 1009, and the push
      // below makes the next one 1010.
      user = { ...createPerson(person, 1001 + company.staff.length), isTrial: true }
      company.staff.push(user)
    }
    return signIn(call, user)
  }),

  '/mall/sso/login': anyone(({ company, sessions, body }) => {
    // The mall compares mallPassword, which signIn hands out with the login, and not the user's
    // own password.
    const user = company.userBy('accountName', body.username)
    if (!user || user.mallPassword !== body.password) throw new Refusal('商城用户名或密码错误')
    return new WithCookies({ tokenHead: 'Bearer ', token: sessions.signInToMall(user) }, { MALL: '1' })
  }),

  // Asked for before anyone signs in; the cookie is a visitor's and opens nothing.
  [`${BUSINESS}login/new/getAdvertisement`]: anyone(
    ({ company, origin }) =>
      new WithCookies(
        company.files.named('advert').map((path) => ({ picUrl: origin + path })),
        { VISITOR: '1' },
      ),
  ),

  // The code of a watch that wants to sign in; there is no watch here, so any code will do.
  [`${BUSINESS}customer/updateCustomerUserByUserID.html`]: signedIn(({ body }) => {
    if (!body.scanID) throw new Refusal('二维码无效，请重新扫码')
  }),
} satisfies Area

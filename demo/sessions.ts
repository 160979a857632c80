import { randomBytes, randomInt, randomUUID } from 'node:crypto'
import { now } from './clock.ts'
import type { Staff } from './company/people.ts'
import { Refusal } from './route.ts'

const CODE_LIFE = 5 * 60_000
const token = () => randomBytes(24).toString('base64url')

/**
 * Who is signed in. A user has one `uuid`, renewed by every login by hand, so that only the last phone he
 * signed in on goes on working. An automatic login keeps it: the phone goes on sending the one it has.
 */
export class Sessions {
  private readonly byCookie = new Map<string, { user: Staff; uuid: string }>()
  private readonly byMallToken = new Map<string, Staff>()
  private readonly uuids = new Map<string, string>()
  private readonly codes = new Map<string, { code: string; until: number }>()

  signIn(user: Staff, former?: { uuid?: string }): { cookie: string; uuid: string } {
    // After a restart of this server the phone's own uuid is as good as a new one: the password was right.
    const uuid = (former && (this.uuids.get(user.id) ?? former.uuid)) || randomUUID()
    const cookie = token()
    this.uuids.set(user.id, uuid)
    this.byCookie.set(cookie, { user, uuid: former?.uuid || uuid })
    return { cookie, uuid }
  }

  /** `uuid` is what the caller sent; GET requests send none and are known by their cookie alone. */
  userOf(cookie: string | undefined, uuid: string | undefined): Staff {
    const session = cookie ? this.byCookie.get(cookie) : undefined
    if (!session) throw new Refusal('登录失效，请重新登录', 'B1615')
    const { user } = session
    if ((uuid ?? session.uuid) !== this.uuids.get(user.id))
      throw new Refusal('该账号已在别的手机登录', 'AUTH_INVALID_UUID')
    return user
  }

  /** Forgets the user's logins, as after a long time or with his account. */
  end(user: Staff) {
    for (const [cookie, session] of this.byCookie) if (session.user === user) this.byCookie.delete(cookie)
    for (const [key, owner] of this.byMallToken) if (owner === user) this.byMallToken.delete(key)
  }

  signInToMall(user: Staff): string {
    const key = token()
    this.byMallToken.set(key, user)
    return key
  }

  mallUserOf(authorization = ''): Staff {
    const user = this.byMallToken.get(authorization.replace(/^Bearer ?/, ''))
    if (!user) throw new Refusal('暂未登录商城或登录已经过期', 401)
    return user
  }

  /** There is no text-message service here: the code stands in the window where the server runs. */
  sendCode(phone: string) {
    const code = String(randomInt(100_000, 1_000_000))
    this.codes.set(phone, { code, until: now().valueOf() + CODE_LIFE })
    console.log(`验证码 ${phone}: ${code}`)
  }

  lastCode(phone: string): string | undefined {
    return this.codes.get(phone)?.code
  }

  checkCode(phone: string, code: unknown) {
    const sent = this.codes.get(phone)
    if (!sent || sent.code !== String(code) || sent.until < now().valueOf())
      throw new Refusal('验证码错误或已失效，请重新获取')
  }

  /** A code that lets somebody in is good once. */
  useCode(phone: string, code: unknown) {
    this.checkCode(phone, code)
    this.codes.delete(phone)
  }
}

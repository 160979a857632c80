import type { Company } from './company.ts'
import type { Staff } from './company/people.ts'
import type { Sessions } from './sessions.ts'

export interface Call {
  company: Company
  sessions: Sessions
  path: string
  query: Record<string, string>
  // What a client sends is anything; a handler takes from it what it needs.
  body: Record<string, any>
  headers: Record<string, string | undefined>
  /** Where the caller reached this server; addresses of pictures and pages begin with it. */
  origin: string
}
export type UserCall = Call & { user: Staff }

type Answer = unknown
export type Route =
  | { needs: 'nobody'; handle: (call: Call) => Answer }
  | { needs: 'user' | 'mallUser'; handle: (call: UserCall) => Answer }

/** Paths and what answers them. A path that ends with "*" takes everything that begins with it. */
export type Area = Record<string, Route>

/** For callers who are not signed in (yet). */
export const anyone = (handle: (call: Call) => Answer): Route => ({ needs: 'nobody', handle })
/** For a signed-in user: the session cookie and, with POST, the login's `auth-uuid` are checked. */
export const signedIn = (handle: (call: UserCall) => Answer): Route => ({ needs: 'user', handle })
/** For the mall's own paths, which know the user by the token of the mall sign-in. */
export const inMall = (handle: (call: UserCall) => Answer): Route => ({ needs: 'mallUser', handle })

/** What the server says no to; the user reads the message. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly code: number | string = 'B0001',
  ) {
    super(message)
  }
}

/** Some calls carry a part of their body as a JSON text. */
export function fromJson<T = unknown>(text: unknown): T {
  try {
    return JSON.parse(String(text))
  } catch {
    throw new Refusal('请求内容无法读取')
  }
}

/** An answer that is no envelope: a picture, a page. */
export class Plain {
  constructor(
    readonly type: string,
    readonly content: string | Uint8Array,
  ) {}
}

/** The data of an answer that also sets cookies. */
export class WithCookies {
  constructor(
    readonly data: unknown,
    readonly cookies: Record<string, string>,
  ) {}
}

/** Where the paths begin of the calls about accounts, and of most others. */
export const ACCOUNT = '/erpnew/c/wkxgl31jfc/'
export const BUSINESS = '/erpnew/account/c/wkxgl31jfc/'

import { ACCOUNT, BUSINESS } from './route.ts'
import type { DemoServer } from './server.ts'

/** What a signed-in phone sends with its calls. */
export interface Phone {
  cookie: string
  uuid: string
}

/** Sends a call as the app would. */
export async function send(
  server: DemoServer,
  path: string,
  body: object = {},
  phone?: Phone,
  method = 'POST',
) {
  const isPost = method === 'POST'
  const headers = {
    'content-type': 'application/json;charset=utf-8',
    cookie: phone?.cookie ?? '',
    ...(isPost && { 'auth-uuid': phone?.uuid ?? '' }),
  }
  const answer = await server.answer({ method, path, headers, body: isPost ? JSON.stringify(body) : '' })
  const cookie = [answer.headers['set-cookie'] ?? []].flat().join(',').replace(/\s/g, '')
  return { cookie, ...JSON.parse(String(answer.body)) }
}

/** By hand or, for a phone that was signed in before, automatically: then it keeps its uuid. */
export async function signIn(server: DemoServer, userName: string, former?: Phone): Promise<Phone> {
  const login = { loginWay: 0, userName, password: 'demo123', isAutoLogin: !!former }
  const { cookie, data } = await send(
    server,
    `${ACCOUNT}loginValidate.html`,
    login,
    former && { ...former, cookie: '' },
  )
  return { cookie, uuid: former?.uuid ?? data.uuid }
}

/** Signs a user in and answers a function that sends his calls, most of which are business calls. */
export async function phoneOf(server: DemoServer, userName: string) {
  const phone = await signIn(server, userName)
  return (path: string, body?: object) =>
    send(server, path.startsWith('/') ? path : BUSINESS + path, body, phone)
}

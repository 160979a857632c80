import type { DemoServer } from './server.ts'

export const BUSINESS = '/erpnew/account/c/wkxgl31jfc/'

/** Signs a user in and answers a function that sends a call as his phone would. */
export async function phoneOf(server: DemoServer, userName: string) {
  const login = { loginWay: 0, userName, password: 'demo123', isAutoLogin: false }
  const headers = { 'content-type': 'application/json', cookie: '', 'auth-uuid': '' }
  const post = (path: string, body: object) =>
    server.answer({ method: 'POST', path, headers, body: JSON.stringify(body) })
  const answer = await post('/erpnew/c/wkxgl31jfc/loginValidate.html', login)
  headers.cookie = String(answer.headers['set-cookie'])
  headers['auth-uuid'] = JSON.parse(String(answer.body)).data.uuid

  return async (path: string, body: object = {}) => {
    const { body: text } = await post(path.startsWith('/') ? path : BUSINESS + path, body)
    return JSON.parse(String(text))
  }
}

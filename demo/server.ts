import { accounts } from './areas/accounts.ts'
import { files } from './areas/files.ts'
import { filterSources } from './areas/filterSources.ts'
import { home } from './areas/home.ts'
import { hostedPages } from './areas/hostedPages.ts'
import { masterRecords } from './areas/masterRecords.ts'
import { menus } from './areas/menus.ts'
import { messages } from './areas/messages.ts'
import { newChoosers } from './areas/newChoosers.ts'
import { onlinePayment } from './areas/onlinePayment.ts'
import { referral } from './areas/referral.ts'
import { saleEntry } from './areas/saleEntry.ts'
import { saleGoods } from './areas/saleGoods.ts'
import { saleHistory } from './areas/saleHistory.ts'
import { saleTypes } from './areas/saleTypes.ts'
import { session } from './areas/session.ts'
import { settlement } from './areas/settlement.ts'
import { settings } from './areas/settings.ts'
import { Company } from './company.ts'
import { Control, type Fault } from './control.ts'
import { Plain, Refusal, WithCookies, type Area, type Call, type Route } from './route.ts'
import { Sessions } from './sessions.ts'

const routes: Area = {
  ...session,
  ...accounts,
  ...settings,
  ...home,
  ...menus,
  ...messages,
  ...referral,
  ...saleEntry,
  ...saleGoods,
  ...saleTypes,
  ...saleHistory,
  ...settlement,
  ...onlinePayment,
  ...newChoosers,
  ...filterSources,
  ...masterRecords,
  ...files,
  ...hostedPages,
}
const families = Object.entries(routes)
  .filter(([path]) => path.endsWith('*'))
  .map(([path, route]) => ({ start: path.slice(0, -1), route }))
// Some calls of the client hold a double slash.
const routeOf = (path: string): Route | undefined =>
  routes[path.replaceAll('//', '/')] ?? families.find(({ start }) => path.startsWith(start))?.route

export interface Request {
  method: string
  path: string
  query?: Record<string, string>
  headers?: Record<string, string | undefined>
  body?: string | Uint8Array<ArrayBuffer>
}

export interface Response {
  status: number
  headers: Record<string, string | string[]>
  body: string | Uint8Array
  /** The connection breaks instead: a test asked for a lost answer. */
  lost?: boolean
}

async function readBody({ headers = {}, body = '' }: Request): Promise<Record<string, unknown>> {
  const type = headers['content-type'] ?? ''
  if (!body.length) return {}
  try {
    if (type.startsWith('multipart/form-data') || type.startsWith('application/x-www-form-urlencoded'))
      return Object.fromEntries(
        await new globalThis.Response(body, { headers: { 'content-type': type } }).formData(),
      )
    return JSON.parse(typeof body === 'string' ? body : new TextDecoder().decode(body)) ?? {}
  } catch {
    throw new Refusal('请求内容无法读取')
  }
}

/** The client joins the cookies of an answer with "," and sends them so, attributes included. */
const sessionCookie = (header = '') => /(?:^|[,;]\s*)SESSION=([^,;]*)/.exec(header)?.[1]

export function createDemoServer({ password = 'demo123', allowControl = false } = {}) {
  const company = new Company(password)
  const sessions = new Sessions()
  const control = allowControl ? new Control(company, sessions) : undefined

  function handle(route: Route, call: Call, method: string) {
    if (route.needs === 'nobody') return route.handle(call)
    const { headers } = call
    const user =
      route.needs === 'mallUser'
        ? sessions.mallUserOf(headers.authorization)
        : sessions.userOf(
            sessionCookie(headers.cookie),
            method === 'POST' ? (headers['auth-uuid'] ?? '') : undefined,
          )
    return route.handle({ ...call, user })
  }

  async function work(request: Request): Promise<Response> {
    const { method, path, query = {}, headers = {} } = request
    const json = (envelope: object, extra: Response['headers'] = {}): Response => ({
      status: 200,
      headers: { 'content-type': 'application/json;charset=utf-8', ...extra },
      body: JSON.stringify(envelope),
    })
    try {
      const origin = `${headers['x-forwarded-proto'] ?? 'http'}://${headers.host ?? 'localhost'}`
      const call: Call = { company, sessions, path, query, headers, origin, body: await readBody(request) }
      if (control && path === '/demo/control') return json({ code: 0, data: control.handle(call) ?? null })

      const route = routeOf(path)
      if (!route) throw new Refusal(`演示公司没有这个接口：${path}`, 404)
      const answer = await handle(route, call, method)
      if (answer instanceof Plain)
        return {
          status: 200,
          headers: { 'content-type': answer.type, 'x-content-type-options': 'nosniff' },
          body: answer.content,
        }
      const [data, cookies] = answer instanceof WithCookies ? [answer.data, answer.cookies] : [answer, {}]
      return json(
        { code: path.startsWith('/mall') ? 200 : 0, message: '操作成功', data: data ?? null },
        {
          'set-cookie': Object.entries(cookies).map(([name, value]) => `${name}=${value}; Path=/; HttpOnly`),
        },
      )
    } catch (error) {
      if (error instanceof Refusal) return json({ code: error.code, message: error.message, data: null })
      console.error(path, error)
      return json({ code: 500, message: '演示公司出错了，请看服务窗口', data: null })
    }
  }

  async function answer(request: Request): Promise<Response> {
    const fault: Fault | undefined = control?.faultOf(request.path)
    if (fault?.delay) await new Promise((resolve) => setTimeout(resolve, fault.delay))
    if (fault?.code !== undefined) {
      const { code, message = '' } = fault
      return {
        status: 200,
        headers: { 'content-type': 'application/json' },
        body: JSON.stringify({ code, message }),
      }
    }
    const response = await work(request)
    if (fault?.isBroken)
      return { status: 200, headers: { 'content-type': 'text/html' }, body: '<html>502 Bad Gateway' }
    return fault?.isLost ? { ...response, lost: true } : response
  }

  return { company, sessions, answer }
}

export type DemoServer = ReturnType<typeof createDemoServer>

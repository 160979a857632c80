/*
 * Ties a company, its sessions and, if allowed, the test controls together and gives out one
 * function that turns a request into a response. Faults are applied around the work, the work
 * finds the route and its user, and the result or a thrown error is wrapped into an envelope. The
 * table of routes is built once when the module loads and is shared by the servers, while company
 * and sessions belong to one server each.
 */
import { Company } from './company.ts'
import { Control, type Fault } from './control.ts'
import { Plain, Refusal, WithCookies, type Area, type Call, type Route } from './route.ts'
import { Sessions } from './sessions.ts'

/*
 * How a call is answered: `plugin.ts` hands it over to `answer`, which finds its path in one of the files of
 * `areas/`. The function there returns the data, or throws a `Refusal` that the user reads. The company's records
 * are the fields of `company.ts`, its rules lie in `company/`; `lists.ts` searches and pages any list.
 */

const areas = import.meta.glob<Area>('./areas/*.ts', { eager: true, import: 'default' })
const routes = new Map<string, Route>()
for (const [file, area] of Object.entries(areas))
  for (const [path, route] of Object.entries(area)) {
    // Two areas with the same path stop the module from loading, instead of the later one silently
    // winning.
    if (routes.has(path)) throw new Error(`${file} answers ${path}, which another area answers too`)
    routes.set(path, route)
  }

const routeOf = (path: string): Route | undefined =>
  routes.get(path) ?? [...routes].find(([key]) => key.endsWith('*') && path.startsWith(key.slice(0, -1)))?.[1]

interface Request {
  method: string
  path: string
  query?: Record<string, string>
  headers?: Record<string, string | undefined>
  body?: string | Uint8Array<ArrayBuffer>
}

interface Response {
  status: number
  headers: Record<string, string | string[]>
  body: string | Uint8Array
  /** The connection breaks instead: a test asked for a lost answer. */
  lost?: boolean
}

/**
 * An empty body, or a JSON `null`, becomes an empty object. The refusal for unreadable content is
 * thrown inside the `try` of `work`, so the client gets it as an ordinary envelope.
 */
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

const json = (envelope: object, headers: Response['headers'] = {}): Response => ({
  status: 200,
  headers: { 'content-type': 'application/json;charset=utf-8', ...headers },
  body: JSON.stringify(envelope),
})

export function createDemoServer({ password = 'demo123', allowControl = false } = {}) {
  const company = new Company(password)
  const sessions = new Sessions()
  const control = allowControl ? new Control(company, sessions) : undefined

  function handle(route: Route, call: Call, method: string) {
    if (route.needs === 'nobody') return route.handle(call)
    const { headers } = call
    // A POST without the header passes an empty string, not undefined: undefined means "go by the
    // cookie alone", while an empty string matches no uuid and is refused.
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
    const origin = `${headers['x-forwarded-proto'] ?? 'http'}://${headers.host ?? 'localhost'}`
    try {
      const call: Call = { company, sessions, path, query, headers, origin, body: await readBody(request) }
      // Comes before the search for a route, so it needs no signed-in user. `?? null` keeps the
      // `data` key, which JSON would drop for undefined.
      if (control && path === '/demo/control') return json({ code: 0, data: control.handle(call) ?? null })

      // Some calls of the client hold a double slash.
      const route = routeOf(path.replaceAll('//', '/'))
      if (!route) throw new Refusal(`演示公司没有这个接口：${path}`, 404)
      const answer = await handle(route, call, method)
      // Files and pages go out as they are, without an envelope and without passing through
      // `control.written`.
      if (answer instanceof Plain)
        return {
          status: 200,
          headers: { 'content-type': answer.type, 'x-content-type-options': 'nosniff' },
          body: answer.content,
        }
      const [content, cookies] = answer instanceof WithCookies ? [answer.data, answer.cookies] : [answer, {}]
      const data = control ? control.written(content) : content
      return json(
        { code: path.startsWith('/mall') ? 200 : 0, message: '操作成功', data: data ?? null },
        {
          'set-cookie': Object.entries(cookies).map(([name, value]) => `${name}=${value}; Path=/; HttpOnly`),
        },
      )
    } catch (error) {
      // A refusal is an expected answer with its own code. Anything else is logged and told as
      // 500, but in both cases the HTTP status stays 200 and the client has to read `code`.
      if (error instanceof Refusal) return json({ code: error.code, message: error.message, data: null })
      console.error(path, error)
      return json({ code: 500, message: '演示公司出错了，请看服务窗口', data: null })
    }
  }

  async function answer(request: Request): Promise<Response> {
    const fault: Fault | undefined = control?.faultOf(request.path)
    if (fault?.delay) await new Promise((resolve) => setTimeout(resolve, fault.delay))
    if (fault?.code !== undefined) return json({ code: fault.code, message: fault.message ?? '' })
    // The order matters: a fault with a code answers before the call is carried out, while a
    // broken or lost answer comes after it. In the latter case the records may have changed
    // although the client learns nothing of it.
    const response = await work(request)
    if (fault?.isBroken)
      return { status: 200, headers: { 'content-type': 'text/html' }, body: '<html>502 Bad Gateway' }
    return fault?.isLost ? { ...response, lost: true } : response
  }

  return { company, answer }
}

export type DemoServer = ReturnType<typeof createDemoServer>

import type { IncomingMessage, ServerResponse } from 'node:http'
import { fileURLToPath } from 'node:url'
import { runnerImport, type Plugin, type PreviewServer, type ProxyOptions, type ViteDevServer } from 'vite'
import { madeUpBluetooth } from './printer/bluetooth.ts'
import type { createDemoServer, DemoServer } from './server.ts'

const FAMILIES =
  '^/(erpnew|Account|mall|mall-crm|mall-app|mall-app-single|android|erpReport|korvischool|korvimall|korvimallsingle|kv)/'
/** The demo's own paths. */
const OWN = ['/demo/control', '/demo/strip']
const SERVER = fileURLToPath(new URL('./server.ts', import.meta.url))

type ServerModule = { createDemoServer: typeof createDemoServer }

/*
 * Page script may neither send `Cookie` nor read `Set-Cookie`. So the app sends `x-cookie`, which takes the
 * place of the browser's own cookies, and gets the cookies of the answer as `x-set-cookie`: a JSON array of
 * "name=value" texts. Requests without `x-cookie` (frames, pictures) stay as the browser made them.
 */
function takeCookie(headers: IncomingMessage['headers']): boolean {
  const cookie = headers['x-cookie']
  if (cookie === undefined) return false
  delete headers['x-cookie']
  headers.cookie = String(cookie)
  return true
}

function giveCookies(headers: Record<string, number | string | string[] | undefined>) {
  const cookies = [headers['set-cookie'] ?? []].flat().map((cookie) => String(cookie).split(';')[0]!.trim())
  delete headers['set-cookie']
  if (cookies.length) headers['x-set-cookie'] = JSON.stringify(cookies)
}

async function readAll(request: IncomingMessage): Promise<Uint8Array<ArrayBuffer>> {
  const chunks: Uint8Array[] = []
  for await (const chunk of request) chunks.push(chunk)
  return new Uint8Array(Buffer.concat(chunks))
}

function readablePath(pathname: string) {
  try {
    return decodeURI(pathname)
  } catch {
    return undefined
  }
}

async function answer(
  server: DemoServer,
  request: IncomingMessage,
  response: ServerResponse,
  isApp: boolean,
) {
  const { pathname, searchParams } = new URL(request.url!, 'http://localhost')
  const path = readablePath(pathname)
  if (path === undefined) return response.writeHead(400).end()
  const { status, headers, body, lost } = await server.answer({
    method: request.method!,
    path,
    query: Object.fromEntries(searchParams),
    headers: request.headers as Record<string, string | undefined>,
    body: await readAll(request),
  })
  if (lost) {
    // The head still goes out: without it the browser itself would send the request a second time.
    response.writeHead(status, { 'content-length': 1000 })
    return response.write('{', () => request.socket.destroy())
  }
  if (isApp) giveCookies(headers)
  response.writeHead(status, headers).end(body)
}

const toRealServer = (target: string): ProxyOptions => ({
  target,
  changeOrigin: true,
  configure(proxy) {
    const fromApp = new WeakSet<IncomingMessage>()
    proxy.on('start', (request) => {
      if (!takeCookie(request.headers)) return
      fromApp.add(request)
      // A phone sends none, and a server may refuse a stranger's.
      delete request.headers.origin
      delete request.headers.referer
    })
    proxy.on('proxyRes', (answer, request) => void (fromApp.has(request) && giveCookies(answer.headers)))
  },
})

export interface DemoApi {
  /** Puts a new company in the place of the one so far. */
  startAnew: () => Promise<DemoServer>
}

/**
 * Puts a company behind the client's paths: the made-up one of this folder or, with SERVER_ORIGIN set, a
 * real server. DEMO_PASSWORD is the password of all demo accounts; DEMO_CONTROL=1 lets tests cause trouble.
 */
export function demoCompany(): Plugin<DemoApi> {
  const { SERVER_ORIGIN, DEMO_PASSWORD } = process.env
  const allowControl = process.env.DEMO_CONTROL === '1'
  const isOurs = new RegExp(FAMILIES)
  const api: DemoApi = { startAnew: () => Promise.reject(new Error('No demo company runs here')) }

  function serve(vite: ViteDevServer | PreviewServer, load: () => Promise<ServerModule>) {
    let loaded: ServerModule | undefined
    let server: DemoServer | undefined
    async function ready(): Promise<DemoServer> {
      const module = await load()
      if (!server || module !== loaded) {
        server = module.createDemoServer({ password: DEMO_PASSWORD || undefined, allowControl })
        // Half a second of work: the first user waits for it, but tests measure times.
        if (allowControl) void server.company.book
      }
      loaded = module
      return server
    }
    api.startAnew = () => {
      server = undefined
      return ready()
    }

    vite.middlewares.use(async (request, response, next) => {
      const url = request.url ?? ''
      if (!isOurs.test(url) && !OWN.includes(url.split('?')[0]!)) return next()
      try {
        await answer(await ready(), request, response, takeCookie(request.headers))
      } catch (error) {
        // Who has gone on meanwhile, as with a reload, waits for no answer.
        if (!response.destroyed) next(error)
      }
    })
    // Ready before the first call, with which a failure shows. Tests ask for a company themselves.
    if (!allowControl) vite.httpServer?.once('listening', () => void ready().catch(() => {}))
  }

  return {
    name: 'demo-company',
    api,
    config: () =>
      SERVER_ORIGIN ? { server: { proxy: { [FAMILIES]: toRealServer(SERVER_ORIGIN) } } } : undefined,
    // A visitor has no receipt printer. A build never gets this one.
    transformIndexHtml: (_, { server }) =>
      server && !SERVER_ORIGIN
        ? [{ tag: 'script', children: `(${madeUpBluetooth})()`, injectTo: 'head' }]
        : undefined,
    configureServer(vite) {
      // Loaded anew after a change of its files: the company can be edited while it runs.
      if (!SERVER_ORIGIN) serve(vite, () => vite.ssrLoadModule(SERVER) as Promise<ServerModule>)
    },
    configurePreviewServer(vite) {
      if (SERVER_ORIGIN) return
      const module = runnerImport<ServerModule>(SERVER).then((loaded) => loaded.module)
      serve(vite, () => module)
    },
  }
}

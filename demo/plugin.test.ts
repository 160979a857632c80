// @vitest-environment node
import { once } from 'node:events'
import { createServer, request } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { ViteDevServer } from 'vite'
import { expect, it } from 'vitest'
import { demoCompany } from './plugin.ts'

it('tells of a company that fails, but not of a page that went away while the company got ready', async () => {
  const faults: unknown[] = []
  let isReady = Promise.resolve()
  const server = createServer()
  const { configureServer } = demoCompany() as { configureServer: (vite: ViteDevServer) => void }
  configureServer({
    middlewares: {
      // Each handler becomes a listener on a plain HTTP server. Its third argument plays `next`:
      // it notes the error and ends the response, so that the caller still gets an answer.
      use: (handle: (...args: unknown[]) => Promise<void>) =>
        server.on('request', (request, response) =>
          handle(request, response, (error: unknown) => {
            faults.push(error)
            response.end()
          }),
        ),
    },
    ssrLoadModule: async () => {
      // Read anew with each request, so a promise put here later holds back the next one.
      await isReady
      return { createDemoServer: () => ({ answer: () => Promise.reject(new Error('broken')) }) }
    },
  } as unknown as ViteDevServer)
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  const call = () => request({ port, host: '127.0.0.1', method: 'POST', path: '/erpnew/any.html' }).end('{}')

  await once(call(), 'response')
  expect(faults).toEqual([new Error('broken')])

  let open = () => {}
  isReady = new Promise((resolve) => (open = resolve))
  // Destroying a request can emit an error, which without a listener would be thrown and fail the
  // test.
  const left = call().on('error', () => {})
  const [, response] = await once(server, 'request')
  left.destroy()
  // The plugin looks at `response.destroyed` when the failure arrives, so the close must come
  // before `open()`.
  await once(response, 'close')
  open()
  // No event tells that a fault was left out, so the rejection gets 50 ms to come through.
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(faults).toHaveLength(1)
  server.close()
})

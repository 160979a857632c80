/*
 * Installs the packages if need be, starts a Vite development server and prints where to open the
 * app.
 */
import { installPackages, root } from './packages.mjs'

installPackages()
process.chdir(root)
/**
 * A static import would be resolved before installPackages has run, and fail on a fresh clone.
 */
const { createServer } = await import('vite')
// What the first page needs is compiled while the browser opens.
const warmup = {
  clientFiles: ['./src/main.ts', './src/pages/login/{ad,index}/page.vue'],
  ssrFiles: ['./demo/{areas,company}/*.ts'],
}
const server = await createServer({ server: { warmup } })
await server.listen()

const { SERVER_ORIGIN, DEMO_PASSWORD } = process.env
const { local = [], network = [] } = server.resolvedUrls ?? {}
console.log(`
  鹭航通         ${local[0]}
  on a phone     ${network[0] ?? 'no network found'}
  ${
    SERVER_ORIGIN
      ? `server         ${SERVER_ORIGIN}`
      : `demo company   sign in as boss, sales, keeper or driver, password ${DEMO_PASSWORD || 'demo123'}`
  }
`)

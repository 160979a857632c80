import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, type Plugin } from 'vite'
import { ahead, setClock } from './clock.ts'

const dayOfTests: Plugin = {
  name: 'day-of-tests',
  transformIndexHtml: () => [
    { tag: 'script', children: `(${setClock})(${ahead})`, injectTo: 'head-prepend' },
  ],
}

/** Builds the client once for all walks, in a folder of its own: several runs may go on at the same time. */
export default async function () {
  process.env.VITE_DEV_PAGES ??= '1'
  const outDir = await mkdtemp(join(tmpdir(), 'luhangtong-'))
  process.env.TEST_BUILD = outDir
  await build({ logLevel: 'warn', plugins: [dayOfTests], build: { outDir, emptyOutDir: true } })
  return () => rm(outDir, { recursive: true })
}

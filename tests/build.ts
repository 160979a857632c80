import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build } from 'vite'

/** Builds the client once for all walks, in a folder of its own: several runs may go on at the same time. */
export default async function () {
  process.env.VITE_DEV_PAGES ??= '1'
  const outDir = await mkdtemp(join(tmpdir(), 'luhangtong-'))
  process.env.TEST_BUILD = outDir
  await build({ logLevel: 'warn', build: { outDir, emptyOutDir: true } })
  return () => rm(outDir, { recursive: true })
}

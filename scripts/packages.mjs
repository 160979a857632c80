import { spawnSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

export const root = fileURLToPath(new URL('..', import.meta.url))

/** Ends with a sentence for the person at the keyboard, not with a stack. */
export function giveUp(/** @type {string} */ sentence) {
  console.error(`\n${sentence}`)
  return process.exit(1)
}

/** @returns {Record<string, { version?: string, optional?: boolean }>} */
function packagesIn(/** @type {string} */ lockFile) {
  try {
    return JSON.parse(readFileSync(`${root}/${lockFile}`, 'utf8')).packages
  } catch {
    return {}
  }
}

/** Installs the packages of the lock file, unless they are all there: after a clone, a pull, a broken install. */
export function installPackages() {
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number)
  if (major < 20 || (major === 20 && minor < 19))
    giveUp(`This needs Node.js 20.19 or newer; here is ${process.version}.`)

  const installed = packagesIn('node_modules/.package-lock.json')
  const isComplete = Object.entries(packagesIn('package-lock.json')).every(
    ([path, { version, optional }]) => !path || optional || installed[path]?.version === version,
  )
  if (isComplete) return
  console.log('Installing packages …')
  // NODE_ENV=production would leave the tools out.
  const { status } = spawnSync('npm', ['ci', '--include=dev', '--loglevel=error'], {
    cwd: root,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  })
  if (status !== 0) giveUp('npm could not install the packages; the reason stands above.')
}

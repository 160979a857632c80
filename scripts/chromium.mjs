import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { giveUp } from './packages.mjs'

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']

/** CHROME_PATH, or the first Chromium on PATH. */
export function findChromium() {
  const { CHROME_PATH, PATH = '' } = process.env
  if (CHROME_PATH) return CHROME_PATH
  return PATH.split(delimiter)
    .flatMap((folder) => NAMES.map((name) => join(folder, name)))
    .find((file) => existsSync(file))
}

/** Without one, pictures of the app show boxes. Where fontconfig is missing, the system has fonts of its own. */
function lacksChineseFont() {
  const { status, stdout } = spawnSync('fc-list', [':lang=zh'], { encoding: 'utf8' })
  return status === 0 && !stdout.trim()
}

/** Finds the browser for the tests; root on Debian or Ubuntu gets what is missing. */
export function installChromium() {
  const isMissing = !findChromium()
  const canInstall = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')
  if (canInstall && (isMissing || lacksChineseFont())) {
    const wanted = [...(isMissing ? ['chromium'] : []), 'fonts-noto-cjk']
    console.log(`Installing ${wanted.join(' and ')} …`)
    const aptGet = (/** @type {string[]} */ ...words) =>
      spawnSync('apt-get', ['-qq', '-o', 'DPkg::Lock::Timeout=300', ...words], {
        stdio: ['ignore', 'ignore', 'inherit'],
        env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
      })
    aptGet('update')
    aptGet('install', '-y', '--no-install-recommends', ...wanted)
  }
  const chromium = findChromium()
  if (!chromium || !existsSync(chromium))
    return giveUp(
      'The walks need Chromium or Chrome: install one, or set CHROME_PATH to the file that starts it.',
    )
  return chromium
}

/*
 * Installs packages and Chromium, then runs Playwright with the config of the bench folder and
 * passes on its exit status.
 */
import { spawnSync } from 'node:child_process'
import { installChromium } from '../scripts/chromium.mjs'
import { installPackages, root } from '../scripts/packages.mjs'

installPackages()
installChromium()
const { status } = spawnSync(
  process.execPath,
  ['node_modules/@playwright/test/cli.js', 'test', '--config=bench'],
  { cwd: root, stdio: 'inherit' },
)
// A run that was ended by a signal has no status, and counts as failed.
process.exitCode = status ?? 1

import { spawnSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { installChromium } from './chromium.mjs'
import { installPackages, root } from './packages.mjs'

installPackages()
installChromium()

const folder = mkdtempSync(join(tmpdir(), 'luhangtong-'))
const total = { passed: 0, failed: 0, skipped: 0 }

/** Runs a test tool, and adds up what its JSON report counts. */
function run(
  /** @type {string} */ tool,
  /** @type {(report: string) => string[]} */ words,
  /** @type {(report: any) => typeof total} */ count,
) {
  const report = join(folder, `${tool.replace(/\W/g, '-')}.json`)
  const { status } = spawnSync(process.execPath, [join(root, 'node_modules', tool), ...words(report)], {
    cwd: root,
    stdio: 'inherit',
    env: { ...process.env, PLAYWRIGHT_JSON_OUTPUT_FILE: report },
  })
  let counted = { passed: 0, failed: 0, skipped: 0 }
  try {
    counted = count(JSON.parse(readFileSync(report, 'utf8')))
  } catch {
    // It died before it could report; its exit code tells.
  }
  // A test file that can't be loaded has no tests to count, but it failed.
  if (status !== 0) counted.failed ||= 1
  total.passed += counted.passed
  total.failed += counted.failed
  total.skipped += counted.skipped
}

run(
  'vitest/vitest.mjs',
  (report) => ['run', '--reporter=default', '--reporter=json', `--outputFile=${report}`],
  ({ numPassedTests, numFailedTests, numPendingTests, numTodoTests }) => ({
    passed: numPassedTests,
    failed: numFailedTests,
    skipped: numPendingTests + numTodoTests,
  }),
)
run(
  '@playwright/test/cli.js',
  () => ['test', '--reporter=list,json'],
  ({ stats }) => ({
    passed: stats.expected + stats.flaky,
    failed: stats.unexpected,
    skipped: stats.skipped,
  }),
)
rmSync(folder, { recursive: true })

const { passed, failed, skipped } = total
console.log(`\n${passed} passed, ${failed} failed${skipped ? `, ${skipped} skipped` : ''}`)
process.exitCode = failed ? 1 : 0

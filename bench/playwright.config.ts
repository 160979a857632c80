/*
 * Runs the *.bench.ts files with the settings of the ordinary walks, but in one worker, so that
 * tests don't slow each other.
 */
import { defineConfig } from '@playwright/test'
import walks from '../playwright.config.ts'

process.env.VITE_DEV_PAGES = ''

export default defineConfig(walks, {
  testDir: '.',
  testMatch: '*.bench.ts',
  globalSetup: '../tests/build.ts',
  outputDir: '../test-results/bench',
  workers: 1,
  retries: 0,
  use: { trace: 'off' },
})

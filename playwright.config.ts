import { defineConfig } from '@playwright/test'
import { findChromium } from './scripts/chromium.mjs'

export default defineConfig({
  testDir: 'tests',
  globalSetup: './tests/build.ts',
  fullyParallel: true,
  forbidOnly: !!process.env.CI,
  // A busy machine may be slow once; a walk that fails twice is broken.
  retries: process.env.CI ? 1 : 0,
  timeout: 60_000,
  expect: { timeout: 10_000 },
  reporter: 'list',
  use: {
    locale: 'zh-CN',
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
    serviceWorkers: 'block',
    contextOptions: { reducedMotion: 'no-preference' },
    launchOptions: { executablePath: findChromium() },
    trace: 'retain-on-failure',
  },
})

import { defineConfig } from '@playwright/test';
import { CHROMIUM_ARGUMENTS } from './e2e/support/chromium.ts';
import { findChromium, findSafari } from './tools/setup.mjs';

/** Browser tests. They test the build in `dist/`, so run `npm run build` first. */
export default defineConfig({
  testDir: 'e2e',
  outputDir: '.cache/journeys',
  fullyParallel: true,
  // Each test also keeps the page's processes and its server busy.
  workers: '75%',
  // Long timeouts, because a busy machine is slow.
  timeout: 120_000 * Number(process.env['SLOWDOWN'] ?? 1),
  expect: { timeout: 30_000 },
  // A test that fails only once, on a busy machine, is not an error. `npm test` lists these tests.
  retries: 1,
  reporter: [['list'], ['json', { outputFile: '.cache/tests/browser.json' }]],
  projects: [
    // Safari allows only one test at a time, so begin with its tests.
    ...(findSafari() ? [{ name: 'safari', testMatch: 'safari/**', workers: 1 }] : []),
    { name: 'chromium', testIgnore: 'safari/**' },
  ],
  use: {
    actionTimeout: 30_000,
    launchOptions: { executablePath: findChromium(), args: CHROMIUM_ARGUMENTS },
    // Recording every test would take a fifth longer.
    trace: { mode: 'on-first-retry', screenshots: false },
  },
});

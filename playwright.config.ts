import { defineConfig } from '@playwright/test';
import { CHROMIUM_ARGUMENTS } from './e2e/support/chromium.ts';
import { findChromium } from './tools/chromium.ts';

/** The journeys in a real browser. They try what is built: npm run build */
export default defineConfig({
  testDir: 'e2e',
  outputDir: '.cache/journeys',
  fullyParallel: true,
  workers: '100%',
  // A busy machine may take its time; what never comes still fails.
  timeout: 120_000,
  expect: { timeout: 30_000 },
  // A busy machine should not report a failure that is none; `npm test` names what needed a retry.
  retries: 1,
  reporter: [['list'], ['json', { outputFile: '.cache/tests/browser.json' }]],
  use: {
    actionTimeout: 30_000,
    launchOptions: { executablePath: findChromium(), args: CHROMIUM_ARGUMENTS },
    // Recording every journey would take a fifth longer.
    trace: { mode: 'on-first-retry', screenshots: false },
  },
});

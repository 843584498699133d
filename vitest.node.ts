import { defineConfig } from 'vitest/config';

/** Tests that run in Node itself: the local server's own, and the journeys in a real browser. */
export default defineConfig({
  test: {
    projects: [
      { test: { name: 'server', include: ['local-server/**/*.spec.ts', 'tools/**/*.spec.ts'] } },
      {
        test: {
          name: 'browser',
          include: ['e2e/**/*.spec.ts'],
          testTimeout: 60_000,
          hookTimeout: 60_000,
          maxWorkers: 4,
          // A busy machine may take its time; what never comes still fails.
          expect: { poll: { timeout: 10_000 } },
        },
      },
    ],
  },
});

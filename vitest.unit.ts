import { defineConfig } from 'vitest/config';

/** How the unit tests run; the rest of it stands in angular.json. */
export default defineConfig({
  test: {
    // A busy machine may take its time; what never comes still fails.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 30_000 } },
  },
});

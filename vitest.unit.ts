import { defineConfig } from 'vitest/config';

/** How the unit tests run; the rest of it stands in angular.json. */
export default defineConfig({
  test: {
    // A busy machine may take its time; what never comes still fails.
    testTimeout: 30_000,
    hookTimeout: 30_000,
    expect: { poll: { timeout: 10_000 } },
  },
});

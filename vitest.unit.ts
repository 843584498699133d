import { defineConfig } from 'vitest/config';

/** Settings of the unit tests; angular.json has the others. */
export default defineConfig({
  test: {
    // Long timeout, because a busy machine is slow.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    // Otherwise a message that is logged just as a test process ends fails the whole run.
    disableConsoleIntercept: true,
    expect: { poll: { timeout: 30_000 } },
  },
});

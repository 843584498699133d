import { defineConfig } from 'vitest/config';

/** Tests that run in Node: those of the local server and the tools. */
export default defineConfig({
  test: {
    name: 'server',
    include: ['local-server/**/*.spec.ts', 'tools/**/*.spec.ts'],
    // Long timeout, because a busy machine is slow.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    reporters: ['default', ['json', { outputFile: '.cache/tests/server.json' }]],
  },
});

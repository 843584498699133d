import { existsSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { installChromium, installPackages, installSafari, root, runBeside } from './setup.mjs';

/** Folder with the results of the three test runners. */
const results = join(root, '.cache/tests');

rmSync(results, { recursive: true, force: true });
process.on('exit', () => console.log(['', ...listRetried(), countTests()].join('\n')));

installPackages();
installChromium();
installSafari();

/** Stops the browser tests as soon as another check fails. */
const failure = new AbortController();
const { signal } = failure;

async function check(step, ...how) {
  const wentWell = await runBeside(step, ...how);
  if (!wentWell) failure.abort();
}

const npm = (step) => check(step, 'npm', ['run', '--silent', step]);
console.log('\nChecking and building ...');
const checks = ['lint', 'types', 'test:unit', 'test:server'].map(npm);
// The browser tests need the build. By the time it is done, the other checks leave some cores free.
await npm('build');
if (!signal.aborted) {
  await check('journeys', 'playwright', ['test'], {
    stdio: 'inherit',
    signal,
    killSignal: 'SIGINT',
  });
}
await Promise.all(checks);
process.exitCode = Number(signal.aborted);

/** Returns a line for each browser test that passed only at its second try. */
function listRetried() {
  const file = join(results, 'browser.json');
  if (!existsSync(file)) return [];
  const collect = ({ suites = [], specs = [] }) => [...specs, ...suites.flatMap(collect)];
  return collect(JSON.parse(readFileSync(file, 'utf8')))
    .filter(({ tests }) => tests.some(({ status }) => status === 'flaky'))
    .map(({ file, line, title }) => `Needed a retry: e2e/${file}:${line} ${title}`);
}

/** Returns "310 passed, 2 failed", summed over all test runners that finished. */
function countTests() {
  let passed = 0;
  let failed = 0;
  for (const name of existsSync(results) ? readdirSync(results) : []) {
    const { stats, errors, ...unit } = JSON.parse(readFileSync(join(results, name), 'utf8'));
    passed += stats ? stats.expected + stats.flaky : unit.numPassedTests;
    const broken = stats ? errors.length > 0 : !unit.success;
    // A test file that can't be loaded has no failed tests, but counts as one failure.
    failed += (stats ? stats.unexpected : unit.numFailedTests) || Number(broken);
  }
  return `${passed} passed, ${failed} failed`;
}

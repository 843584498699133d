import { existsSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { installChromium, installPackages, root, runBeside } from './setup.mjs';

/** Where the three test runners leave their results. */
const results = join(root, '.cache/tests');

rmSync(results, { recursive: true, force: true });
process.on('exit', () => console.log(['', ...listRetried(), countTests()].join('\n')));

installPackages();
installChromium();

/** Whatever fails ends the journeys too: nobody waits minutes for what is to be mended first. */
const failure = new AbortController();
const { signal } = failure;

async function check(step, ...how) {
  const wentWell = await runBeside(step, ...how);
  if (!wentWell) failure.abort();
}

const npm = (step) => check(step, 'npm', ['run', '--silent', step]);
console.log('\nChecking and building ...');
const checks = ['lint', 'types', 'test:unit', 'test:server'].map(npm);
// The journeys need what is built, and by then not all cores are busy with the rest.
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

/** Returns a line for each journey that passed only at its second try; none when all passed at once. */
function listRetried() {
  const file = join(results, 'browser.json');
  if (!existsSync(file)) return [];
  const collect = ({ suites = [], specs = [] }) => [...specs, ...suites.flatMap(collect)];
  return collect(JSON.parse(readFileSync(file, 'utf8')))
    .filter(({ tests }) => tests.some(({ status }) => status === 'flaky'))
    .map(({ file, line, title }) => `Needed a retry: e2e/${file}:${line} ${title}`);
}

/** "310 passed, 2 failed", over all runners that came to an end. */
function countTests() {
  let passed = 0;
  let failed = 0;
  for (const name of existsSync(results) ? readdirSync(results) : []) {
    const { stats, errors, ...unit } = JSON.parse(readFileSync(join(results, name), 'utf8'));
    passed += stats ? stats.expected + stats.flaky : unit.numPassedTests;
    const broken = stats ? errors.length > 0 : !unit.success;
    // A file that can't even be read holds no test that could fail.
    failed += (stats ? stats.unexpected : unit.numFailedTests) || Number(broken);
  }
  return `${passed} passed, ${failed} failed`;
}

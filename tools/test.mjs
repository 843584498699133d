import { existsSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { installChromium, installPackages, root, run, runBeside } from './setup.mjs';

/** Where the three test runners leave their results. */
const results = join(root, '.cache/tests');

rmSync(results, { recursive: true, force: true });
process.on('exit', () => console.log(`\n${countTests()}`));

installPackages();
installChromium();
// Side by side these take the time of the longest; the journeys need what is built, and all cores.
const steps = ['lint', 'types', 'test:unit', 'test:server', 'build'];
console.log(`\nRunning ${steps.join(', ')} ...`);
const npm = (step) => runBeside(step, 'npm', ['run', '--silent', step]);
const wentWell = await Promise.all(steps.map(npm));
if (wentWell.includes(false)) process.exit(1);
console.log('\n--- test:browser');
run('npm', ['run', '--silent', 'test:browser']);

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

import { installChromium, installPackages, run } from './setup.mjs';

installPackages();
installChromium();
for (const step of ['lint', 'types', 'test:unit', 'test:server', 'build', 'test:browser']) {
  console.log(`\n--- ${step}`);
  run('npm', ['run', '--silent', step]);
}

/* The app rebuilt at each change, beside the local server: http://localhost:4000 */
import { spawn } from 'node:child_process';

const children = [
  spawn('ng', ['build', '--configuration', 'development', '--watch'], { stdio: 'inherit' }),
  spawn('node', ['--watch', '--watch-path=local-server', 'local-server/main.ts'], {
    stdio: 'inherit',
  }),
];
for (const child of children) {
  child.on('exit', () => children.forEach((other) => other.kill()));
}

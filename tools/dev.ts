/* Starts the local server on http://localhost:4000 and rebuilds the app after each change. */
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

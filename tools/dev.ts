/* Starts the local server on http://localhost:4000 and rebuilds the app after each change. */
import { spawn } from 'node:child_process';

const commands = [
  ['node_modules/@angular/cli/bin/ng.js', 'build', '--configuration', 'development', '--watch'],
  ['--watch', '--watch-path=local-server', 'local-server/main.ts'],
];
const children = commands.map((command) => spawn(process.execPath, command, { stdio: 'inherit' }));
for (const child of children) {
  child.on('exit', () => children.forEach((other) => other.kill()));
}

/*
 * Serves the app, after installing changed packages and rebuilding it if needed.
 */
import { existsSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { installPackages, root, run } from './setup.mjs';
import { newestChange } from './changes.mjs';

installPackages();
const page = join(root, 'dist/kestrova/browser/index.html');
// The existence check comes first, because `statSync` throws if there is no build yet.
if (!existsSync(page) || statSync(page).mtimeMs < newestChange(join(root, 'src'))) {
  run('npm', ['run', '--silent', 'build']);
}
run('npm', ['run', '--silent', 'serve']);

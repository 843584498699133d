/*
 * Compresses the built files with Brotli at its highest level, which would be too slow while a user
 * waits. Small files, too: otherwise the compressed copy of a file that has become small would stay
 * on the web server after an update, and be sent in its place.
 */
import { globSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress } from 'node:zlib';

const browser = join(import.meta.dirname, '../dist/kestrova/browser');
const compress = promisify(brotliCompress);

await Promise.all(
  globSync('**/*.{js,css,json,svg}', { cwd: browser }).map(async (name) => {
    // Each deployment has its own settings.
    if (name === 'settings.json') return;
    const body = readFileSync(join(browser, name));
    writeFileSync(join(browser, `${name}.br`), await compress(body));
  }),
);

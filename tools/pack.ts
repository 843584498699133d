/*
 * Compresses the built files with Brotli at its highest level, which would be too slow while a user
 * waits.
 */
import { globSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress } from 'node:zlib';

const WORTH = 1000;

const browser = join(import.meta.dirname, '../dist/kestrova/browser');
const compress = promisify(brotliCompress);

await Promise.all(
  globSync('**/*.{js,css,json,svg}', { cwd: browser }).map(async (name) => {
    const body = readFileSync(join(browser, name));
    if (body.length > WORTH) writeFileSync(join(browser, `${name}.br`), await compress(body));
  }),
);

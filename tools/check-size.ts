/*
 * Fails when a signed-out start would load more than the limit: the scripts and styles of the page,
 * and those of the logged-out section that it opens.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { brotliCompressSync } from 'node:zlib';

const LIMIT = 300_000;
const folder = join(import.meta.dirname, '../dist/kestrova');

interface Output {
  imports: { path: string; kind: string }[];
  entryPoint?: string;
}
const stats = JSON.parse(readFileSync(join(folder, 'browser-stats.json'), 'utf8'));
const outputs = stats.outputs as Record<string, Output>;

/** A chunk with everything that it needs at once. */
function withImports(name: string, found = new Set<string>()): Set<string> {
  if (found.has(name) || !outputs[name]) return found;
  found.add(name);
  for (const { path, kind } of outputs[name].imports) {
    if (kind !== 'dynamic-import') withImports(path, found);
  }
  return found;
}

const starts = Object.entries(outputs)
  .filter(([, { entryPoint = '' }]) => /main\.ts$|styles|logged-out.*routes\.ts$/.test(entryPoint))
  .map(([name]) => name);
const files = new Set(starts.flatMap((name) => [...withImports(name)]));
const size = [...files]
  .filter((name) => /\.(js|css)$/.test(name))
  .reduce(
    (sum, name) => sum + brotliCompressSync(readFileSync(join(folder, 'browser', name))).length,
    0,
  );

console.log(`A signed-out start loads ${Math.round(size / 1000)} kB of scripts and styles.`);
if (size > LIMIT) {
  console.error(`That is more than the ${LIMIT / 1000} kB that it may.`);
  process.exit(1);
}

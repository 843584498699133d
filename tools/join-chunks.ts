/*
 * Joins what was built into fewer files, since on a phone's network each file costs a wait of its own.
 * Then fails when a signed-out start would load more than the limit: the scripts and styles of the
 * page, and those of the logged-out section that it opens.
 */
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { brotliCompressSync } from 'node:zlib';
import { rolldown } from 'rolldown';

const LIMIT = 300_000;
/** A file that so many others need belongs to what everybody loads sooner or later. */
const SHARED_BY = 3;
/** Larger ones are libraries of some sections, and wait until one of these is opened. */
const LIBRARY = 80_000;

const folder = join(import.meta.dirname, '../dist/kestrova');
const browser = join(folder, 'browser');

interface Output {
  bytes: number;
  imports: { path: string; kind: string }[];
  entryPoint?: string;
}
const stats = JSON.parse(readFileSync(join(folder, 'browser-stats.json'), 'utf8'));
const outputs = stats.outputs as Record<string, Output>;

/** A file with everything that it needs at once. */
function withImports(name: string, found = new Set<string>()): Set<string> {
  if (found.has(name) || !outputs[name]) return found;
  found.add(name);
  for (const { path, kind } of outputs[name].imports) {
    if (kind !== 'dynamic-import') withImports(path, found);
  }
  return found;
}

const entries = Object.keys(outputs).filter((name) => outputs[name].entryPoint);
/** What is built from the files of that name; a renamed one would silently come later or earlier. */
function find(source: string): string[] {
  const found = entries.filter((name) => outputs[name].entryPoint?.includes(source));
  if (!found.length) throw new Error(`Nothing that is built begins with ${source}.`);
  return found;
}
const neededBy = (...sources: string[]) =>
  new Set(sources.flatMap(find).flatMap((name) => [...withImports(name)]));

const [main] = find('src/main.ts');
const [loggedOut] = find('/logged-out.routes.ts');
const signedOut = neededBy('/logged-out.routes.ts');

/** The page's own script, and the toolkit's late parts, which are small: every start asks for some. */
const always = neededBy('src/main.ts', '@ionic/core/components/p-');

/** What a signed-in start opens: the frame with what it asks of the sections, and one of the first pages. */
const frame = neededBy(
  '/tabs.page',
  '/signed-in-frame',
  '/off-line',
  '/notifications.service',
  '/recent-search.service',
  '/schools.service',
  '/onboarding-slides.service',
  '/toolbar-top.component',
  '/engagement-duties.service',
);
const firstPages = {
  home: neededBy('/home/shell/home.component'),
  drills: neededBy('/drills.routes'),
};
/** What the frame asks for as soon as the first page stands, and what lies beside that page. */
const next = neededBy(
  '/clipboard.service',
  '/recent-plans.component',
  '/minimised-session.component',
  '/back-to-question.component',
  '/activity-segment.component',
  '/team-segment.component',
  'overlays/popover',
  // Who loses the line soon after is to be told.
  '@ionic/core/components/ion-toast',
);

const users = new Map<string, number>();
for (const name of entries.flatMap((entry) => [...withImports(entry)])) {
  users.set(name, (users.get(name) ?? 0) + 1);
}

/** With which others a file is joined; absent when it stays as it is. */
function placeOf(name: string): string | undefined {
  if (always.has(name)) return 'main';
  const pages = Object.entries(firstPages).filter(([, needed]) => needed.has(name));
  const isNeeded = frame.has(name) || pages.length || next.has(name);
  if (signedOut.has(name)) return isNeeded ? 'main' : 'signed-out';
  if (frame.has(name) || pages.length > 1) return 'frame';
  const libraries = [...withImports(name)].filter(
    (needed) => !signedOut.has(needed) && outputs[needed].bytes > LIBRARY,
  );
  if (libraries.some((library) => library !== name)) return undefined;
  if (pages.length) return pages[0][0];
  if (next.has(name)) return 'next';
  return !libraries.length && (users.get(name) ?? 0) >= SHARED_BY ? 'shared' : undefined;
}

const placeOfFile = new Map(Object.keys(outputs).map((name) => [name, placeOf(name)]));

const bundle = await rolldown({
  input: { main: join(browser, main) },
  preserveEntrySignatures: 'allow-extension',
  // What would otherwise come a little later may well come at once.
  checks: { ineffectiveDynamicImport: false },
});
// What stands first is taken with all that it needs, so that nothing before it needs what follows.
const places = ['main', 'signed-out', 'frame', ...Object.keys(firstPages), 'next', 'shared'];
const { output } = await bundle.generate({
  minify: true,
  entryFileNames: '[name]-[hash].js',
  chunkFileNames: 'chunk-[hash].js',
  codeSplitting: {
    groups: [
      // What the joining itself adds is needed by each file.
      { name: 'main', test: /rolldown\/runtime/, priority: places.length + 1 },
      ...places.map((place, index) => ({
        name: place,
        test: (id: string) => placeOfFile.get(basename(id)) === place,
        priority: places.length - index,
      })),
    ],
  },
});
await bundle.close();

const chunks = output.filter((file) => file.type === 'chunk');
const joined = chunks.flatMap(({ moduleIds }) => moduleIds.map((id) => basename(id)));
for (const name of joined) rmSync(join(browser, name), { force: true });
for (const { fileName, code } of chunks) writeFileSync(join(browser, fileName), code);
const page = join(browser, 'index.html');
const start = chunks.find(({ isEntry }) => isEntry)!;
writeFileSync(page, readFileSync(page, 'utf8').replace(main, start.fileName));

const opened = chunks.find(({ moduleIds }) => moduleIds.some((id) => basename(id) === loggedOut))!;
const styles = entries.filter((name) => name.endsWith('.css'));
const files = new Set([start, opened].flatMap(({ fileName, imports }) => [fileName, ...imports]));
const size = [...files, ...styles]
  .map((name) => brotliCompressSync(readFileSync(join(browser, name))).length)
  .reduce((sum, bytes) => sum + bytes);

console.log(`${joined.length} scripts joined into ${chunks.length}.`);
console.log(`A signed-out start loads ${Math.round(size / 1000)} kB of scripts and styles.`);
if (size > LIMIT) {
  console.error(`That is more than the ${LIMIT / 1000} kB that it may.`);
  process.exit(1);
}

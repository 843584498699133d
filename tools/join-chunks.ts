/*
 * Joins the built scripts into fewer files, because on a mobile network each file costs additional
 * time. Fails if the first load for signed-out users is larger than the limit. That load contains
 * the scripts and styles of the page and of the logged-out section.
 */
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { brotliCompressSync } from 'node:zlib';
import { rolldown } from 'rolldown';

const LIMIT = 300_000;
/** Files used by at least this many others are joined into one shared file. */
const SHARED_BY = 3;
/**
 * Files larger than this, in bytes, are libraries of certain sections. They load only when one of
 * these is opened.
 */
const LIBRARY = 80_000;
/**
 * Files smaller than this, in bytes, are joined with a group that their imports need anyway, if there
 * is one. Alone, their wait would be longer than the transfer, and one lost request would stop a
 * button from working.
 */
const TINY = 4000;

const folder = join(import.meta.dirname, '../dist/kestrova');
const browser = join(folder, 'browser');

interface Output {
  bytes: number;
  imports: { path: string; kind: string }[];
  entryPoint?: string;
}
const stats = JSON.parse(readFileSync(join(folder, 'browser-stats.json'), 'utf8'));
const outputs = stats.outputs as Record<string, Output>;

/** Returns a file with all its static imports. */
function withImports(name: string, found = new Set<string>()): Set<string> {
  if (found.has(name) || !outputs[name]) return found;
  found.add(name);
  for (const { path, kind } of outputs[name].imports) {
    if (kind !== 'dynamic-import') withImports(path, found);
  }
  return found;
}

const entries = Object.keys(outputs).filter((name) => outputs[name].entryPoint);
/**
 * Returns the files built from a source. Fails if there are none, because otherwise a renamed
 * source would go unnoticed and load at the wrong time.
 */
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

/**
 * The main script, Ionic's small lazy parts, of which every start needs some, and the messages that
 * report a lost connection.
 */
const always = neededBy(
  'src/main.ts',
  '@ionic/core/components/p-',
  '@ionic/core/components/ion-alert',
  '@ionic/core/components/ion-loading',
  '@ionic/core/components/ion-toast',
  '/password-prompt.service',
);

/**
 * Needed at the start by signed-in users: the frame with its services, and one of the first pages.
 */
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
/** Needed right after the first page has been shown. */
const next = neededBy(
  '/clipboard.service',
  '/recent-plans.component',
  '/minimised-session.component',
  '/back-to-question.component',
  '/activity-segment.component',
  '/team-segment.component',
  'overlays/popover',
);

/**
 * The groups in the order in which they are needed. Earlier ones have priority and include all their
 * imports, so that they never depend on later ones.
 */
const places = ['main', 'signed-out', 'frame', ...Object.keys(firstPages), 'next', 'shared'];

const users = new Map<string, number>();
for (const name of entries.flatMap((entry) => [...withImports(entry)])) {
  users.set(name, (users.get(name) ?? 0) + 1);
}

/** Returns the group with which a file is joined; undefined if it stays separate. */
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
  if (!libraries.length && (users.get(name) ?? 0) >= SHARED_BY) return 'shared';
  return outputs[name].bytes < TINY ? placeBeside(name) : undefined;
}

/** Returns the last of the groups that a file needs anyway; undefined if it needs a separate file. */
function placeBeside(name: string): string | undefined {
  const needed = [...withImports(name)].filter((other) => other !== name).map(placeOf);
  if (needed.some((place) => !place)) return undefined;
  return places.findLast((place) => needed.includes(place)) ?? 'main';
}

const placeOfFile = new Map(Object.keys(outputs).map((name) => [name, placeOf(name)]));

const bundle = await rolldown({
  input: { main: join(browser, main) },
  preserveEntrySignatures: 'allow-extension',
  // Joined files may load a dynamic import early, which is intended.
  checks: { ineffectiveDynamicImport: false },
});
const { output } = await bundle.generate({
  minify: true,
  entryFileNames: '[name]-[hash].js',
  // The hash doesn't cover the calls of `importPart`, which are written into the files below. After a
  // change there, choose another name, because browsers keep a file for a year.
  chunkFileNames: 'app-[hash].js',
  codeSplitting: {
    groups: [
      // Code added by the bundler itself, which all files need.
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
// Lets `importPart` load the parts of the app again after a failure. Its second argument marks files
// that others include.
const included = new Set(chunks.flatMap(({ imports }) => imports));
const repeatable = (_: string, name: string) =>
  `importPart("./${name}"${included.has(name) ? ',!0' : ''})`;
for (const { fileName, code } of chunks) {
  const imported = code.replace(/\bimport\([`'"]\.\/([^`'"]+)[`'"]\)/g, repeatable);
  writeFileSync(join(browser, fileName), imported);
}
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

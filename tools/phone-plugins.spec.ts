/*
 * Runs the corrections on a temporary copy of the installed plugins, then compares the Capacitor
 * classes that their sources import with the Java files of the installed Android library.
 */
import { cpSync, globSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { mendPlugins } from './phone-plugins.ts';

const modules = join(import.meta.dirname, '../node_modules');
const shell = 'com/getcapacitor';

it('corrects the plugins so that they name only what the Android tools have', async () => {
  const copy = mkdtempSync(join(tmpdir(), 'plugins-'));
  // Keeps the paths relative to `node_modules`, because `mendPlugins` looks for its files under
  // them.
  for (const plugin of globSync('{@capacitor/*,capacitor-*}/android', { cwd: modules }))
    cpSync(join(modules, plugin), join(copy, plugin), { recursive: true });
  await mendPlugins(copy);
  const known = new Set(
    globSync(`@capacitor/android/capacitor/src/main/java/${shell}/**/*.java`, { cwd: modules }).map(
      (path) => path.slice(path.indexOf(shell), -'.java'.length),
    ),
  );
  expect(known).toContain(`${shell}/Plugin`);
  const wrong = globSync('**/{build.gradle,*.java,*.kt}', { cwd: copy }).flatMap((path) => {
    const text = readFileSync(join(copy, path), 'utf8');
    // Stops at the first capitalised name, so a nested class is looked up by the file of its outer
    // class.
    const imported = [...text.matchAll(/^import (com\.getcapacitor\.(?:[a-z]+\.)*[A-Z]\w*)/gm)];
    const missing = imported.filter(([, name]) => !known.has(name.replaceAll('.', '/')));
    const isOld = text.includes("'proguard-android.txt'");
    return [...missing.map(([line]) => `${path}: ${line}`), ...(isOld ? [path] : [])];
  });
  // Comes before the last check, so that a failure there doesn't leave the copy behind.
  rmSync(copy, { recursive: true });
  expect(wrong).toEqual([]);
});

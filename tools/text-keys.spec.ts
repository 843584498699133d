import { globSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';

const root = join(import.meta.dirname, '..');

interface Texts {
  [key: string]: string | Texts;
}

const catalogue: Texts = JSON.parse(readFileSync(join(root, 'src/assets/i18n/en.json'), 'utf8'));

function find(key: string): string | Texts | undefined {
  return key
    .split('.')
    .reduce<string | Texts | undefined>(
      (texts, name) => (typeof texts === 'object' ? texts[name] : undefined),
      catalogue,
    );
}

/**
 * Returns the complete translation keys in a source file. Names of sports and countries are not
 * checked, because they may be shown without a translation.
 */
function keysIn(source: string): string[] {
  const asked = source.matchAll(
    /(?<!\+ )'([a-z][\w.]*)'\)* \| translate|\.instant\(\s*'([a-z][\w.]*)'/g,
  );
  const written = [...source.matchAll(/'([a-z]\w*(?:\.\w+)+)'/gi)].map(([, key]) => key);
  const groups = written.filter((key) => typeof catalogue[key.split('.')[0]] === 'object');
  return [...[...asked].map(([, piped, called]) => piped ?? called), ...groups];
}

/** Returns the fixed beginnings of keys that are completed at runtime, such as `tabs.${tab}`. */
function groupsIn(source: string): string[] {
  return [...source.matchAll(/`([a-z]\w*(?:\.\w+)*)\.\w*\$\{/gi)]
    .map(([, group]) => group)
    .filter((group) => catalogue[group.split('.')[0]]);
}

it('all translation keys in the code have a text', () => {
  const files = globSync('src/app/**/*.{ts,html}', { cwd: root });
  const missing = files
    .filter((file) => !file.endsWith('.spec.ts'))
    .flatMap((file) => {
      const source = readFileSync(join(root, file), 'utf8');
      return [
        ...keysIn(source).filter((key) => typeof find(key) !== 'string'),
        ...groupsIn(source).filter((group) => typeof find(group) !== 'object'),
      ].map((key) => `${file}: ${key}`);
    });
  expect(files.length).toBeGreaterThan(100);
  expect(missing).toEqual([]);
});

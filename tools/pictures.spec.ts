import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';

const src = join(import.meta.dirname, '../src');

it('all pictures used in the code exist', () => {
  const named = readdirSync(join(src, 'app'), { recursive: true, encoding: 'utf8' })
    .filter((file) => /(?<!\.spec)\.(ts|html|scss)$/.test(file))
    .flatMap((file) => readFileSync(join(src, 'app', file), 'utf8').match(PICTURE) ?? []);
  expect(named.length).toBeGreaterThan(0);
  expect([...new Set(named)].filter((name) => !existsSync(join(src, name)))).toEqual([]);
});

it('all pictures of the chalkboard exist', async () => {
  // The type annotation keeps the tools' compiler from following this import into the app's code.
  const catalogue: string = '../src/app/chalkboard/catalogue/';
  const { chalkToolSets } = await import(`${catalogue}tool-sets.ts`);
  const { chalkFields } = await import(`${catalogue}chalk-fields.ts`);
  const named = JSON.stringify([chalkToolSets, chalkFields]).match(PICTURE) ?? [];
  expect(new Set(named).size).toBe(281);
  expect(named.filter((name) => !existsSync(join(src, name)))).toEqual([]);
});

/**
 * Finds complete file names. Those assembled from parts are tested with their own code, and those
 * in "drills/i/" are on the main server.
 */
const PICTURE = /(?<!drills\/i\/v5\/)assets\/(?:gfx|icon)\/[\w./-]+\.(?:svg|png|jpg|gif)/g;

import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';

const src = join(import.meta.dirname, '../src');

it('ships every picture that the app names', () => {
  const named = readdirSync(join(src, 'app'), { recursive: true, encoding: 'utf8' })
    .filter((file) => /(?<!\.spec)\.(ts|html|scss)$/.test(file))
    .flatMap((file) => readFileSync(join(src, 'app', file), 'utf8').match(PICTURE) ?? []);
  expect(named.length).toBeGreaterThan(0);
  expect([...new Set(named)].filter((name) => !existsSync(join(src, name)))).toEqual([]);
});

it('ships every picture of the chalkboard', async () => {
  // Written for the app's own build: the compiler of the tools need not follow it.
  const catalogue: string = '../src/app/chalkboard/catalogue/';
  const { chalkToolSets } = await import(`${catalogue}tool-sets.ts`);
  const { chalkFields } = await import(`${catalogue}chalk-fields.ts`);
  const named = JSON.stringify([chalkToolSets, chalkFields]).match(PICTURE) ?? [];
  expect(new Set(named).size).toBe(281);
  expect(named.filter((name) => !existsSync(join(src, name)))).toEqual([]);
});

/**
 * Whole names only: those put together from parts are tested where they are made. The main server has
 * pictures of its own below "drills/i/".
 */
const PICTURE = /(?<!drills\/i\/v5\/)assets\/(?:gfx|icon)\/[\w./-]+\.(?:svg|png|jpg|gif)/g;

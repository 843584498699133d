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

/** Whole names only: those put together from parts are tested where they are made. */
const PICTURE = /assets\/(?:gfx|icon)\/[\w./-]+\.(?:svg|png|jpg|gif)/g;

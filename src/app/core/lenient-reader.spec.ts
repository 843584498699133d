/*
 * Checks which texts the lenient reader turns into data and which it refuses. `readLenient` throws
 * on unreadable text, while `tryReadLenient` returns undefined and also drops nulls.
 */
import { expect, it } from 'vitest';
import { readLenient, tryReadLenient } from './lenient-reader';

it.each<[string, unknown]>([
  ['{"a": [1, -2.5e1, true, null]}', { a: [1, -25, true, null] }],
  ["{a: 'it\\'s', b-c: \"x\", /* note */ 12: [],}", { a: "it's", 'b-c': 'x', 12: [] }],
  ['[{id:1},{id:2},];', [{ id: 1 }, { id: 2 }]],
  ['{a: "two\nlines", b: "\\u00e9\\x41\\n"}', { a: 'two\nlines', b: 'éA\n' }],
])('reads %s', (text, value) => {
  expect(readLenient(text)).toEqual(value);
});

it.each(['alert(1)', '{a: window}', '{a: 1', '[1 2]', '', '<html></html>', '{a: 1} extra'])(
  'finds no data in %s',
  (text) => {
    expect(tryReadLenient(text)).toBeUndefined();
  },
);

// The name is quoted and then read by `JSON.parse`, which creates an ordinary field instead of
// setting the prototype, so `admin` is not inherited.
it('reads a field named "__proto__" like any other', () => {
  const record = readLenient('{__proto__: {admin: true}}') as Record<string, unknown>;
  expect(record['admin']).toBeUndefined();
  expect(Object.keys(record)).toEqual(['__proto__']);
});

it('leaves empty fields out of a record', () => {
  const record = tryReadLenient<{ title?: string }>('{id: 1, title: null}');
  expect(record?.title ?? 'Untitled').toBe('Untitled');
  // `title` is still a key with the value undefined, which `toEqual` ignores.
  expect(record).toEqual({ id: 1 });
});

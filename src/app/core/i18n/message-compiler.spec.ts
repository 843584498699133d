/*
 * Puts texts through `parseTexts` and then `MessageCompiler`, and checks what the results show for
 * given parameters in English. The table covers a plain text, placeholders and plural forms; the
 * last test covers a text that the parser rejects, beside one that works.
 */
import type { InterpolateFunction } from '@ngx-translate/core';
import { expect, it, vi } from 'vitest';
import { MessageCompiler } from './message-compiler';
import { parseTexts, type Texts } from './parse-texts';

function compile(texts: Texts): Record<string, unknown> {
  return new MessageCompiler().compileTranslations(parseTexts(texts, 'en'), 'en');
}

/**
 * A text without braces or quotes stays a string through both steps, so there may be no function
 * to call.
 */
function show(text: string, params?: Record<string, unknown>): string {
  const compiled = compile({ text })['text'] as string | InterpolateFunction;
  return typeof compiled === 'string' ? compiled : compiled(params);
}

const drills = '{count, plural, =0{No drills} one{# drill} other{# drills}} for {sport}';

it.each([
  ['Offline', {}, 'Offline'],
  [drills, { count: 0, sport: 'Hockey' }, 'No drills for Hockey'],
  [drills, { count: 1, sport: 'Hockey' }, '1 drill for Hockey'],
  [drills, { count: 1200, sport: 'Hockey' }, '1,200 drills for Hockey'],
  [
    '{kind, select, plan{Plan} other{Item}} {n, selectordinal, one{#st} other{#th}}',
    { kind: 'x', n: 21 },
    'Item 21st',
  ],
  ['{n, number, currency} or {n, number, integer}', { n: 1234.5 }, '$1,234.50 or 1,235'],
  [
    '{made, date} at {made, time, short}',
    { made: new Date(2024, 0, 5, 9, 7) },
    /Jan 5, 2024 at 9:07\sAM/,
  ],
  ['{n, plural, offset:1 =1{you} other{you and # more}}', { n: 3 }, 'you and 2 more'],
])('fills "%s"', (text, params, shown) => {
  // The time needs a pattern, because newer Intl data puts a narrow no-break space before "AM",
  // which `\s` also matches.
  expect(show(text, params)).toEqual(
    typeof shown === 'string' ? shown : expect.stringMatching(shown),
  );
});

it('shows a broken text unchanged, and the others as usual', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const texts = compile({ a: { b: '{n, plural, one{x}' }, c: 'C' });
  const broken = (texts['a'] as Record<string, () => string>)['b'];
  expect([broken(), broken(), texts['c']]).toEqual([
    '{n, plural, one{x}',
    '{n, plural, one{x}',
    'C',
  ]);
  // The one error comes from parsing. Each call of `broken` only warns.
  expect(error).toHaveBeenCalledTimes(1);
});

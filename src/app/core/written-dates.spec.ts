import { DateTime } from 'luxon';
import { expect, it } from 'vitest';
import { relativeTime, writtenDate } from './written-dates';

const NOW = new Date(2026, 2, 31, 15, 7, 9).getTime();

it('tells how long ago something was as the library of dates does', () => {
  const base = DateTime.fromMillis(NOW);
  // From seconds to years, also where months and years just begin and end.
  const edges = ['years', 'months', 'days', 'hours', 'minutes'].flatMap((unit) =>
    [1, 2, 11, 13].flatMap((count) =>
      [-1000, 0, 1000].map((ms) => base.minus({ [unit]: count }).toMillis() + ms),
    ),
  );
  const others = Array.from({ length: 300 }, (_, step) => NOW - 5000 - 1.08 ** step * 100);
  for (const ms of [...edges, ...others]) {
    expect(relativeTime(ms, NOW)).toBe(DateTime.fromMillis(ms).toRelative({ base, locale: 'en' }));
  }
  expect(relativeTime(NOW + 90_000_000, NOW)).toBe('now');
});

it.each([
  'dd/MM/yyyy HH:mm:ss.SSS',
  "MMM d ''yy 'at' h:mm a",
  'EEEE, LLLL d',
  'ccc M H hh m yy ZZ',
])('writes %s as the library of dates does', (pattern) => {
  for (const ms of [NOW, new Date(2009, 11, 5, 0, 3).getTime()]) {
    expect(writtenDate(ms, pattern)).toBe(DateTime.fromMillis(ms).toFormat(pattern));
  }
});

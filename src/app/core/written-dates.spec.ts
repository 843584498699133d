/*
 * Checks the wording of relative times on both sides of the step from each unit to the next.
 */
import { expect, it } from 'vitest';
import { relativeTime } from './written-dates';

/**
 * Local time, like the texts below without an offset, at the end of a month, where counting months
 * is hardest.
 */
const NOW = new Date(2026, 2, 31, 15, 7, 9).getTime();

// One second decides: 31 March 2025 at 15:07:10 is 11 months ago, at 15:07:09 a year.
it.each([
  ['2026-04-01T15:07:09', 'now'],
  ['2026-03-31T15:07:05', 'now'],
  ['2026-03-31T15:07:04', '5 seconds ago'],
  ['2026-03-31T15:06:10', '59 seconds ago'],
  ['2026-03-31T15:06:09', '1 minute ago'],
  ['2026-03-31T13:07:10', '1 hour ago'],
  ['2026-03-30T15:07:10', '23 hours ago'],
  ['2026-03-30T15:07:09', '1 day ago'],
  ['2026-03-01T15:07:10', '29 days ago'],
  ['2026-02-28T15:07:10', '1 month ago'],
  ['2025-03-31T15:07:10', '11 months ago'],
  ['2025-03-31T15:07:09', '1 year ago'],
  ['1969-12-31T12:00:00', '56 years ago'],
  ['no date', ''],
])('shows the time %s as "%s"', (time, text) => {
  expect(relativeTime(new Date(time).getTime(), NOW)).toBe(text);
});

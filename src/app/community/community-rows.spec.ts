/*
 * Checks how drawings get their date labels and how they are arranged in rows. All times are built
 * in the local time zone and compared with fixed days, so the results don't depend on the clock.
 */
import { expect, it } from 'vitest';
import { startOfDay } from '../core/written-dates';
import { communityColWidth, communityRows, dateLabel } from './community-rows';

const today = at('15.6.2026 0:00');

/**
 * Text without numbers, such as "no date", becomes NaN, which is how the table below gets an
 * invalid time.
 */
function at(text: string): number {
  const [day, month, year, hour, minute] = text.split(/[. :]/).map(Number);
  return new Date(year, month - 1, day, hour, minute).getTime();
}

// Whole days count, not hours: 9 June is 6 days before 15 June and still in the week, although
// 14:10 is more than 6 times 24 hours later.
it.each([
  ['15.6.2026 14:10', '15.6.2026 14:10', 'Today'],
  ['15.6.2026 14:10', '15.6.2026 9:00', 'Today'],
  ['15.6.2026 14:10', '15.6.2026 0:05', 'Today'],
  ['15.6.2026 14:10', '14.6.2026 16:00', 'Yesterday'],
  ['15.6.2026 14:10', '14.6.2026 1:00', 'Yesterday'],
  ['15.6.2026 14:10', '13.6.2026 23:00', 'In the last Week'],
  ['15.6.2026 14:10', '9.6.2026 14:00', 'In the last Week'],
  ['15.6.2026 14:10', '5.6.2026 14:00', 'In the last Month'],
  ['15.6.2026 14:10', '15.3.2026 14:00', 'In the last Year'],
  ['15.6.2026 14:10', '15.5.2025 14:00', 'Older'],
  ['15.6.2026 14:10', 'no date', 'Older'],
  ['15.6.2026 0:30', '15.6.2026 0:20', 'Today'],
])('at %s, a drawing changed at %s is listed under "%s"', (now, modified, label) => {
  expect(dateLabel(at(modified), startOfDay(at(now)))).toBe(label);
});

it.each([23, 25])('lists yesterday as such after a day of %s hours', (hours) => {
  // 23 hours are about 0.96 days and 25 about 1.04, and both must round to 1. Unrounded, they
  // would give "Today" and "In the last Week".
  expect(dateLabel(today, today + hours * 3_600_000)).toBe('Yesterday');
});

// Pairs of widths on both sides of each limit, as the upper one already belongs to the next column
// count.
it.each([
  [499, 2],
  [500, 3],
  [767, 3],
  [768, 4],
  [1023, 4],
  [1024, 5],
  [1399, 5],
  [1400, 6],
])('fills a row of %i px with %i cards', (width, count) => {
  // Twenty items with one label are more than the widest row holds, so the first row is always
  // full.
  const items = Array.from({ length: 20 }, () => ({ time: today }));
  expect(communityRows(items, communityColWidth(width), today)[0].cells).toHaveLength(count);
});

it('begins a new row for each date label, and fills the last row when more drawings arrive', () => {
  const of = (...days: number[]) => days.map((day) => ({ time: at(`${day}.6.2026 9:00`) }));
  // At 25 percent a row holds four cards, so the five drawings of 15 June take two rows, and those
  // of 14 June start a third although the second has space.
  const day = of(15, 15, 15, 15, 15, 14, 14);
  const shape = (items: typeof day) =>
    communityRows(items, 25, today).map(({ cells, isFirst }) => [cells.length, isFirst]);
  expect(shape(day)).toEqual([
    [4, true],
    [1, false],
    [2, true],
  ]);
  const more = [...day, ...of(14, 14, 14)];
  // The first two rows are skipped because they stay the same. The row of two takes two of the
  // three new drawings, and the last one starts a row without a label.
  expect(shape(more).slice(2)).toEqual([
    [4, true],
    [1, false],
  ]);
});

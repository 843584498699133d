/*
 * Checks the day headers of a conversation, and the initials and number of heads that stand for
 * its people.
 */
import { expect, it } from 'vitest';
import { startOfDay } from '../../core/written-dates';
import type { SharedItem } from '../shared-comments.service';
import { chatRows, dayHeader } from './day-header';
import { peopleOf } from './thread-people';

/**
 * Months count from 0, so 4 is May. The times are local, as day limits depend on the time zone.
 */
const at = (day: number, hour: number, minute = 0) => new Date(2026, 4, day, hour, minute);

it.each([
  [at(14, 0, 10), at(14, 14, 30), 'Today'],
  [at(14, 9), at(14, 14, 30), 'Today'],
  [at(13, 23, 59), at(14, 0, 40), 'Yesterday'],
  [at(13, 13), at(14, 14, 30), 'Yesterday'],
  [at(12, 20), at(14, 14, 30), 'the date'],
])('shows a comment from %s, read at %s, under "%s"', (made, now, header) =>
  expect(dayHeader(made.getTime(), 'the date', startOfDay(now.getTime()))).toBe(header),
);

// Days of 23 and 25 hours occur when the clocks change. They are about 0.96 and 1.04 days, and
// both must round to 1.
it.each([23, 25])('shows yesterday as such after a day of %s hours', (hours) => {
  const yesterday = at(13, 0).getTime();
  expect(dayHeader(yesterday, 'the date', yesterday + hours * 3_600_000)).toBe('Yesterday');
});

it('shows a day header only above the first comment of each day', () => {
  const comments = ['13/05/2026 09:15', '13/05/2026 20:00', '14/05/2026 08:05'].map((short) => ({
    creatorId: 1,
    comment: '',
    commentDate: short,
    commentDateShort: short,
  }));
  // Reads day, hour and minute by position and ignores the month, so the dates above must be in
  // May 2026.
  const read = (date: string) =>
    at(Number(date.slice(0, 2)), Number(date.slice(11, 13)), Number(date.slice(14))).getTime();
  const rows = chatRows(comments, at(14, 0).getTime(), read);
  expect(rows.map(({ header, shortTime }) => [header, shortTime])).toEqual([
    ['Yesterday', '09:15'],
    [undefined, '20:00'],
    ['Today', '08:05'],
  ]);
});

const names = ['Robin Ashdown', 'Maya van Thornbury', 'Priya', 'Tomos Rhys'];
/**
 * A person's role id is their index in `names`, which makes Robin, with 0, the user in the test
 * below.
 */
const thread = (count: number, latest?: number): SharedItem => ({
  sharedItemId: 1,
  commenters: names
    .slice(0, count)
    .map((fullName, roleId) => ({ roleId, userAccount: { userAccountId: roleId, fullName } })),
  comments: latest === undefined ? [] : [{ creatorId: latest } as SharedItem['comments'][0]],
  unviewedCommentsCount: 0,
});

// The initials belong to the author of the latest comment, or to the last of the others if that
// was the user or there is no comment. So `thread(4, 1)` gives Maya's "MT", without "van", and
// `thread(4, 0)` gives "TR" for Tomos.
it.each([
  { of: thread(2), initials: 'MT', heads: 0, other: 'Maya van Thornbury' },
  { of: thread(3), initials: 'P', heads: 3 },
  { of: thread(4, 1), initials: 'MT', heads: 4 },
  { of: thread(4, 0), initials: 'TR', heads: 4 },
  { of: thread(1), initials: '', heads: 0 },
])('shows the other people as "$initials" with $heads heads', ({ of, initials, heads, other }) => {
  const people = peopleOf(of, 0);
  expect(people).toMatchObject({ initials, heads });
  expect(people.imageUser?.fullName).toBe(other);
});

import { type Observable, of } from 'rxjs';
import { expect, it } from 'vitest';
import type { UserDetails } from './user-details';
import { isOwn, firstSignedInUser, sportToBeginWith } from './user-record';

const coach = { user: { userAccountId: 7 } };
const schoolClass = { user: { userAccountId: 7, isStudentUser: true } };
const pupil = { ...schoolClass, userProfile: { userProfileId: 3 } };
const teacher = { ...schoolClass, voucherGroups: [{ voucherAdmin: true }] };
const classmatesItem = { authorId: 7, userProfileId: 4 };

it.each([
  ['their own item', coach, { authorId: 7, userProfileId: -1 }, true],
  ['an item from a list with ids as text', coach, { authorId: '7' }, true],
  ["somebody else's item", coach, { authorId: 8 }, false],
  ['a video without an author', {}, { authorId: -1 }, false],
  ["a pupil's own item", pupil, { authorId: 7, userProfileId: 3 }, true],
  ["a classmate's item", pupil, classmatesItem, false],
  ['an item of no pupil, for a pupil', pupil, { authorId: 7 }, false],
  ["a pupil's item before one has signed in", schoolClass, classmatesItem, false],
  ["a pupil's item, for the teacher", teacher, classmatesItem, true],
])('knows whether the user made %s', (_, user, record, expected) => {
  expect(isOwn(record as never, user as unknown as UserDetails)).toBe(expected);
});

it('knows who uses the page once somebody has signed in, in a class only with the pupil', () => {
  const known: unknown[] = [];
  of({}, schoolClass, pupil, coach)
    .pipe((records) => firstSignedInUser()(records as unknown as Observable<UserDetails>))
    .subscribe((record) => known.push(record));
  expect(known).toEqual([pupil]);
});

it.each([
  ['the last sport', '2', [1, 2], 2],
  ['the last sport before the list has loaded', 2, undefined, 2],
  ['the first sport if the last one was removed', 2, [1, 3], 1],
  ['the first sport if there is no last one', 0, [3], 3],
  ['no sport for a new user', 0, [], 0],
])('begins with %s', (_, lastSportId, own, expected) => {
  const userSportInterests = own?.map((sportCodeId) => ({ sportCodeId }));
  const record = { user: { lastSportId }, usi: { userSportInterests } };
  expect(sportToBeginWith(record as unknown as UserDetails)).toBe(expected);
});

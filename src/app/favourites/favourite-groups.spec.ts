/*
 * Checks how marked items are split and sorted by their times, and which groups the page gets for
 * which data. The translation function returns its key, so the labels don't depend on real texts.
 */
import { expect, it } from 'vitest';
import { favouriteGroups, partitioned } from './favourite-groups';

// Only a time above 0 is a mark; 0, -1 and a missing rating all mean that there is none.
it.each([
  [{ favouriteTimestamp: 5, ratingDateTimestamp: 5 }, [1, 1]],
  [{ favouriteTimestamp: 0, ratingDateTimestamp: -1 }, [0, 0]],
  [{ favouriteTimestamp: -1, ratingDateTimestamp: 5 }, [0, 1]],
  [undefined, [0, 0]],
])('counts an item as favourite and as rated by its times: %o', (userRating, counts) => {
  const { favourites, rated } = partitioned([{ userRating }]);
  expect([favourites.length, rated.length]).toEqual(counts);
});

it('begins with the latest mark', () => {
  const marked = (id: number, favouriteTimestamp: number, ratingDateTimestamp: number) => ({
    id,
    userRating: { favouriteTimestamp, ratingDateTimestamp },
  });
  // Item 2 has the later favourite time (7 against 5), item 1 the later rating (9 against 8), so
  // the two orders differ.
  const { favourites, rated } = partitioned([marked(1, 5, 9), marked(2, 7, 8)]);
  expect([favourites, rated].map((list) => list.map(({ id }) => id))).toEqual([
    [2, 1],
    [1, 2],
  ]);
});

/**
 * Without lists, the answers count as loading too, which gives the state before anything has
 * arrived.
 */
const groupsOf = (lists: object | undefined, noDrills = false) =>
  favouriteGroups(
    { lists, watchedAnswers: [], isLoadingAnswers: !lists, noDrills, isMobile: false },
    (key) => key,
  );
const names = (lists: object, noDrills = false) =>
  groupsOf(lists, noDrills).map(({ kind, part }) => `${part} ${kind}`);

it('shows no drills for a sport without a library, and no plans until there are some', () => {
  expect(names({})).toEqual([
    'favourites drills',
    'favourites sketches',
    'favourites answers',
    'rated drills',
    'rated sketches',
  ]);
  // The plan has no times at all and still appears, because plans aren't split by their marks.
  expect(names({ sessions: [{}] }, true)).toEqual([
    'favourites sketches',
    'favourites answers',
    'rated sketches',
    'rated sessions',
  ]);
});

it('counts nothing before it has loaded', () => {
  const labels = (lists?: object) => groupsOf(lists).map(({ label }) => label);
  expect(labels().join()).not.toContain('(');
  expect(labels({})).toEqual(labels().map((label) => `${label} (0)`));
});

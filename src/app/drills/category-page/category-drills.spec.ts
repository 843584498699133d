/*
 * Checks the rules for ranking drills and for replacing a category's list. The takeList tests pass
 * one result on as the current list of the next call, as happens when lists arrive one after
 * another.
 */
import { expect, it } from 'vitest';
import type { IDrill } from '../../core/records/drill';
import { takeList, topRated } from './category-drills';

const drill = (linkHref: string, more: Partial<IDrill> = {}): IDrill => ({
  practiceVariantId: 1,
  linkHref,
  ...more,
});

it('returns the five best-rated drills and keeps the order of equal ones', () => {
  // Uses each drill's position as its linkHref, so the result shows the original positions in
  // ranked order.
  const rated = (ratings: (number | undefined)[]) =>
    topRated(ratings.map((rating, index) => drill(`${index}`, { rating }))).map(
      (one) => one.linkHref,
    );
  expect(rated([4, 5, 4])).toEqual(['1', '0', '2']);
  // A missing rating counts as 0, so drill 0 comes sixth and is cut off.
  expect(rated([undefined, 1, 2, 3, 4, 5])).toEqual(['5', '4', '3', '2', '1']);
});

it('accepts only a new list of the open category', () => {
  const passing = { index: 'passing', drills: [drill('a')] };
  const current = takeList(passing, 'passing', undefined);
  expect(current.drills).toEqual([drill('a', { tidyDescription: '' })]);

  const again = { index: 'passing', drills: [drill('a'), drill('b')] };
  // Lists are compared by their first link only. Both start with 'a', so the current object itself
  // is kept despite the second drill.
  expect(takeList(again, 'passing', current)).toBe(current);
  expect(takeList({ index: 'passing', drills: [] }, 'passing', current)).toBe(current);
  expect(takeList({ index: 'shooting', drills: [drill('s')] }, 'passing', current)).toBe(current);

  // Another category doesn't show this one's drills, even if it is empty.
  expect(takeList(passing, 'shooting', current).drills).toBeUndefined();
  // An empty list is accepted here because this category has no drills yet, whereas above it must
  // not replace loaded ones.
  expect(takeList({ index: 'shooting', drills: [] }, 'shooting', current).drills).toEqual([]);
});

it('marks videos with a spoken description and converts descriptions to plain text', () => {
  const spoken = drill('a', { pracDescription: '<p>AUDIO DESCRIPTION ON</p><p>Pass*</p>' });
  const { drills } = takeList({ index: 'a', drills: [spoken] }, 'a', undefined);
  expect(drills?.[0].showVolume).toBe(true);
  expect(drills?.[0].tidyDescription?.trim()).toBe('Pass');
});

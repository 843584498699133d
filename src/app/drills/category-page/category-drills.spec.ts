import { expect, it } from 'vitest';
import type { IDrill } from '../../core/records/drill';
import { takeList, topRated } from './category-drills';

const drill = (linkHref: string, more: Partial<IDrill> = {}): IDrill => ({
  practiceVariantId: 1,
  linkHref,
  ...more,
});

it('puts the best five in front and keeps the order of equals', () => {
  const rated = (ratings: (number | undefined)[]) =>
    topRated(ratings.map((rating, index) => drill(`${index}`, { rating }))).map(
      (one) => one.linkHref,
    );
  expect(rated([4, 5, 4])).toEqual(['1', '0', '2']);
  expect(rated([undefined, 1, 2, 3, 4, 5])).toEqual(['5', '4', '3', '2', '1']);
});

it('takes the lists of its own category alone', () => {
  const passing = { index: 'passing', drills: [drill('a')] };
  const held = takeList(passing, 'passing', undefined);
  expect(held.drills).toEqual([drill('a', { tidyDescription: '' })]);

  const again = { index: 'passing', drills: [drill('a'), drill('b')] };
  expect(takeList(again, 'passing', held)).toBe(held);
  expect(takeList({ index: 'passing', drills: [] }, 'passing', held)).toBe(held);
  expect(takeList({ index: 'shooting', drills: [drill('s')] }, 'passing', held)).toBe(held);

  // The next category shows nothing of this one, also when it is empty.
  expect(takeList(passing, 'shooting', held).drills).toBeUndefined();
  expect(takeList({ index: 'shooting', drills: [] }, 'shooting', held).drills).toEqual([]);
});

it('marks films with a spoken description and makes texts plain', () => {
  const spoken = drill('a', { pracDescription: '<p>AUDIO DESCRIPTION ON</p><p>Pass*</p>' });
  const { drills } = takeList({ index: 'a', drills: [spoken] }, 'a', undefined);
  expect(drills?.[0].showVolume).toBe(true);
  expect(drills?.[0].tidyDescription?.trim()).toBe('Pass');
});

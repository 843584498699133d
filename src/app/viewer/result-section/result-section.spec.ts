import { expect, it } from 'vitest';
import { cardsOf, type ResultSection } from './result-section';

const tutorial = { title: 'Store drills', text: 'Press the star.', picture: 'star.svg' };

it.each<[number, Partial<ResultSection>, string]>([
  [2, {}, 'item item'],
  [10, { first: 3, feature: 'drills' }, 'item item item feature'],
  [0, { tutorial, feature: 'drills' }, 'tutorial feature'],
  [1, { tutorial }, 'item'],
  [3, { first: 3, counted: 'Answers' }, 'item item item'],
  [4, { first: 3, counted: 'Answers' }, 'item item item count'],
])('a section of %i items with %o has these cards: %s', (count, more, kinds) => {
  const items = Array.from({ length: count }, (_, index) => index);
  const section = { heading: 'DRILLS', viewAllAbove: 4, cardWidth: 178, ...more, items };
  expect(
    cardsOf(section)
      .map(({ kind }) => kind)
      .join(' '),
  ).toBe(kinds);
});

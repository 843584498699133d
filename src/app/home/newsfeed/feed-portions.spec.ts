import { expect, it } from 'vitest';
import { nextToDraw } from './feed-portions';

it.each([
  { readersCard: 0, drawn: [0, 1, 2, 3], next: 4 },
  { readersCard: 200, drawn: [0, 1, 2, 3], next: 200 },
  { readersCard: 200, drawn: [200, 201], next: 199 },
  { readersCard: 499, drawn: [499], next: 498 },
  { readersCard: 0, drawn: Array.from({ length: 13 }, (_, index) => index), next: undefined },
])(
  'renders card $next next if the user is at card $readersCard',
  ({ readersCard, drawn, next }) => {
    expect(nextToDraw(500, readersCard, (index) => drawn.includes(index))).toBe(next);
  },
);

import { expect, it } from 'vitest';
import type { FeedItem } from '../feed-item';
import { type FeedContext, feedSlots, viewerList, shownOnce } from './feed-slots';

const feed = (count: number) =>
  Array.from(
    { length: count },
    (_, index) => ({ contentId: index, contentType: 'DRILL', content: {} }) as FeedItem,
  );

const phone: FeedContext = {
  sportCodeId: 1009,
  isDesktop: false,
  isPupil: false,
  tasksDone: 2,
  hasWeek: true,
  weekIsKnown: true,
};

/** Returns the feed as text: a number for each item, a word for each other card. */
const written = (count: number, context: Partial<FeedContext>) =>
  feedSlots(feed(count), { ...phone, ...context })
    .map(({ before, position, after }) => [...before, position, ...after].join(' '))
    .join(' ');

it.each([
  [{}, 7, '0 webinars 1 2 recent levelUp 3 4 week preSeason 6 7'],
  [{ sportCodeId: 1001, tasksDone: 9 }, 6, '0 1 2 recent 3 4 week levelUp preSeason 6 masterclass'],
  [{ isDesktop: true, sportCodeId: 1002 }, 6, '0 1 2 3 4 week 6'],
  [{ isPupil: true, sportCodeId: 1002, weekIsKnown: false }, 6, '0 1 2 recent 3 4 5'],
  [{ sportCodeId: 1011, partnerAt: 3 }, 5, '0 1 2 recent partner levelUp 3 4 week'],
  [{ hasWeek: false, tasksDone: 0, sportCodeId: 1002 }, 5, '0 levelUp 1 2 recent 3 4'],
  [{ hasWeek: false, tasksDone: undefined, sportCodeId: 1002 }, 5, '0 1 2 recent 3 4'],
])(
  'puts the other cards between the items in the right places for %o',
  (context, count, places) => {
    expect(written(count, context)).toBe(places);
  },
);

it('adds the sessions of the week to the viewer only after a fifth item', () => {
  const kinds = (count: number, week?: unknown[]) =>
    viewerList(feed(count), week).map(({ contentType }) => contentType);
  expect(kinds(6, []).indexOf('SOW')).toBe(5);
  expect(kinds(4, [])).not.toContain('SOW');
  expect(kinds(6)).not.toContain('SOW');
});

it('shows repeated items once, and leaves out those without content', () => {
  const empty = { contentId: 9, contentType: 'DRILL' } as FeedItem;
  expect(shownOnce([null, empty, ...feed(3), ...feed(2)])).toEqual(feed(3));
});

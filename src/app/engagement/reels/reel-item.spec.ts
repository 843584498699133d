/*
 * Checks which reels are shown and in what order, when the built-in ones replace a reply, and how
 * a poster's path changes size.
 */
import { expect, it } from 'vitest';
import { BUILT_IN, orderReels, type ReelItem, reelsIn, thumbOf } from './reel-item';

const reel = (customPracticeId: number, priority: number, corvaneOnly = false) =>
  ({ customPracticeId, priority, corvaneOnly }) as ReelItem;
/**
 * Priority 10 tells the two orders apart: as a number it comes last, as a string it comes before
 * 2. Reel 5 drops out of adverts.
 */
const reels = [reel(1, 3), reel(2, 10), reel(3, 1), reel(4, 2), reel(5, 1, true)];

it.each([
  ['by priority', false, undefined, '3 5 4 1 2'],
  ['without what is for members only', true, undefined, '3 4 1 2'],
  ['the watched ones last, priorities as texts', true, ['3'], '2 4 1 3'],
  ['as texts, also when nothing was watched', false, [], '3 5 2 4 1'],
])('orders reels %s', (_how, isAdvert, watched, order) => {
  const ids = orderReels(reels, isAdvert, watched).map((one) => one.customPracticeId);
  expect(ids.join(' ')).toBe(order);
});

// `toBe` compares identity, so an unusable reply has to yield the constant itself, not a copy.
it.each([[[]], [{ message: 'no' }], [null], ['<html>'], [undefined]])(
  'keeps the built-in reels when the server answers %j',
  (reply) => expect(reelsIn(reply)).toBe(BUILT_IN),
);

it.each([
  ['/x/a.png', 'b', '/x/b.png'],
  ['/x/a.png', undefined, '/x/d.png'],
  ['/x/b.png', 'c', '/x/c.png'],
  ['/x/y.jpg', 'c', '/x/y.jpg'],
])('for the picture %s, returns size %s', (path, size, found) =>
  expect(thumbOf(path, size)).toBe(found),
);

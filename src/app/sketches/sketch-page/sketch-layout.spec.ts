/*
 * Checks which place and side layout an item gets from its size and the page's width, before the
 * user enlarges it.
 */
import { expect, it } from 'vitest';
import { placeIn } from '../../item/item-layout';
import { sketchLayout } from './sketch-layout';

// A row holds the name, the item, the page's width, and the expected place and side layout. The
// square has its size as text, and 500 by 500 counts as upright, since equal sides are enough.
it.each([
  ['a drawing on a phone', { width: 600, height: 400, externalId: '' }, 390, 'holder', false],
  [
    'a small drawing on a wide page',
    { width: 300, height: 200, externalId: '' },
    900,
    'holder',
    true,
  ],
  [
    'a square, by its texts',
    { width: '500', height: '500', externalId: '' },
    390,
    'preview',
    false,
  ],
  [
    'an upright video on a wide page',
    { width: 360, height: 640, externalId: '' },
    900,
    'besideTexts',
    true,
  ],
  ['an upload without a size yet', { width: -1, height: -1, externalId: '' }, 390, 'holder', false],
  ['a video of the video site', { externalId: '{"youtube":"x"}' }, 900, 'holder', false],
])('chooses the layout of %s', (_, item, pageWidth, place, isSideLayout) => {
  const layout = sketchLayout(item, pageWidth);
  expect([placeIn(layout, false), layout.isSideLayout]).toEqual([place, isSideLayout]);
});

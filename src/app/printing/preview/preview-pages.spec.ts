/*
 * Checks how blocks are split over pages and how picture addresses are rewritten, each with a
 * table of cases. Page layouts are written as short texts, which are parsed into blocks and built
 * again from the result for comparison.
 */
import { expect, it } from 'vitest';
import type { RenderObject } from '../../plan/layout/render-object';
import { pictureAddress } from './practice-row.component';
import { pagesOf } from './preview-pages';

/**
 * Read in both directions: letter to block type for the input, and type to letter for the output.
 */
const kinds = { p: 'header', s: 'sectionHeader', r: 'sessionPracticeRow', f: 'footer' } as const;

/**
 * Creates blocks from a text such as "p20 s10 r50": the first letter of their kind, and their
 * height.
 */
const blocks = (text: string) =>
  text.split(' ').map((word) => ({
    content: { type: kinds[word[0] as keyof typeof kinds] } as RenderObject,
    height: Number(word.slice(1)),
  }));

// Pages are 100 px high; "|" separates them and "+" marks height added to a page's last row. In
// "p20 r40 s10 r50", 70 px are used when r50 arrives, so s10 leaves with it and r40 grows by the
// free 40. A block of height 0, such as s0, is dropped.
it.each([
  ['all on one page', 'p20 s0 r30 r40', 'p20 r30 r40'],
  ['fills the row before a heading that moves', 'p20 r75 s10 r50', 'p20 r75+5 | s10 r50'],
  ['moves a heading with its row', 'p20 r40 s10 r50', 'p20 r40+40 | s10 r50'],
  ['moves the headings of empty sections too', 'p20 r40 s10 s10 r50', 'p20 r40+40 | s10 s10 r50'],
  ['moves a footer that does not fit, with a heading above it', 'r80 s10 f20', 'r80+20 | s10 f20'],
  [
    'moves a first row that does not fit below the header',
    'p20 s10 r90 r10',
    'p20 | s10 r90 | r10',
  ],
  ['leaves it there for the plan’s picture', 'p20 s10 r90 r10', 'p20 s10 r90 | r10', true],
  ['leaves a row that is too high on a page of its own', 'r20 r150 r10', 'r20+80 | r150 | r10'],
  ['keeps a carried heading with such a row', 's10 r150 r10', 's10 r150 | r10'],
])('%s', (_, before, after, isPicture = false) => {
  const drawn = pagesOf(blocks(before), 100, isPicture).map(({ items }) =>
    items
      .map(({ contentType, height, extraHeight }) => {
        const letter = Object.entries(kinds).find(([, kind]) => kind === contentType)?.[0];
        return (letter ?? '?') + height + (extraHeight ? `+${extraHeight}` : '');
      })
      .join(' '),
  );
  expect(drawn.join(' | ')).toBe(after);
});

const hosts = { mainServer: 'https://main', mediaHost: 'https://media' };

// Only diagrams below "/viewer" and GIFs change host. A still named "0.jpg" goes through the proxy
// only for a thumbnail.
it.each([
  ['https://media/viewer/movies/a.png', false, 'https://main/viewer/movies/a.png'],
  ['https://media/a.gif', false, 'https://main/a.gif'],
  ['https://media/thumbnail/a.png', true, 'https://media/thumbnail/a.png'],
  ['https://stills/vi/x/0.jpg', false, 'https://stills/vi/x/0.jpg'],
  [
    'https://stills/vi/x/0.jpg',
    true,
    'https://main/drills/i/v5/imageProxy.jsp?url=https://stills/vi/x/0.jpg',
  ],
])('loads the picture %s (as a thumbnail: %s) from %s', (image, generateThumb, address) => {
  expect(pictureAddress(image, generateThumb, hosts)).toBe(address);
});

import { describe, expect, it } from 'vitest';
import type { IDrill } from '../../core/records/drill';
import { placeIn } from '../../item/item-layout';
import { copiedText } from './copied-text';
import { firstLayout, resized, textCap } from './page-layout';

describe("the layout of a drill's page", () => {
  it.each([
    // size, type, page, later page width -> place, side layout, side layout after the change
    ['600', '800', 'VMP4', 390, 380, 'preview', false, false],
    ['550', '400', '0', 700, 710, 'holder', true, false],
    ['480', '300', '0', 700, 710, 'holder', true, true],
    ['540', '960', 'AWSU', 600, 590, 'holder', false, false],
    ['540', '960', 'AWSU', 660, 670, 'besideTexts', true, false],
    [undefined, undefined, '0', 390, 380, 'holder', false, false],
  ])(
    'for a drill of %s x %s (%s) on %i px',
    (width, height, fileType, page, later, place, side, laterSide) => {
      const layout = firstLayout({ width, height, fileType }, page);
      expect([placeIn(layout, false), layout.isSideLayout]).toEqual([place, side]);
      expect(resized(layout, Number(width), later).isSideLayout).toBe(laterSide);
    },
  );

  it('shows a portrait video in full after the user has asked for it', () => {
    expect(placeIn(firstLayout({ width: 9, height: 16 }, 390), true)).toBe('full');
  });

  it.each([
    [800, 700, 550],
    [800, 500, 0],
    [405, 500, 0],
    [240, 500, 0],
  ])('in a scroll area of %i px, shortens texts of %i px to %i px', (area, text, cap) => {
    expect(textCap(area, text)).toBe(cap);
  });
});

it("copies a drill's texts as plain text", () => {
  const drill: Partial<IDrill> = {
    pracTitle: 'Rondo',
    pracDescription: '<p>Two <span class="a">sides</span></p><ul><li>Pass</li><li>Move</li></ul>',
    pracCoachingPoints: 'Look up<br>Talk',
    setup: '20 x 20',
  };
  expect(copiedText(drill as IDrill)).toBe(
    'Rondo\n\nDescription \n\n\nTwo sides\n\n\n - Pass\n - Move\n\n\nCoaching Points \n\n' +
      'Look up\nTalk\n\nSetup \n\n20 x 20',
  );
});

/*
 * Checks where pitches land on their canvases and how paths are transformed. The first test runs
 * once per template with a year and a background, placing the pitch's corners with the same
 * pitchScale the contact sheet uses. The second feeds one small path through placePath, turned and
 * then mirrored.
 */
import { expect, it } from 'vitest';
import { cornersOf, pitches } from '../../../local-server/pictures/chalkboard-pitches.ts';
import { placePath, placePoint } from '../../../local-server/pictures/place.ts';
import { canvasTemplates } from '../../../src/app/chalkboard/catalogue/canvas-layouts.ts';
import { pitchScale } from './sheet.ts';

it.each(canvasTemplates.filter(({ year, backgroundId }) => year && backgroundId))(
  'shows the whole pitch on the canvas of $sport $name',
  (layout) => {
    const pitch = pitches[layout.backgroundId ?? ''];
    const { angle, left, top, canvasWidth, canvasHeight } = layout;
    const scale = pitchScale(layout, pitch);
    const turns = angle === 90 ? 1 : 0;
    const corners = cornersOf(pitch).map((corner) =>
      placePoint(corner, { scale, turns, origin: [left, top] }),
    );
    // A quarter turn can swap which corner has the lower x, so the values are sorted. The
    // comparator is needed because the default sort compares numbers as text.
    const [x1, x2] = corners.map(([x]) => x).sort((a, b) => a - b);
    const [y1, y2] = corners.map(([, y]) => y).sort((a, b) => a - b);
    expect(Math.min(x1, y1, canvasWidth - x2, canvasHeight - y2)).toBeGreaterThan(3);
    // The pitch is centred and as large as its proportions allow.
    expect(Math.abs(x1 + x2 - canvasWidth)).toBeLessThan(14);
    // The sum minus the height equals the top margin minus the bottom margin, so the pitch may sit
    // up to 7 units off centre.
    expect(Math.abs(y1 + y2 - canvasHeight)).toBeLessThan(14);
    expect(Math.max((x2 - x1) / canvasWidth, (y2 - y1) / canvasHeight)).toBeGreaterThan(0.8);
  },
);

it('rotates and mirrors paths that contain arcs', () => {
  const path = 'M0 0H2a1 1 0 0 1 1 1V3Z';
  const origin = [10, 0] as const;
  // One turn maps x, y to 10 - 2y, 2x here, so 2, 0 becomes 10, 4. Mirroring reverses the
  // direction of the arc, which is why its sweep flag changes from 1 to 0 below.
  expect(placePath(path, { scale: 2, turns: 1, origin })).toBe('M10 0L10 4A2 2 0 0 1 8 6L4 6Z');
  expect(placePath(path, { scale: 1, mirrored: true, origin })).toBe(
    'M10 0L8 0A1 1 0 0 0 7 1L7 3Z',
  );
});

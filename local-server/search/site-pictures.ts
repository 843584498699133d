import { type Actions, openText, Reply } from '../action.ts';
import { colour, element, svg } from '../pictures/svg.ts';

const box = (x: number, y: number, width: number, height: number, fill: string, rx = 0) =>
  element('rect', { x, y, width, height, fill, rx });

function picture(width: number, height: number, inside: string) {
  const drawn = svg(width, height, inside);
  return openText(() => new Reply(drawn, 200, { 'content-type': 'image/svg+xml' }));
}

/** A folder with a pitch on it. */
const category =
  element('path', {
    d: 'M8 22q0-6 6-6h24l8 8h36q6 0 6 6v44q0 6-6 6H14q-6 0-6-6Z',
    fill: colour.brandDeep,
  }) +
  box(18, 32, 60, 38, colour.brand, 2) +
  element('path', {
    d: 'M48 32v38M18 42h9v18h-9M78 42h-9v18h9',
    fill: 'none',
    stroke: colour.white,
    'stroke-width': 2,
  }) +
  element('circle', {
    cx: 48,
    cy: 51,
    r: 7,
    fill: 'none',
    stroke: colour.white,
    'stroke-width': 2,
  });

/** Draws a placeholder for a plan without a picture. */
function blankPlan(width: number, height: number): string {
  const rows = Array.from(
    { length: Math.floor((height - 70) / 60) },
    (_, index) => 60 + index * 60,
  );
  return (
    box(0, 0, width, height, colour.white) +
    box(0, 0, width, 40, colour.panel) +
    rows
      .map((y) => box(16, y, 72, 46, colour.line) + box(100, y, width - 120, 10, colour.line))
      .join('')
  );
}

/** The website's pictures that search results show. */
export const sitePictures: Actions = {
  'drills/i/v5/assets/gfx/drill-category.png': picture(96, 96, category),
  'drills/session/landscapePreview.png': picture(420, 297, blankPlan(420, 297)),
  'drills/session/portraitPreview.png': picture(297, 420, blankPlan(297, 420)),
};

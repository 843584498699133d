/*
 * Draws miniature pictures of plans, with outlined boxes and grey bars in place of real content. A
 * name is first looked up among the organisation's own pictures and otherwise taken as a template,
 * whose layout gives the orientation, header and columns. A template is laid out from top to
 * bottom with a running height, so the header has to be built before the rows that fill the
 * remaining space.
 */
import { drawFigure, type Pose, poses } from './figure.ts';
import { box, greek } from './interface.ts';
import { colour, svg, drawText } from './svg.ts';

/** Pictures of the print templates, and those that the templates of one organisation contain. */

interface Sheet {
  landscape?: boolean;
  /** Widths of the columns, as shares of the whole. */
  columns: number[];
  /** Number of boxes in each row of the header. */
  header: number[];
  organisation?: boolean;
}

/**
 * The shares in `columns` must add up to 1 for the table to end at the right margin.
 */
const sheets: Record<string, Sheet> = {
  simpleKVPortrait: { columns: [1], header: [1] },
  standardKVPortrait: { columns: [0.1, 0.5, 0.4], header: [4, 2] },
  standardKVLandscape: { landscape: true, columns: [0.07, 0.5, 0.43], header: [6, 2] },
  lessonPlanLandscape: { landscape: true, columns: [0.666, 0.334], header: [4, 2, 1] },
  jolmLevel2Landscape2010: { landscape: true, columns: [0.07, 0.5, 0.43], header: [3, 2] },
  fenkBlank: { landscape: true, columns: [0.5, 0.25, 0.25], header: [2, 2], organisation: true },
};

/** Draws an empty plan in the layout of a template, by the name of its picture. */
export function drawTemplate(name: string): string {
  // An unlisted name is judged by its spelling: with "portrait" in it, in any case, it gets the
  // standard upright layout, otherwise the landscape one.
  const sheet =
    sheets[name] ?? sheets[/Portrait/i.test(name) ? 'standardKVPortrait' : 'standardKVLandscape'];
  const [width, height] = sheet.landscape ? [297, 210] : [210, 297];
  // Leaves a margin of 12 on both sides, so 273 in landscape and 186 in portrait.
  const inner = width - 24;
  const edge = (x: number, y: number, w: number, h: number) =>
    `<rect x="${x}" y="${y}" width="${w}" height="${h}" fill="none" stroke="#b9bec9" stroke-width=".8"/>`;
  let y = 36;
  // Each number becomes a row of equal boxes over the full width. [4, 2, 1] in landscape gives
  // boxes of 68.25, 136.5 and 273, and moves `y` from 36 to 78.
  const header = sheet.header.map((count) => {
    const each = inner / count;
    const boxes = Array.from(
      { length: count },
      (_, index) =>
        edge(12 + index * each, y, each, 14) +
        greek(15 + index * each, y + 3, [each * 0.4], { thick: 2.4, fill: '#c9cdd6' }),
    );
    y += 14;
    return boxes.join('');
  });
  y += 6;
  // Only whole rows are drawn. Landscape with two header rows starts at 70, and (210 - 12 - 70) /
  // 42 gives 3.
  const rows = Math.floor((height - 12 - y) / 42);
  const body = Array.from({ length: rows }, (_, row) => {
    let x = 12;
    return sheet.columns
      .map((share, column) => {
        const cell = inner * share;
        // Keeps the left edge of this cell, because `x` moves on to the next one right after.
        const at = { x, y: y + row * 42 };
        x += cell;
        // The widest column holds the picture; columns that tie for widest would all get one.
        const main = cell === Math.max(...sheet.columns) * inner;
        // Text starts at 53, beside the 44 wide picture, or at 4 without one. Only a picture in
        // the very first cell is green.
        return (
          edge(at.x, at.y, cell, 42) +
          (main ? box(at.x + 4, at.y + 5, 44, 30, 1.5, column + row ? '#cfe0ea' : '#cfe8d2') : '') +
          greek(
            at.x + (main ? 53 : 4),
            at.y + 7,
            [0.8, 0.9, 0.6].map((part) => Math.max(4, (cell - (main ? 58 : 8)) * part)),
            { thick: 2.6, step: 8, fill: '#dcdfe6' },
          )
        );
      })
      .join('');
  });
  const sign = sheet.organisation
    ? organisationSign(width - 74, 5, 27)
    : box(width - 56, 12, 44, 9, 2, colour.action);
  return svg(
    width,
    height,
    box(0, 0, width, height, 0, '#fff') +
      greek(12, 14, [inner * 0.4], { thick: 8, fill: '#9aa3b2' }) +
      sign +
      header.join('') +
      body.join(''),
  );
}

function organisationSign(x: number, y: number, height: number): string {
  // The shapes are drawn for a height of 64, so a height of 27 scales them by about 0.42.
  const unit = height / 64;
  return `<g transform="translate(${x} ${y}) scale(${unit})"><path d="M8 52C20 18 34 18 40 34C46 50 58 46 62 12" fill="none" stroke="#7c62ab" stroke-width="9" stroke-linecap="round"/><circle cx="24" cy="12" r="7" fill="${colour.action}"/>${drawText('FENK', 70, 44, 26, { fill: '#5f4a8a' })}</g>`;
}

/**
 * Heights are negative upwards from the standing foot at 0. Both legs start at the hip and both
 * arms at the shoulder, so a moved joint must change in each list. The raised foot ends at the
 * other knee.
 */
const balance: Pose = {
  trunk: [
    [0, -0.5],
    [0.01, -0.8],
    [0.01, -0.91],
  ],
  arms: [
    [
      [0, -0.78],
      [-0.18, -0.8],
      [-0.34, -0.84],
    ],
    [
      [0, -0.78],
      [0.18, -0.8],
      [0.34, -0.84],
    ],
  ],
  legs: [
    [
      [0, -0.5],
      [0.12, -0.34],
      [0, -0.25],
    ],
    [
      [0, -0.5],
      [0, -0.25],
      [0, 0],
    ],
  ],
};

const pupil = { shorts: colour.panel, socks: colour.white, skin: '#c98d5f', hair: '#26211f' };

/** Pictures in the header of the organisation's plans. */
const organisation: Record<string, () => string> = {
  fenkHeader: () => svg(141, 64, organisationSign(0, 0, 64)),
  RidorevBalance: () =>
    svg(
      60,
      64,
      box(0, 0, 60, 64, 4, '#e8e0f3') +
        drawFigure(balance, { ...pupil, shirt: '#7c62ab' }, { x: 30, y: 59, height: 54 }),
    ),
  // The figure is placed at 52 but its shadow at 60, and this gap makes it look off the ground.
  RidorevJumping: () =>
    svg(
      60,
      64,
      box(0, 0, 60, 64, 4, '#fde3b8') +
        `<ellipse cx="31" cy="60" rx="13" ry="2" fill="#1c1d26" opacity=".25"/>` +
        drawFigure(poses.run, { ...pupil, shirt: colour.action }, { x: 30, y: 52, height: 48 }),
    ),
};

export function drawPlannerPicture(name: string): string {
  return Object.hasOwn(organisation, name) ? organisation[name]() : drawTemplate(name);
}

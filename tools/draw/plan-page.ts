/*
 * Builds one page of a plan as SVG text: a dark header with the title and a line about the plan,
 * then a grid of rows. `drawPlanPage` works out the cells and hands each position to `drawRow`,
 * which places diagram, title, text and minutes inside it. Nothing measures the real width of a
 * text. `wrap` breaks lines by counting characters, so the divisors passed to it belong to the
 * font sizes used beside them.
 */
import { drawDiagram } from '../../local-server/pictures/diagram.ts';
import type { PlanPage, PlanPageRow } from '../../local-server/pictures/plan-picture.ts';
import { colour, element, escapeXml, fonts } from '../../local-server/pictures/svg.ts';

/** Draws an A4 page of 210 x 297 units with as many rows as fit. */
export function drawPlanPage(page: PlanPage): string {
  const [width, height] = page.landscape ? [297, 210] : [210, 297];
  const columns = page.landscape ? 2 : 1;
  const cell = { width: (width - 16 - (columns - 1) * 8) / columns, height: 55 };
  // The header and its margin take 42 units. Portrait gives floor(255 / 55) = 4 rows, landscape 3
  // lines of 2 columns, so 6 rows. Further rows of the page are left out.
  const lines = Math.floor((height - 42) / cell.height);
  const rows = page.rows.slice(0, columns * lines).map((row, index) =>
    drawRow(row, {
      x: 8 + (index % columns) * (cell.width + 8),
      y: 42 + Math.floor(index / columns) * cell.height,
      width: cell.width,
    }),
  );
  // `wrap` returns at least one line, even for an empty title, so the first one exists. In
  // portrait it holds about 32 characters.
  const head = drawText(wrap(page.title, width / 6.4, 1)[0], {
    x: 20,
    y: 17,
    size: 11,
    fill: colour.white,
    bold: true,
  });
  return element(
    'svg',
    {
      xmlns: 'http://www.w3.org/2000/svg',
      viewBox: `0 0 ${width} ${height}`,
      width: width * 3,
      height: height * 3,
    },
    `<rect width="${width}" height="${height}" fill="#fff"/><rect width="${width}" height="34" fill="${colour.bar}"/><rect width="${width}" height="1.6" y="34" fill="${colour.action}"/>` +
      `<path d="M8 8H13V26H8Z" fill="${colour.action}"/>` +
      head +
      drawText(page.about ?? '', { x: 20, y: 26.5, size: 6, fill: '#c9cbd6' }) +
      rows.join(''),
  );
}

function drawRow(row: PlanPageRow, at: { x: number; y: number; width: number }): string {
  const picture = row.diagram ? 72 : 0;
  const x = at.x + (picture ? picture + 6 : 0);
  // Only the title makes room for the minutes, whose label is 9 units high. The text starts below
  // it and uses the full width.
  const room = at.width - (x - at.x) - (row.minutes ? 23 : 0);
  const titles = wrap(row.title, room / 4.2, 2);
  // A second title line costs one line of text. The last baseline is then at 7 + 17 + 3 * 6.6 =
  // 43.8, or at 41.9 with one title line, both above the rule at 51.
  const text = row.text
    ? wrap(row.text, (at.width - (x - at.x)) / 2.75, titles.length > 1 ? 4 : 5)
    : [];
  // Parts that a row lacks are falsy here, including 0 minutes, and are filtered out before
  // joining.
  return [
    row.diagram &&
      drawDiagram(row.diagram, { size: 'medium', inside: { x: at.x, y: at.y, width: picture } }),
    ...titles.map((line, index) =>
      drawText(line, { x, y: at.y + 7 + index * 8.5, size: 7.5, fill: colour.ink, bold: true }),
    ),
    ...text.map((line, index) =>
      drawText(line, {
        x,
        y: at.y + 7 + titles.length * 8.5 + index * 6.6,
        size: 5.2,
        fill: '#656565',
      }),
    ),
    row.minutes &&
      `<rect x="${at.x + at.width - 21}" y="${at.y}" width="21" height="9" rx="4.5" fill="${colour.action}"/>` +
        element(
          'text',
          {
            x: at.x + at.width - 10.5,
            y: at.y + 6.5,
            'font-size': 5.4,
            'font-weight': 700,
            'font-family': fonts,
            'text-anchor': 'middle',
            fill: colour.ink,
          },
          `${row.minutes} min`,
        ),
    `<path d="M${at.x} ${at.y + 51}H${at.x + at.width}" stroke="${colour.line}" stroke-width=".8"/>`,
  ]
    .filter(Boolean)
    .join('');
}

function drawText(
  text: string,
  of: { x: number; y: number; size: number; fill: string; bold?: boolean },
): string {
  if (!text) return '';
  const { x, y, size, fill, bold } = of;
  return element(
    'text',
    { x, y, fill, 'font-family': fonts, 'font-size': size, 'font-weight': bold ? 700 : undefined },
    escapeXml(text),
  );
}

/**
 * Breaks a text into lines of about `signs` characters. If there are more than `most` lines, the
 * last one ends in dots.
 */
function wrap(text: string, signs: number, most: number): string[] {
  const lines = [''];
  for (const word of text.split(/\s+/)) {
    const line = lines[lines.length - 1];
    // The comparison leaves room for the space: with 10 signs, `hello` and `word` (5 + 4 < 10) fit
    // as exactly 10 characters. A word longer than a line is not cut.
    if (!line) lines[lines.length - 1] = word;
    else if (line.length + word.length < signs) lines[lines.length - 1] = `${line} ${word}`;
    else lines.push(word);
  }
  if (lines.length <= most) return lines;
  return [...lines.slice(0, most - 1), `${lines[most - 1]}…`];
}

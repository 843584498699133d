/*
 * Builds an SVG sheet with two rows of tiles from the diagrams in a session plan. The orientation
 * fixes the tile size and the number of columns, and the size of the sheet and the position of
 * each tile follow from these. Diagrams fill the tiles in plan order, clipped to rounded corners.
 * If a place remains, the next tile shows the total minutes or, without them, the number of rows.
 */
import { type Diagram, drawDiagram } from './diagram.ts';
import { colour, element, middle, svg, drawText } from './svg.ts';

/** Content of the picture of a session plan. */
export interface PlanPage {
  title: string;
  /** Line below the title, such as the place and date. */
  about?: string;
  landscape?: boolean;
  rows: readonly PlanPageRow[];
}

export interface PlanPageRow {
  title: string;
  text?: string;
  minutes?: number;
  diagram?: Diagram;
}

const GAP = 5;
const LANDSCAPE = { columns: 2, width: 142.5, height: 95 };
const PORTRAIT = { columns: 1, width: 200, height: 133.3 };

interface Tile {
  x: number;
  y: number;
  width: number;
  height: number;
}

/**
 * Draws the first drills of a plan as large as the sheet allows. A free place shows the plan's
 * length.
 */
export function drawPlanPicture({ landscape, rows }: PlanPage): string {
  const { columns, ...size } = landscape ? LANDSCAPE : PORTRAIT;
  const places = 2 * columns;
  const tile = (index: number): Tile => ({
    x: GAP + (index % columns) * (size.width + GAP),
    y: GAP + Math.floor(index / columns) * (size.height + GAP),
    ...size,
  });
  // Landscape gives 5 + 2 × 147.5 = 300 by 5 + 2 × 100 = 205 units, written out at three pixels
  // per unit.
  const [width, height] = [GAP + columns * (size.width + GAP), GAP + 2 * (size.height + GAP)];
  const drills = rows.flatMap(({ diagram }) => diagram ?? []).slice(0, places);
  // Counts all rows, including those without a diagram and those that find no place.
  const minutes = rows.reduce((sum, row) => sum + (row.minutes ?? 0), 0);
  // With two drills in landscape this is at x 5, y 105, and grows from 142.5 to 290 wide. On a
  // full sheet it lies below the edge and isn't drawn.
  const free = tile(drills.length);
  // Use the whole row if it is empty.
  if (free.x === GAP) free.width = width - 2 * GAP;
  return svg(
    width * 3,
    height * 3,
    `<rect width="${width}" height="${height}" fill="${colour.white}"/>` +
      drills.map((drill, index) => drawTile(drill, tile(index), index)).join('') +
      (drills.length < places ? drawLength(free, minutes || rows.length, !!minutes) : ''),
    `0 0 ${width} ${height}`,
  );
}

function drawTile(drill: Diagram, { x, y, width, height }: Tile, index: number): string {
  const corners = element('rect', { x, y, width, height, rx: 4 });
  return (
    element('clipPath', { id: `tile${index}` }, corners) +
    element(
      'g',
      { 'clip-path': `url(#tile${index})` },
      drawDiagram(drill, { size: 'medium', inside: { x, y, width } }),
    )
  );
}

function drawLength({ x, y, width, height }: Tile, length: number, isTime: boolean): string {
  const line = (text: string, below: number, size: number) =>
    drawText(text, x + width / 2, y + height / 2 + below, size, middle(colour.brandDeep));
  return (
    element('rect', { x, y, width, height, rx: 4, fill: '#e3f2f9' }) +
    line(`${length}`, 4, 34) +
    line(isTime ? 'min' : length === 1 ? 'practice' : 'practices', 21, 13)
  );
}

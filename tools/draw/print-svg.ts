/*
 * Rewrites an SVG as closed polygons without strokes. The renderer supplies each shape as rows of
 * points, and filled areas are written out directly. Lines are cut at their corners by `pieces`,
 * and `thick` turns each piece into an outline of its own.
 */
import { simplified } from '../../local-server/pictures/paths.ts';
import { round } from '../../local-server/pictures/svg.ts';
import type { Point, Renderer } from './browser.ts';

/**
 * Simplifies a drawing for printed plans. Printing supports only filled shapes with absolute
 * straight lines, no view boxes, transforms or round line ends.
 */
export async function forPrint(svg: string, renderer: Renderer): Promise<string> {
  const { width, height, shapes } = await renderer.outlines(svg);
  // A shape's fill comes before its stroke, so the line stays on top.
  const drawn = shapes.flatMap(({ rows, fill, stroke, thickness }) => [
    ...(fill ? [path(rows, fill)] : []),
    ...(stroke
      ? [
          path(
            rows.flatMap((row) => pieces(row).map((piece) => thick(piece, thickness))),
            stroke,
          ),
        ]
      : []),
  ]);
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${drawn.join('')}</svg>`;
}

const path = (rows: Point[][], fill: string): string =>
  `<path d="${rows
    .map(
      (row) =>
        `M${simplified(row, 0.03)
          .map((point) => point.map(round).join(' '))
          .join('L')}Z`,
    )
    .join('')}" fill="${fill}"/>`;

/** Splits a line at its corners into smooth pieces. */
function pieces(row: Point[]): Point[][] {
  const cut: Point[][] = [[row[0]]];
  for (let index = 1; index < row.length; index++) {
    cut[cut.length - 1].push(row[index]);
    const next = row[index + 1];
    // 0.35 is about 20 degrees. The corner point ends one piece and starts the next, so their
    // round ends overlap and close the joint.
    if (next && turn(row[index - 1], row[index], next) > 0.35) cut.push([row[index]]);
  }
  return cut;
}

function turn(a: Point, b: Point, c: Point): number {
  const angle = Math.atan2(c[1] - b[1], c[0] - b[0]) - Math.atan2(b[1] - a[1], b[0] - a[0]);
  // Sine and cosine bring the difference into the range of half a turn: from 170 to -170 degrees
  // is 20, not 340.
  return Math.abs(Math.atan2(Math.sin(angle), Math.cos(angle)));
}

/** Returns the outline of a thick line with round ends. */
function thick(row: Point[], thickness: number): Point[] {
  const half = thickness / 2;
  // The direction at a point runs from its previous to its next neighbour. At the ends the point
  // itself stands in for the missing one.
  const angle = (index: number) => {
    const [bx, by] = row[Math.max(0, index - 1)];
    const [ax, ay] = row[Math.min(row.length - 1, index + 1)];
    return Math.atan2(ay - by, ax - bx);
  };
  const at = ([x, y]: Point, direction: number): Point => [
    x + half * Math.cos(direction),
    y + half * Math.sin(direction),
  ];
  const side = (by: number) => row.map((point, index) => at(point, angle(index) + by));
  const cap = (point: Point, from: number) =>
    Array.from({ length: 9 }, (_, index) => at(point, from + (Math.PI * index) / 8));
  const last = row.length - 1;
  // Goes along one side, around the end, back along the other side and around the start.
  return [
    ...side(-Math.PI / 2),
    ...cap(row[last], angle(last) - Math.PI / 2),
    ...side(Math.PI / 2).reverse(),
    ...cap(row[0], angle(0) + Math.PI / 2),
  ];
}

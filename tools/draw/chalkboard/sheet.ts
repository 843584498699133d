/*
 * Builds one large SVG that shows canvas templates in a grid, each with its sport's colour and its
 * pitch. For each layout, contactSheet works out a cell, draws the background and lets layPitch
 * add the pitch in the canvas's own coordinates. The scale comes from pitchScale, which the tests
 * use too, so preview and tests agree on the size.
 */
import { sampleSports } from '../../../local-server/core/sample-sports.ts';
import {
  drawPitch,
  type Pitch,
  pitches,
} from '../../../local-server/pictures/chalkboard-pitches.ts';
import { element } from '../../../local-server/pictures/svg.ts';
import type { CanvasLayout } from '../../../src/app/chalkboard/catalogue/canvas-layouts.ts';
import { canvasColour } from '../../../src/app/chalkboard/catalogue/colours.ts';

/**
 * Removes the outer svg tags so that the drawing can go inside a group. The g flag matters: the
 * opening and the closing tag are two separate matches.
 */
const inside = (svg: string): string => svg.replace(/^<svg[^>]*>|<\/svg>$/g, '');

/** Returns the scale of a pitch on its canvas. Templates give its size before the rotation. */
export function pitchScale(
  { pitchScaleDirection, pitchScale }: CanvasLayout,
  pitch: Pitch,
): number {
  // With pitchScale 300 and a pitch of 60 by 100, the direction 'width' gives 5 and any other
  // gives 3.
  return pitchScale / pitch.size[pitchScaleDirection === 'width' ? 0 : 1];
}

function layPitch(layout: CanvasLayout): string {
  const pitch = pitches[layout.backgroundId ?? ''];
  if (!pitch) return '';
  const { left, top, angle } = layout;
  // SVG applies these from right to left: the pitch is scaled, turned about its own origin and
  // then moved. In another order, left and top would be scaled or turned as well.
  const transform = `translate(${left} ${top}) rotate(${angle}) scale(${pitchScale(layout, pitch)})`;
  return element('g', { transform }, inside(drawPitch(pitch)));
}

/** Draws all canvases with their pitches side by side, as a preview. */
export function contactSheet(layouts: readonly CanvasLayout[]): {
  svg: string;
  width: number;
  height: number;
} {
  const codes = new Map(
    sampleSports().map((sport) => [sport.PracticeSportName, sport.SportCodeId]),
  );
  // A missing or unknown sport falls back to code 0.
  const colourOf = (sport: string | null) => canvasColour(codes.get(sport ?? '') ?? 0);
  const cell = { width: 470, height: 500 };
  const columns = 10;
  const drawn = layouts.map((layout, index) => {
    const { canvasWidth, canvasHeight } = layout;
    // The margins are 10 on both sides, 34 above for the label and 16 below. A canvas of 900 by
    // 450 gets min(450/900, 450/450) = 0.5.
    const scale = Math.min((cell.width - 20) / canvasWidth, (cell.height - 50) / canvasHeight);
    // Index 23 lands in column 3 of row 2, at 1410, 1000.
    const [x, y] = [(index % columns) * cell.width, Math.floor(index / columns) * cell.height];
    const size = { width: canvasWidth, height: canvasHeight };
    return (
      `<text x="${x + 10}" y="${y + 24}" font-size="16" font-family="Lato">${layout.sport} ${layout.name}</text>` +
      `<svg x="${x + 10}" y="${y + 34}" width="${canvasWidth * scale}" height="${canvasHeight * scale}" viewBox="0 0 ${canvasWidth} ${canvasHeight}">` +
      `${element('rect', { ...size, fill: colourOf(layout.sport) })}${layPitch(layout)}</svg>`
    );
  });
  // The width stays at ten columns even for fewer layouts, while the height follows the rows: 23
  // layouts need 3 rows, or 1500.
  const width = cell.width * columns;
  const height = cell.height * Math.ceil(layouts.length / columns);
  return {
    svg: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" style="background:#e5e5e5">${drawn.join('')}</svg>`,
    width,
    height,
  };
}

import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { CanvasLayout } from '../../src/app/chalkboard/catalogue/canvas-layouts.ts';
import { chalkFields } from '../../src/app/chalkboard/catalogue/chalk-fields.ts';

/** Objects of a drawing in the format in which the chalkboard stores them. */

const ASSETS = join(import.meta.dirname, '../../src');

export type Stored = Record<string, unknown>;

/** Reads an SVG file of the chalkboard and its size in px. Other files are refused. */
export function readPicture(file: string): { svg: string; width: number; height: number } {
  if (!/^assets\/gfx\/chalkBoard\/[\w/-]+\.svg$/.test(file)) throw new Error(`No picture ${file}`);
  const svg = readFileSync(join(ASSETS, file), 'utf8');
  const [, width, height] = /width="(\d+)" height="(\d+)"/.exec(svg)?.map(Number) ?? [];
  return { svg, width, height };
}

/** Returns the pitch that a template draws in the background; blank sheets have none. */
export function storedPitch(template: CanvasLayout): Stored[] {
  const field = chalkFields.find(({ id }) => id === template.backgroundId);
  if (!field) return [];
  const { angle, left, pitchScale, pitchScaleDirection, top } = template;
  const { width, height } = readPicture(field.svg);
  const scale = pitchScale / (pitchScaleDirection === 'width' ? width : height);
  const position = { originX: 'left', originY: 'top', left, top, angle, width, height };
  const held = { selectable: false, lockRotation: true, imageType: 'background' };
  const svgOptions = { ...field, ...template };
  const size = { scaleX: scale, scaleY: scale };
  return [{ type: 'path-group', ...position, ...size, ...held, svgOptions, paths: field.svg }];
}

/** File name of the picture, its class, its relative size, and its initial rotation in degrees. */
export type Piece = [stem: string, classCat: string, iconScale: number, turn?: number];

/** Returns a piece of equipment in the size in which the chalkboard places it. */
export function storedPiece(
  template: CanvasLayout,
  [stem, classCat, iconScale, turn = 0]: Piece,
  [left, top]: readonly [number, number],
): Stored {
  const svg = `assets/gfx/chalkBoard/objectSVG/${stem}.svg`;
  const { width, height } = readPicture(svg);
  const scale = (template.canvasWidth * (iconScale / 90) * (template.iconScale / 100)) / width;
  return {
    type: 'path-group',
    originX: 'center',
    originY: 'center',
    left,
    top,
    width,
    height,
    scaleX: scale,
    scaleY: scale,
    angle: turn,
    svgOptions: { id: stem, title: stem, classCat, iconScale, svg },
    paths: svg,
  };
}

import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import {
  type CanvasLayout,
  canvasTemplates,
} from '../../src/app/chalkboard/catalogue/canvas-layouts.ts';
import { chalkFields } from '../../src/app/chalkboard/catalogue/chalk-fields.ts';
import { type Actions, openText, Reply } from '../action.ts';

const ASSETS = join(import.meta.dirname, '../../src');

const shown = (svg: string | Buffer) =>
  new Reply(svg, 200, { 'content-type': 'image/svg+xml', 'cache-control': 'max-age=3600' });

/** Draws the preview of a pitch as a new drawing shows it, but always upright. */
export function drawPreview(layout: CanvasLayout, field: string): string {
  const [, drawnWidth, drawnHeight] = /width="(\d+)" height="(\d+)"/.exec(field) ?? [];
  const { angle, canvasWidth, canvasHeight, left, pitchScale, pitchScaleDirection, top } = layout;
  const scale = pitchScale / Number(pitchScaleDirection === 'width' ? drawnWidth : drawnHeight);
  const lies = canvasWidth > canvasHeight;
  const [width, height] = lies ? [canvasHeight, canvasWidth] : [canvasWidth, canvasHeight];
  const upright = lies ? `translate(${canvasHeight}) rotate(90) ` : '';
  const transform = `${upright}translate(${left} ${top}) rotate(${angle}) scale(${scale})`;
  const inside = field.replace(/<svg[^>]*>|<\/svg>\s*$/g, '');
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}"><g transform="${transform}">${inside}</g></svg>`;
}

function previewOf(icon: string): string | undefined {
  const named = canvasTemplates.filter((layout) => layout.icon === icon);
  const layout = named.find(({ year }) => year) ?? named[0];
  const field = chalkFields.find(({ id }) => id === layout?.backgroundId);
  if (!field) return undefined;
  return drawPreview(layout, readFileSync(join(ASSETS, field.svg), 'utf8'));
}

/** Pictures that the chalkboard loads from the main host: previews of pitches, and the logo. */
export const chalkboardPictures: Actions = {
  'drills/chalkBoard/img/**': openText(({ path }) => {
    const preview = previewOf(`/${path}`);
    return preview ? shown(preview) : new Reply('', 404);
  }),
  'drills/i/v5/assets/gfx/chalkBoard/kestrovaLogo2.svg': openText(() =>
    shown(readFileSync(join(ASSETS, 'assets/gfx/chalkBoard/kestrovaLogo2.svg'))),
  ),
};

import { readFileSync } from 'node:fs';
import type { IconName } from '../../src/app/ui/icon/icon-name.ts';
import { type Diagram, drawDiagram } from './diagram.ts';
import { drawPortrait } from './portrait.ts';
import { colour, element, round } from './svg.ts';

/** Small copies of the app's interface, for pictures that explain it. */

export const quiet = '#656565';
export const faint = '#8b8b8b';

export function box(
  x: number,
  y: number,
  width: number,
  height: number,
  corner: number,
  fill: string,
): string {
  return element('rect', { x, y, width, height, rx: corner || undefined, fill });
}

/** Draws lines as a placeholder for text. */
export function greek(
  x: number,
  y: number,
  widths: number[],
  { fill = colour.line as string, thick = 6, step = 13 } = {},
): string {
  return widths
    .map((width, index) => box(x, y + index * step, width, thick, thick / 2, fill))
    .join('');
}

let sprite = '';

/** Draws an icon of the app in one colour. */
export function icon(name: IconName, x: number, y: number, size: number, fill: string): string {
  sprite ||= readFileSync(new URL('../../src/assets/icon/icons.svg', import.meta.url), 'utf8');
  const start = sprite.indexOf('>', sprite.indexOf(`id="${name}"`)) + 1;
  const drawn = sprite.slice(start, sprite.indexOf('</symbol>', start));
  return `<g transform="translate(${round(x)} ${round(y)}) scale(${round((size / 256) * 100) / 100 || size / 256})" fill="${fill}">${drawn.replaceAll('currentColor', fill)}</g>`;
}

/** Draws a portrait, cropped to a circle. */
export function face(account: number, x: number, y: number, size: number): string {
  const id = `face${account}-${Math.round(x)}-${Math.round(y)}`;
  const portrait = drawPortrait(account).replace(
    / width="\d+" height="\d+"/,
    ` x="${round(x)}" y="${round(y)}" width="${round(size)}" height="${round(size)}"`,
  );
  return `<clipPath id="${id}"><circle cx="${round(x + size / 2)}" cy="${round(y + size / 2)}" r="${round(size / 2)}"/></clipPath><g clip-path="url(#${id})">${portrait}</g>`;
}

/** Draws the picture of a drill, with rounded corners at the top or on all sides. */
export function still(of: Diagram, x: number, y: number, width: number, height: number): string {
  const id = `still-${Math.round(x)}-${Math.round(y)}`;
  const needed = Math.max(width, height * 1.5);
  const inside = {
    x: x - (needed - width) / 2,
    y: y - ((needed * 2) / 3 - height) / 2,
    width: needed,
  };
  return `<clipPath id="${id}">${box(x, y, width, height, 3, '#000')}</clipPath><g clip-path="url(#${id})">${drawDiagram(of, { size: 'medium', inside })}</g>`;
}

/** Adds a soft shadow; `svg` defines it. */
export function raised(drawn: string): string {
  return `<g filter="url(#raised)">${drawn}</g>`;
}

import { readFileSync } from 'node:fs';
import { join } from 'node:path';

/** Helpers for all drawings: the app's colours, and functions that write SVG. */

export const colour = {
  ink: '#323232',
  white: '#ffffff',
  page: '#f4f4f4',
  line: '#e5e5e5',
  bar: '#1c1d26',
  panel: '#2e2f38',
  brand: '#34a2d1',
  brandDeep: '#216e9b',
  action: '#f89c0e',
  good: '#3aa945',
  bad: '#c7211f',
} as const;

export function escapeXml(text: string): string {
  return text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);
}

/** Rounds to two decimals; smaller differences can't be seen. */
export function round(value: number): number {
  return Math.round(value * 100) / 100;
}

/** Returns an SVG element. Attributes without a value are left out, and numbers are rounded. */
export function element(
  name: string,
  attributes: Record<string, string | number | undefined>,
  content = '',
): string {
  const written = Object.entries(attributes)
    .filter(([, value]) => value !== undefined)
    .map(([key, value]) => ` ${key}="${typeof value === 'number' ? round(value) : value}"`)
    .join('');
  return content ? `<${name}${written}>${content}</${name}>` : `<${name}${written}/>`;
}

export const fonts = "Lato, 'Helvetica Neue', Arial, sans-serif";

/** Attributes for centred text. */
export const middle = (fill: string) => ({ fill, anchor: 'middle' });

export function drawText(
  text: string,
  x: number,
  y: number,
  size: number,
  { fill = colour.ink as string, weight = 700, anchor = '' } = {},
): string {
  return element(
    'text',
    {
      x,
      y,
      fill,
      'font-family': fonts,
      'font-size': size,
      'font-weight': weight,
      'text-anchor': anchor || undefined,
    },
    escapeXml(text),
  );
}

const letters = readFileSync(join(import.meta.dirname, 'letters.woff2'), 'base64');
const style = `<style>@font-face{font-family:Lato;font-weight:700;src:url(data:font/woff2;base64,${letters})}</style>`;

/**
 * Adds the font to drawings with text, because an SVG in an <img> can't use the fonts of the page.
 */
export function withLetters(drawing: string): string {
  return drawing.includes('<text') ? drawing.replace('>', `>${style}`) : drawing;
}

/** Safari ignores the CSS function `drop-shadow()` in drawings. */
const shadow =
  '<filter id="raised" x="-10%" y="-10%" width="120%" height="120%" filterUnits="userSpaceOnUse" color-interpolation-filters="sRGB"><feDropShadow dx="0" dy="3" stdDeviation="8" flood-color="#1c1d26" flood-opacity=".18"/></filter>';

/** Returns a whole drawing of the given size. `viewBox` is needed if it uses other units. */
export function svg(
  width: number,
  height: number,
  inside: string,
  viewBox = `0 0 ${width} ${height}`,
): string {
  const size = { xmlns: 'http://www.w3.org/2000/svg', viewBox, width, height };
  const shadows = inside.includes('url(#raised)') ? shadow : '';
  return withLetters(element('svg', size, shadows + inside));
}

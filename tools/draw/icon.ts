/*
 * Returns what goes inside the svg element of an icon, in a chosen weight. A name found in
 * `glyphs` is put together from its paths; for any other name the file of the icon set is read and
 * its outer tags are removed. The caller supplies the svg element, and with it the fill of paths
 * that don't set their own.
 */
import { readFile } from 'node:fs/promises';
import { type Glyph, glyphs } from './glyphs.ts';

const assets = new URL('../../node_modules/@phosphor-icons/core/assets/', import.meta.url);

export type Weight = 'fill' | 'regular' | 'light' | 'duotone' | 'bold';

/**
 * Stroke widths in units of the grid. In solid icons, the stroke also thickens `body` by 10 on
 * each side.
 */
const strokes: Record<Weight, number> = { light: 12, regular: 16, duotone: 16, fill: 20, bold: 24 };

function ownDrawing({ body = '', line = '', dot = '', solid }: Glyph, weight: Weight): string {
  const filled = weight === 'fill';
  if (filled && solid) return `<path d="${solid}" fill-rule="evenodd"/>`;
  const stroke = `stroke="currentColor" stroke-width="${strokes[weight]}" stroke-linecap="round" stroke-linejoin="round"`;
  const tone =
    weight === 'duotone' && (body || solid) ? `<path d="${body || solid}" opacity=".2"/>` : '';
  const drawn = [
    body && `<path d="${body}" ${filled ? '' : 'fill="none" '}${stroke}/>`,
    line && `<path d="${line}" fill="none" ${stroke}/>`,
    dot && `<path d="${dot}"/>`,
  ];
  return tone + drawn.filter(Boolean).join('');
}

/**
 * Returns the content of an icon's SVG, on a grid of 256 units. A name ending in "-bold" overrides
 * the weight.
 */
export async function drawIcon(name: string, weight: Weight): Promise<string> {
  const own = glyphs[name];
  if (own) return ownDrawing(own, weight);
  const drawn = name.endsWith('-bold') ? 'bold' : weight;
  // Regular files have no suffix, and a name in "-bold" already carries its own: "star" in fill is
  // read from fill/star-fill.svg, "star-bold" from bold/star-bold.svg.
  const ending = drawn === 'regular' || name.endsWith('-bold') ? '' : `-${drawn}`;
  // Any failure to read ends in this error, not just a missing file.
  const svg = await readFile(new URL(`${drawn}/${name}${ending}.svg`, assets), 'utf8').catch(() => {
    throw new Error(`neither the icon set nor draw/glyphs.ts has "${name}"`);
  });
  return svg.replace(/^<svg[^>]*>|<\/svg>\s*$/g, '');
}

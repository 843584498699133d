import {
  attack,
  ball,
  defend,
  diagram,
  drawDiagram,
  keeper,
  pass,
  run,
  shot,
} from '../../local-server/pictures/diagram.ts';
import { drawPortrait } from '../../local-server/pictures/portrait.ts';
import { colour, element, escapeXml, fonts } from '../../local-server/pictures/svg.ts';
import { drawIcon } from './icon.ts';

/** Pictures that explain something: a phone or a sheet with a small true copy of what the app shows. */

const { bar, brand, brandDeep, good, ink, line, page, white } = colour;

const svg = (width: number, height: number, inside: string): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">${inside}</svg>`;

const box = (
  x: number,
  y: number,
  width: number,
  height: number,
  rx: number,
  fill: string,
  more = '',
): string =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${rx}" fill="${fill}" ${more}/>`;

const words = (
  text: string,
  x: number,
  y: number,
  size: number,
  fill: string = ink,
  weight = 700,
): string =>
  element(
    'text',
    { x, y, fill, 'font-family': fonts, 'font-size': size, 'font-weight': weight },
    escapeXml(text),
  );

/** Lines in place of a text nobody is to read. */
const greek = (
  x: number,
  y: number,
  widths: number[],
  fill: string = line,
  thick = 6,
  step = 13,
): string =>
  widths.map((width, index) => box(x, y + index * step, width, thick, thick / 2, fill)).join('');

async function icon(
  name: string,
  x: number,
  y: number,
  size: number,
  fill: string,
): Promise<string> {
  const drawn = (await drawIcon(name, 'fill')).replaceAll('currentColor', fill);
  return `<g transform="translate(${x} ${y}) scale(${size / 256})" fill="${fill}">${drawn}</g>`;
}

/** Somebody's portrait, cut round. */
function face(account: number, x: number, y: number, size: number): string {
  const id = `face${account}-${x}-${y}`;
  const portrait = drawPortrait(account).replace(
    / width="\d+" height="\d+"/,
    ` x="${x}" y="${y}" width="${size}" height="${size}"`,
  );
  return `<clipPath id="${id}"><circle cx="${x + size / 2}" cy="${y + size / 2}" r="${size / 2}"/></clipPath><g clip-path="url(#${id})">${portrait}</g>`;
}

const shadowed = (drawn: string): string =>
  `<g filter="drop-shadow(0 6px 14px rgb(28 29 38 / 22%))">${drawn}</g>`;

const move = diagram(
  'hockey-half',
  attack(36, 62, 'A'),
  attack(80, 54, 'B'),
  defend(58, 42),
  keeper(60, 11),
  ball(36, 62),
  pass([36, 62], [80, 54]),
  run([36, 62], [28, 44], [44, 28]),
  pass([80, 54], [44, 28]),
  shot([44, 28], [60, 11]),
);

/** The picture of whoever has none: somebody in a plain shirt with a whistle. */
export function nobody(): string {
  return svg(
    120,
    120,
    box(0, 0, 120, 120, 0, '#dfe3ea') +
      `<path d="M14 122C16 100 32 92 50 88H70C88 92 104 100 106 122Z" fill="#9aa3b2"/><circle cx="60" cy="52" r="27" fill="#9aa3b2"/>` +
      `<path d="M46 89L58 110M74 89L62 110" stroke="#dfe3ea" stroke-width="3.2"/><path d="M54 107H68V112.5A6 6 0 1 1 57 111H54Z" fill="#dfe3ea"/>`,
  );
}

/** Laid over a round portrait: open to offers of work. */
export async function availableFrame(): Promise<string> {
  return svg(
    120,
    120,
    `<circle cx="60" cy="60" r="56" fill="none" stroke="${good}" stroke-width="7"/>` +
      `<circle cx="97" cy="97" r="21" fill="${good}" stroke="#fff" stroke-width="4"/>` +
      (await icon('briefcase', 83, 83, 28, white)),
  );
}

/** A plan whose pages have no picture yet. */
export function emptyPlan(): string {
  const row = (y: number): string =>
    box(24, y, 128, 86, 4, '#eceef2') +
    `<path d="M24 ${y + 86}L66 ${y + 38}L94 ${y + 66}L112 ${y + 50}L152 ${y + 86}Z" fill="#dfe2e8"/><circle cx="122" cy="${y + 26}" r="9" fill="#dfe2e8"/>` +
    greek(170, y + 6, [150], '#dcdfe6', 11) +
    greek(170, y + 32, [216, 204, 190, 120], '#eceef2', 8, 15);
  return svg(
    420,
    594,
    box(0, 0, 420, 594, 0, white) +
      box(0, 0, 420, 70, 0, '#c9cdd6') +
      greek(24, 24, [210], white, 14) +
      greek(24, 47, [130], '#e4e7ec', 8) +
      [96, 212, 328, 444].map((y) => row(y)).join(''),
  );
}

/** What a coach gets from notifications: two of them over a phone. */
export async function notifications(): Promise<string> {
  const note = async (
    x: number,
    y: number,
    account: number,
    badge: string,
    tint: string,
    name: string,
    text: string,
  ) =>
    shadowed(box(x, y, 390, 84, 18, white)) +
    face(account, x + 16, y + 14, 56) +
    `<circle cx="${x + 68}" cy="${y + 64}" r="13" fill="${tint}" stroke="#fff" stroke-width="3"/>` +
    (await icon(badge, x + 60, y + 56, 16, white)) +
    words(name, x + 92, y + 37, 20) +
    words(text, x + 92, y + 62, 17, '#656565', 400) +
    words('now', x + 344, y + 34, 14, '#8b8b8b', 400);
  return svg(
    720,
    460,
    box(236, 16, 248, 470, 34, bar) +
      box(246, 26, 228, 470, 26, page) +
      `<path d="M246 52A26 26 0 0 1 272 26H448A26 26 0 0 1 474 52V92H246Z" fill="${brandDeep}"/>` +
      (await icon('bell-ringing', 340, 38, 42, white)) +
      drawDiagram(move, { inside: { x: 262, y: 108, width: 196 } }) +
      greek(262, 256, [150], '#cfd3db', 10) +
      greek(262, 280, [196, 180, 120]) +
      drawDiagram(
        diagram(
          'netball-third',
          attack(50, 50, 'C'),
          attack(70, 30, 'GS'),
          pass([50, 50], [70, 30]),
        ),
        { inside: { x: 262, y: 332, width: 196 } },
      ) +
      (await note(
        24,
        206,
        4102,
        'thumbs-up',
        brand,
        'Maya Thornbury',
        'likes your drill “Give and go”',
      )) +
      (await note(
        306,
        312,
        4111,
        'share-fat',
        good,
        'Jonas Weir',
        'shared a session plan with you',
      )),
  );
}

/** Two invented partners of the pre-season programme, in white for dark grounds. */
export const partners = {
  football: svg(
    460,
    120,
    `<path d="M20 96L62 20L82 56L94 36L128 96Z" fill="none" stroke="#fff" stroke-width="9" stroke-linejoin="round"/>` +
      words('HIGHFELL', 152, 62, 48, white) +
      words('STRENGTH & CONDITIONING', 154, 90, 20, white, 400),
  ),
  rugby: svg(
    460,
    120,
    `<circle cx="70" cy="60" r="46" fill="none" stroke="#fff" stroke-width="9"/><path d="M38 76C52 40 88 80 102 44" fill="none" stroke="#fff" stroke-width="9" stroke-linecap="round"/>` +
      words('Tidewater', 140, 66, 54, white) +
      words('PLAYER DEVELOPMENT', 143, 94, 20, white, 400),
  ),
};

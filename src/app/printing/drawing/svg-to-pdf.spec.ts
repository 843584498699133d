/*
 * Checks svgElementToPdf through the calls it makes on a recording writer, and the parsers of
 * paths, points and colours through their return values. The helper draw runs a whole SVG text and
 * returns the calls in order, from which the tests pick the last one or the one named lines. The
 * final test reads the real icon files, so it needs the project's root as the working directory.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { readColour } from './colour';
import {
  getLinesOptionsOfPath,
  getLinesOptionsOfPoly,
  svgElementToPdf,
  type VectorWriter,
} from './svg-to-pdf';

const parse = (svg: string) =>
  new DOMParser().parseFromString(svg, 'image/svg+xml').documentElement;

/** Returns the calls that drawing the SVG makes on the writer. */
function draw(svg: string, options: { x?: number; y?: number; width?: number; adjustY?: boolean }) {
  const asked: unknown[][] = [];
  // Answers each property name with a function that records the name and its arguments, so no
  // writer method has to be written out here.
  const writer = new Proxy({} as VectorWriter, {
    get:
      (_, name) =>
      (...values: unknown[]) =>
        void asked.push([name, ...values]),
  });
  // Builds new options for each drawing, because svgElementToPdf stores the calculated scale in
  // them. With a scale of 1 and a width of 0 the drawing keeps its own size.
  svgElementToPdf(parse(svg), writer, {
    x: 0,
    y: 0,
    width: 0,
    adjustY: false,
    scale: 1,
    ...options,
  });
  return asked;
}

const svg = (inside: string, size = 'width="120" height="120"') =>
  `<svg xmlns="http://www.w3.org/2000/svg" ${size}>${inside}</svg>`;
const square = '<rect x="10" y="10" width="20" height="20" fill="#34A2D1"/>';
const path = (more: string) => `<defs/><path d="M0 0L10 0L10 10Z" ${more}/>`;

// Expected numbers follow from the scale: 60 / 120 = 0.5 puts x at 100 + 0.5 * 10 = 105. A width
// of "120px" isn't a plain number, so the scale stays 1. For 20 by 16 at width 16 the scale is
// 0.8, and centring adds (20 - 16) / 2 * 0.8 = 1.6 to y.
it.each([
  [
    'scales to the width',
    svg(square),
    { x: 100, y: 200, width: 60 },
    ['rect', 105, 205, 10, 10, 'F'],
  ],
  [
    'keeps its size where it names none',
    svg(square, 'width="120px"'),
    { width: 60 },
    ['rect', 10, 10, 20, 20, 'F'],
  ],
  [
    'centres what is not square',
    svg('<rect width="20" height="16" fill="red"/>', 'width="20" height="16"'),
    { width: 16, adjustY: true },
    ['rect', 0, 1.6, 16, 12.8, 'F'],
  ],
  [
    'draws ellipses',
    svg('<ellipse rx="10" ry="5" fill="red"/>'),
    { width: 60 },
    ['ellipse', 0, 0, 5, 2.5, 'F'],
  ],
  [
    'puts letters at the origin',
    svg('<text x="9" y="9" fill="red">Hi</text>'),
    { x: 3 },
    ['letters', 'Hi', 3, 0, 16, 'normal'],
  ],
])('%s', (_, drawing, options, last) => {
  // The colour is set before the shape is drawn, so the shape is the last call. Rounding hides
  // floating-point errors in the scaled values.
  const asked = draw(drawing, options).at(-1)!;
  expect(
    asked.map((value) => (typeof value === 'number' ? Math.round(value * 1e6) / 1e6 : value)),
  ).toEqual(last);
});

it.each([
  ['fill="#F89C0E" fill-rule="evenodd"', 'f*'],
  ['fill="#F89C0E" fill-rule="evenodd" stroke="red" stroke-width="1"', 'B*'],
  ['stroke="red" stroke-width="1"', 'S'],
  ['stroke="red"', undefined],
  ['fill="none"', undefined],
  ['fill="red" fill-opacity="0"', undefined],
  ['fill="red" stroke="no colour" stroke-width="1"', undefined],
])('draws a path with %s in the style %s', (look, style) => {
  // A recorded call is the name, the parts and the style, hence index 2. A path without a style
  // makes no such call, which also gives undefined.
  const lines = draw(svg(path(look)), {}).find(([name]) => name === 'lines');
  expect(lines?.[2]).toBe(style);
});

const part = (x: number, y: number, closed: boolean, ...lines: number[][]) => ({
  x,
  y,
  lines,
  closed,
});

// Commands are absolute but the expected segments are relative: after 10,0 the point 10,10 becomes
// 0,10, and H5 from x = 1 becomes 4,0.
it.each([
  ['M0 0L10 0L10 10Z', [part(0, 0, true, [10, 0], [0, 10])]],
  ['M0 0C0 5 5 10 10 10', [part(0, 0, false, [0, 5, 5, 10, 10, 10])]],
  ['M0 0L1 1ZM5 5L6 6Z', [part(0, 0, true, [1, 1]), part(5, 5, true, [1, 1])]],
  ['M1 1H5V6', [part(1, 1, false, [4, 0], [0, 5])]],
])('parses the path %s', (d, parts) => {
  expect(getLinesOptionsOfPath(parse(svg(`<path d="${d}"/>`)).firstElementChild)).toEqual(parts);
});

// A last number without a partner is dropped, and fewer than two points give no outline.
it.each([
  ['0,0 10,0 10,10', part(0, 0, true, [10, 0], [0, 10])],
  ['0,0 10,0 10', part(0, 0, true, [10, 0])],
  ['0,0', undefined],
])('parses the points %s', (points, outline) => {
  const [element] = parse(svg(`<polygon points="${points}"/>`)).children;
  expect(getLinesOptionsOfPoly(element)).toEqual(outline);
});

it.each([
  ['#34A2D1', '#34a2d1'],
  ['abc', '#aabbcc'],
  ['#34A2D1FF', '#34a2d1'],
  ['rgb(300, 0, 45)', '#ff002d'],
  [' Red ', 'red'],
  ['url(evil)', undefined],
  ['nocolour', undefined],
])('parses the colour "%s"', (text, colour) => expect(readColour(text)).toBe(colour));

it('draws all paths of the logo and the note icons', () => {
  const folder = 'src/assets/gfx/session/';
  for (const file of readdirSync(folder).filter((name) => name.endsWith('.svg'))) {
    const drawing = readFileSync(folder + file, 'utf8');
    const paths = drawing.match(/<path/g)?.length;
    expect(draw(drawing, { width: 16 }).filter(([name]) => name === 'lines')).toHaveLength(paths!);
    // The drawing code ignores transforms and style sheets, and a child doesn't take its paint
    // style from its group, so icons that use these would come out wrong.
    expect(drawing).not.toMatch(/transform|style|<g\b/);
  }
});

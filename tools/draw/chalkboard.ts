/**
 * Draws the pictures of the chalkboard into src/assets/gfx: `npm run chalkboard`. With a file name,
 * it only draws all pitches into that file, as a preview.
 */
import { mkdir, writeFile } from 'node:fs/promises';
import { dirname, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { drawPitch, pitches } from '../../local-server/pictures/chalkboard-pitches.ts';
import { colour } from '../../local-server/pictures/svg.ts';
import { canvasTemplates } from '../../src/app/chalkboard/catalogue/canvas-layouts.ts';
import { logo } from './brand.ts';
import { Renderer } from './browser.ts';
import { drawEquipment, equipment, otherNames } from './chalkboard/equipment.ts';
import { contactSheet } from './chalkboard/sheet.ts';
import { pencil, toolbarDrawings, toolbarPixels } from './chalkboard/toolbar.ts';

const gfx = new URL('../../src/assets/gfx/', import.meta.url);
const renderer = await Renderer.start();

async function place(name: string): Promise<URL> {
  const file = new URL(name, gfx);
  await mkdir(dirname(file.pathname), { recursive: true });
  return file;
}

async function drawAll(): Promise<void> {
  const drawings: Record<string, string> = {
    ...toolbarDrawings,
    // Shown on saved pictures in this size.
    'chalkBoard/kestrovaLogo2.svg': logo(colour.ink).replace(
      'width="353" height="52"',
      'width="129" height="19"',
    ),
  };
  for (const pitch of Object.values(pitches)) {
    drawings[`chalkBoard/fields/${pitch.file}.svg`] = drawPitch(pitch);
  }
  /** Name, drawing, and size in pixels. */
  const pixels: [name: string, svg: string, width: number, height: number][] = [];
  for (const [name, svg] of Object.entries({ ...toolbarPixels, ...pencil })) {
    const [, width, height] = /width="(\d+)" height="(\d+)"/.exec(svg) ?? [];
    const scale = name in pencil ? 1 : 2;
    pixels.push([name, svg, Number(width) * scale, Number(height) * scale]);
  }
  for (const [stem, drawing] of Object.entries(equipment)) {
    const svg = drawEquipment(drawing);
    const { icon, cursor } = otherNames(stem);
    drawings[`chalkBoard/objectSVG/${stem}.svg`] = svg;
    pixels.push([`chalkBoard/objectIcons/${icon}.png`, svg, 60, 60]);
    // The middle of the picture is the tip of the mouse pointer, where the object will be placed.
    pixels.push([`chalkBoard/objectCursor/${cursor}.png`, svg, 20, 20]);
  }
  for (const [name, svg] of Object.entries(drawings))
    await writeFile(await place(name), `${svg}\n`);
  for (const [name, svg, width, height] of pixels) {
    await renderer.write(svg, await place(name), { width, height });
  }
  console.log(`${Object.keys(drawings).length} drawings, ${pixels.length} small pictures`);
}

async function look(file: string): Promise<void> {
  const { svg, ...size } = contactSheet(canvasTemplates);
  await renderer.write(svg, pathToFileURL(resolve(file)), size);
}

const [sheet] = process.argv.slice(2);
await (sheet ? look(sheet) : drawAll());
await renderer.stop();

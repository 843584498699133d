/** Draws the pictures that the app ships into src/assets: `npm run pictures`, or with some names. */
import { mkdir, writeFile } from 'node:fs/promises';
import { drawEvening, evenings, sceneSize } from './backgrounds.ts';
import { colour } from '../../local-server/pictures/svg.ts';
import { appIcon, logo, splash } from './brand.ts';
import { Renderer } from './browser.ts';

const wanted = process.argv.slice(2);
const gfx = new URL('../../src/assets/gfx/', import.meta.url);
const isWanted = (name: string): boolean =>
  !wanted.length || wanted.some((part) => name.includes(part));

for (const folder of ['session', 'preseason'])
  await mkdir(new URL(folder, gfx), { recursive: true });
const renderer = await Renderer.start();
for (const [name, evening] of Object.entries(evenings)) {
  if (!isWanted(name)) continue;
  await renderer.write(
    await drawEvening(evening, renderer),
    new URL(`${name}.jpg`, gfx),
    sceneSize,
    68,
  );
}

const drawn: Record<string, string> = {
  'kestrovaLogo.svg': logo(colour.ink),
  'session/kestrovaLogoFromFigma.svg': logo(colour.ink),
  'logoWhiteOrange.svg': logo(colour.white),
  'preseason/kestrovaLogoWhite.svg': logo(colour.white, colour.white),
  'favicon.svg': appIcon(14),
};
for (const [name, svg] of Object.entries(drawn)) {
  if (isWanted(name)) await writeFile(new URL(name, gfx), `${svg}\n`);
}

/** Pictures whose names, or whose readers, ask for pixels. */
const pixels: Record<string, [svg: string, width: number, height: number]> = {
  'logo.png': [logo(colour.white), 706, 104],
  'KVLogo.png': [logo(colour.ink), 706, 104],
  'appIcon.png': [appIcon(0, 0.85), 1024, 1024],
  'splash.png': [splash(), 1366, 1366],
};
for (const [name, [svg, width, height]] of Object.entries(pixels)) {
  if (isWanted(name)) await renderer.write(svg, new URL(name, gfx), { width, height });
}
await renderer.stop();

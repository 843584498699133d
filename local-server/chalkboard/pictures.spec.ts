import { afterAll, beforeAll, expect, it } from 'vitest';
import { canvasTemplates } from '../../src/app/chalkboard/catalogue/canvas-layouts.ts';
import { type LocalServer, startLocalServer } from '../server.ts';
import { drawDocument } from './draw-document.ts';
import { readPicture } from './stored-objects.ts';

let server: LocalServer;

beforeAll(async () => {
  server = await startLocalServer({ app: '.' });
});
afterAll(() => server.close());

it('draws an upright preview of every pitch, and the logo', async () => {
  const icons = new Set(canvasTemplates.map(({ icon }) => icon).filter((icon) => icon !== null));
  expect(icons.size).toBeGreaterThan(20);
  for (const icon of icons) {
    const svg = await (await fetch(server.origin + icon)).text();
    const [, width, height] = /width="(\d+)" height="(\d+)"/.exec(svg) ?? [];
    expect([icon, Number(height) >= Number(width)]).toEqual([icon, true]);
  }
  const { status } = await fetch(`${server.origin}/drills/chalkBoard/img/2012/polo.gif`);
  expect(status).toBe(404);
  const logo = '/drills/i/v5/assets/gfx/chalkBoard/kestrovaLogo2.svg';
  expect(await (await fetch(server.origin + logo)).text()).toContain('<svg');
});

it('reads no other files for a stored drawing, and draws a limited number of objects', () => {
  expect(() => readPicture('../package.json')).toThrow('No picture');
  const objects = Array.from({ length: 20_000 }, () => ({ type: 'circle', radius: 5 }));
  expect(drawDocument({ version: '', objects }).split('<circle')).toHaveLength(1001);
});

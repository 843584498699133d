import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { type Actions, openText, Reply } from '../action.ts';
import { animate } from '../pictures/animation.ts';
import { type Diagram, drawDiagram } from '../pictures/diagram.ts';
import { surfaceOf } from '../pictures/pitches.ts';
import { element } from '../pictures/svg.ts';
import type { Store } from '../store.ts';
import { type Sketch, sketches } from './sketch.ts';

const MEDIA = join(import.meta.dirname, '../samples/media');
const DAY_SECONDS = 86_400;

const shown = (body: string | Buffer, type: string) =>
  // The app asks anew after each change, by the date that it appends.
  new Reply(body, 200, { 'content-type': type, 'cache-control': `max-age=${DAY_SECONDS}` });

/** A diagram in a frame of any shape: upright ones are turned, and what is left over is ground. */
export function drawShaped(of: Diagram, width: number, height: number): string {
  const isUpright = height > width * 1.2;
  const [long, short] = isUpright ? [height, width] : [width, height];
  const inner = Math.max(Math.min(long, short * 1.5), short);
  const inside = { x: (long - inner) / 2, y: (short - inner / 1.5) / 2, width: inner };
  const turn = isUpright ? `rotate(90) translate(0 ${-width})` : undefined;
  return element(
    'svg',
    { xmlns: 'http://www.w3.org/2000/svg', viewBox: `0 0 ${width} ${height}`, width, height },
    element('rect', { width, height, fill: surfaceOf(of.pitch).surround }) +
      element('g', { transform: turn }, drawDiagram(of, { inside })),
  );
}

function pictureOf({ picture, clip, diagram, width, height }: Sketch): Reply | undefined {
  if (picture) return shown(Buffer.from(picture, 'base64'), 'image/png');
  if (clip) return shown(readFileSync(join(MEDIA, `${clip}.jpg`)), 'image/jpeg');
  return diagram && shown(drawShaped(diagram, width, height), 'image/svg+xml');
}

const withKey = (store: Store, key: string) => sketches(store).find((sketch) => sketch.key === key);

const missing = new Reply('', 404);

/** All sizes of a picture are the stored one: "a.png" to "d.png". */
export const sketchPictureActions: Actions = {
  'sketches/*/animation.svg': openText(({ store, wild: [key] }) => {
    const diagram = withKey(store, key)?.diagram;
    return diagram ? shown(animate(diagram), 'image/svg+xml') : missing;
  }),
  'sketches/*/*.png': openText(({ store, wild: [key] }) => {
    const sketch = withKey(store, key);
    return (sketch && pictureOf(sketch)) ?? missing;
  }),
  'thumbnail/upload/users/*/*/*': openText(({ store, wild: [, key] }) => {
    const sketch = withKey(store, key);
    return (sketch && pictureOf(sketch)) ?? missing;
  }),
};

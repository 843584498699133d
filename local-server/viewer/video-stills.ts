import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Media } from '../pictures/media.ts';
import { element, round } from '../pictures/svg.ts';
import { type SampleClip, sampleClips } from '../samples/media/clips.ts';

/** Sports with sample videos. A video's id begins with the first letter of its sport. */
const SPORTS = ['hockey', 'football', 'rugby', 'netball', 'swimming'];

/** Returns a number from 0 to `count` - 1, always the same one for an id. */
const pick = (id: string, count: number): number =>
  [...id].reduce((total, letter) => total + letter.charCodeAt(0), 0) % count;

/** Returns the sample video that replaces a video of the video site. */
export function videoClip(id: string): SampleClip {
  const sport = SPORTS.find((name) => name[0] === id[0].toLowerCase());
  const ofSport = sampleClips.filter(({ name }) =>
    sport ? name.startsWith(sport) : SPORTS.slice(0, 3).some((other) => name.startsWith(other)),
  );
  return ofSport[pick(id, ofSport.length)];
}

/** Sections of a still, so that videos in a list look different. */
const VIEWS: [part: number, x: number, y: number, isMirrored?: boolean][] = [
  [1, 0, 0],
  [0.55, 0.45, 0.2],
  [0.7, 0.3, 0.15, true],
  [0.45, 0.33, 0.22],
  [1, 0, 0, true],
  [0.6, 0.4, 0.3, true],
  [0.8, 0.2, 0.1],
];

/** Returns the still at an address such as "vi/<id>/hqdefault.jpg". */
export function videoStill(path: string): Media | undefined {
  const id = /^vi\/([\w-]+)\/(?:hqdefault|default|0)\.jpg$/.exec(path)?.[1];
  if (!id) return undefined;
  const { name, width, height } = videoClip(id);
  const still = readFileSync(join(import.meta.dirname, '../samples/media', `${name}.jpg`));
  const [part, x, y, isMirrored] = VIEWS[pick(id, VIEWS.length)];
  if (part === 1 && !isMirrored) return { type: 'image/jpeg', body: still };
  const image = element('image', {
    width,
    height,
    href: `data:image/jpeg;base64,${still.toString('base64')}`,
    transform: isMirrored ? `translate(${(2 * x + part) * width}) scale(-1 1)` : undefined,
  });
  const viewBox = [x * width, y * height, part * width, part * height].map(round).join(' ');
  const size = { width, height, viewBox };
  const body = element('svg', { xmlns: 'http://www.w3.org/2000/svg', ...size }, image);
  return { type: 'image/svg+xml', body };
}

import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { sampleClips } from './samples/media/clips.ts';

const stills = sampleClips.filter(({ width, height }) => width > height);

/** The video site's still of a film, "vi/<id>/hqdefault.jpg": always the same one for an id. */
export function filmStill(path: string): Buffer | undefined {
  const id = /^vi\/([\w-]+)\/hqdefault\.jpg$/.exec(path)?.[1];
  if (!id) return undefined;
  const sum = [...id].reduce((total, letter) => total + letter.charCodeAt(0), 0);
  const { name } = stills[sum % stills.length];
  return readFileSync(join(import.meta.dirname, 'samples/media', `${name}.jpg`));
}

import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { sampleClips } from '../samples/media/clips.ts';

const stills = sampleClips.filter(({ width, height }) => width > height);

/** The sample film that stands for one of the video site: always the same one for an id. */
export function filmClip(id: string): string {
  const sum = [...id].reduce((total, letter) => total + letter.charCodeAt(0), 0);
  return stills[sum % stills.length].name;
}

/** The video site's still of a film, "vi/<id>/hqdefault.jpg", in whatever size. */
export function filmStill(path: string): Buffer | undefined {
  const id = /^vi\/([\w-]+)\/(?:hqdefault|0)\.jpg$/.exec(path)?.[1];
  return id
    ? readFileSync(join(import.meta.dirname, '../samples/media', `${filmClip(id)}.jpg`))
    : undefined;
}

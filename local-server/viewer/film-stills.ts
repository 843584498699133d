import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { sampleClips } from '../samples/media/clips.ts';

/** The site's ids begin with the sport of a film: so do those of the samples. */
const SPORTS = ['hockey', 'football', 'rugby', 'netball', 'swimming'];

/** The sample film that stands for one of the video site: always the same one for an id. */
export function filmClip(id: string): string {
  const sport = SPORTS.find((name) => name[0] === id[0].toLowerCase());
  const ofSport = sampleClips.filter(({ name }) =>
    sport ? name.startsWith(sport) : SPORTS.slice(0, 3).some((other) => name.startsWith(other)),
  );
  const sum = [...id].reduce((total, letter) => total + letter.charCodeAt(0), 0);
  return ofSport[sum % ofSport.length].name;
}

/** The video site's still of a film, "vi/<id>/hqdefault.jpg", in whatever size. */
export function filmStill(path: string): Buffer | undefined {
  const id = /^vi\/([\w-]+)\/(?:hqdefault|0)\.jpg$/.exec(path)?.[1];
  return id
    ? readFileSync(join(import.meta.dirname, '../samples/media', `${filmClip(id)}.jpg`))
    : undefined;
}

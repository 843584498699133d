import { sketchFlags } from '../viewer/viewer-actions.ts';
import { sports } from '../core/sports.ts';
import { averageOf } from '../drills/ratings.ts';
import { personById } from '../samples/accounts.ts';
import { serverDate } from '../server-date.ts';
import { collection, newId, type Store } from '../store.ts';
import { HOUSE_ACCOUNT, sampleSketches } from './samples.ts';
import type { Sketch } from './sketch-record.ts';

export const sketches = collection<Sketch>('sketches', sampleSketches);

/** Deleted ones that some plan still shows: nobody finds them any more, but their pictures stay. */
export const shownSketches = collection<Sketch>('shownSketches', () => []);

export function sketchById(store: Store, id: number): Sketch | undefined {
  return sketches(store).find((sketch) => sketch.customPracticeId === id);
}

/** Whether it stands in Community's lists, and where else the latest of everybody are shown. */
export const isListed = ({ poorQuality, privateContent }: Sketch): boolean =>
  !privateContent && !poorQuality;

/** An item as a plan shows it. */
export function shownItem(store: Store, id: number): Sketch | undefined {
  return (
    sketchById(store, id) ??
    shownSketches(store).find(({ customPracticeId }) => customPracticeId === id)
  );
}

/** The house's item of a film, once for a sport. People may keep the same film, with notes of their own. */
export function storedFilm(store: Store, film: string, sportCodeId: number): Sketch | undefined {
  const isIt = (sketch: Sketch) =>
    sketch.authorId === HOUSE_ACCOUNT &&
    sketch.sportCodeId === sportCodeId &&
    filmIdOf(sketch) === film;
  return sketches(store).find(isIt);
}

export function filmIdOf({ externalId }: Pick<Sketch, 'externalId'>): string | undefined {
  if (typeof externalId === 'object') return externalId.youtube;
  return /youtube["']\s*:\s*["']([^"']+)/.exec(externalId)?.[1];
}

type NewSketch = Partial<Sketch> & Pick<Sketch, 'authorId' | 'sessionFolderId' | 'customType'>;

export function addSketch(store: Store, of: NewSketch): Sketch {
  const sketch = makeSketch(store, of);
  sketches(store).push(sketch);
  return sketch;
}

/** A whole item that no list has yet. */
export function makeSketch(store: Store, of: NewSketch): Sketch {
  const customPracticeId = newId(store);
  const now = Date.now();
  return {
    customPracticeId,
    title: '',
    description: '',
    coachingPoints: '',
    sportCodeId: -1,
    sportCategoryId: -1,
    userProfileId: -1,
    created: now,
    modified: now,
    privateContent: true,
    poorQuality: false,
    width: -1,
    height: -1,
    // Pictures are open to whoever has their address: nobody should find them by counting.
    key: `${customPracticeId.toString(36)}${crypto.randomUUID().slice(0, 8)}`,
    externalId: '',
    externalFilePath: '',
    mimeType: '',
    transcodingStatus: '',
    svgSource: '',
    template: null,
    ...of,
  };
}

/** Uploads lie on the media host, all others on the main one. */
function imageSource({ customType, externalFilePath, externalId, fileName, key }: Sketch): string {
  if (fileName || externalId) return '';
  return customType === 'AWSU'
    ? `thumbnail/${externalFilePath.replace(/^\//, '')}`
    : `/sketches/${key}/a.png`;
}

/** Names a public item in links. */
export const publishIdOf = ({ customPracticeId }: Sketch): string => `s_${customPracticeId}`;

/** The item as every list and page of the app gets it. */
export function sketchRecord(store: Store, sketch: Sketch) {
  const { document: _document, picture: _picture, diagram: _diagram, ...record } = sketch;
  const { key: _key, clip: _clip, animation: _animation, svg: _svg, ...sent } = record;
  const id = sketch.customPracticeId;
  const sport = sports(store).find(({ SportCodeId }) => SportCodeId === sketch.sportCodeId);
  const user = personById(store, sketch.authorId);
  const { average, count } = averageOf(store, 'sketch', id);
  return {
    ...sent,
    fileName: sketch.fileName ?? '',
    imageSource: imageSource(sketch),
    publishId: publishIdOf(sketch),
    created: serverDate(sketch.created),
    modified: serverDate(sketch.modified),
    sportDetail: {
      sportName: sport?.PracticeSportName ?? '',
      sportCodeId: sketch.sportCodeId,
      sportDirectory: sport?.DrillsDirectory ?? '',
    },
    ...(user && { user }),
    rating: average,
    ratingCount: count,
    flaggedInappropriateMilliseconds: -1,
    flaggedAdvertisementMilliseconds: -1,
    flaggedDuplicateMilliseconds: -1,
    ...sketchFlags(store, id),
  };
}

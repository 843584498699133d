import { sports } from '../core/sports.ts';
import { averageOf } from '../drills/ratings.ts';
import { isPng } from '../incoming.ts';
import { personById } from '../samples/accounts.ts';
import { serverDate } from '../server-date.ts';
import { pictureFiles, storePicture } from '../storage/picture-files.ts';
import { collection, newId, type Store } from '../store.ts';
import { sketchFlags } from '../viewer/viewer-actions.ts';
import { HOUSE_ACCOUNT, sampleSketches } from './samples.ts';
import type { Sketch } from './sketch-record.ts';

export const sketches = collection<Sketch>('sketches', sampleSketches);

/**
 * Deleted items that are still shown in a plan. They can't be found any more, but their pictures
 * remain.
 */
export const shownSketches = collection<Sketch>('shownSketches', () => []);

export function sketchById(store: Store, id: number): Sketch | undefined {
  return sketches(store).find((sketch) => sketch.customPracticeId === id);
}

/** Whether an item appears in Community and other public lists. */
export const isListed = ({ poorQuality, privateContent }: Sketch): boolean =>
  !privateContent && !poorQuality;

/** Returns an item for use in a plan, even if it was deleted. */
export function shownItem(store: Store, id: number): Sketch | undefined {
  return (
    sketchById(store, id) ??
    shownSketches(store).find(({ customPracticeId }) => customPracticeId === id)
  );
}

/**
 * Returns the shared item for a video, of which there is one per sport. Users may also have private
 * items for the same video.
 */
export function storedVideo(
  store: Store,
  videoId: string,
  sportCodeId: number,
): Sketch | undefined {
  const isIt = (sketch: Sketch) =>
    sketch.authorId === HOUSE_ACCOUNT &&
    sketch.sportCodeId === sportCodeId &&
    videoIdOf(sketch) === videoId;
  return sketches(store).find(isIt);
}

export function videoIdOf({ externalId }: Pick<Sketch, 'externalId'>): string | undefined {
  if (typeof externalId === 'object') return externalId.youtube;
  return /youtube["']\s*:\s*["']([^"']+)/.exec(externalId)?.[1];
}

type NewSketch = Partial<Sketch> & Pick<Sketch, 'authorId' | 'sessionFolderId' | 'customType'>;

export function addSketch(store: Store, of: NewSketch): Sketch {
  const sketch = makeSketch(store, of);
  sketches(store).push(sketch);
  return sketch;
}

/** Stores the picture that the app sent with a drawing or animation: a PNG in Base64. */
export function setPicture(store: Store, sketch: Sketch, image: string | null): void {
  if (!isPng(image)) return;
  sketch.picture = pictureFiles.drawing(sketch);
  storePicture(store, sketch.picture, image);
}

/** Makes an item without adding it to the list. */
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
    // Everybody with the address can see the picture, so the address must be impossible to guess.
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

/** Uploads are on the media host, all other pictures on the main host. */
function imageSource({ customType, externalFilePath, externalId, fileName, key }: Sketch): string {
  if (fileName || externalId) return '';
  return customType === 'AWSU'
    ? `thumbnail/${externalFilePath.replace(/^\//, '')}`
    : `/sketches/${key}/a.png`;
}

/** Id of a public item in links. */
export const publishIdOf = ({ customPracticeId }: Sketch): string => `s_${customPracticeId}`;

/** Returns an item in the form that the app reads. */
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

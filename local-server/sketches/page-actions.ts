import { type Actions, numberField, type SignedInRequest, text } from '../action.ts';
import { relatedQuestions } from '../answers/answers.ts';
import type { PrebuiltFiles } from '../core/prebuilt.ts';
import { sports } from '../core/sports.ts';
import { drillsOf, toFeedRecord } from '../drills/library.ts';
import { isStaff } from '../person.ts';
import type { Store } from '../store.ts';
import { clearSketchFlags } from '../viewer/viewer-actions.ts';
import { sketchFor } from './rights.ts';
import { HOUSE_ACCOUNT } from './samples.ts';
import type { Sketch } from './sketch-record.ts';
import { addSketch, sketchById, sketchRecord, storedVideo } from './sketch.ts';

const REFUSED = 'error';

/**
 * Creates an item for a video of the video site, once per sport. It belongs to Kestrova, not to the
 * user who found it.
 */
function convertVideo(request: SignedInRequest): string {
  const { fields, store } = request;
  const videoId = fields.get('youTubeExternalId') ?? '';
  const sportCodeId = numberField(request, 'sportCodeId');
  const isSport = sports(store).some(({ SportCodeId }) => SportCodeId === sportCodeId);
  if (!/^[\w-]{4,20}$/.test(videoId) || !isSport) return REFUSED;
  const sketch =
    storedVideo(store, videoId, sportCodeId) ??
    addSketch(store, {
      customType: 'CHLK',
      externalId: JSON.stringify({ youtube: videoId }),
      title: fields.get('youTubeTitle') ?? '',
      description: fields.get('description') ?? '',
      sportCodeId,
      authorId: HOUSE_ACCOUNT,
      sessionFolderId: HOUSE_ACCOUNT + 100_000,
      privateContent: false,
      // It isn't listed until staff have checked it, because its finder chose the texts.
      poorQuality: true,
    });
  return JSON.stringify(sketchRecord(store, sketch));
}

/** Returns drills and questions of the same sport, best matches first. */
export function contentNearSketch(store: Store, sketch: Sketch, limit = 4) {
  const { customPracticeId, sportCodeId, title, description } = sketch;
  const text = `${title} ${description}`.replace(/<[^<>]+>/g, ' ').toLowerCase();
  const wanted: string[] = text.match(/[a-z]{5,}/g) ?? [];
  const rank = (text: string) => wanted.filter((word) => text.toLowerCase().includes(word)).length;
  const near = drillsOf(store, sportCodeId)
    .filter(({ gone }) => !gone)
    .map((drill) => ({ drill, rank: rank(`${drill.title} ${drill.description}`) }))
    .sort((a, b) => b.rank - a.rank)
    .slice(0, limit);
  return {
    drills: near.map(({ drill }) => toFeedRecord(store, drill)),
    questions: relatedQuestions(store, { customPracticeId, sportCodeId, text }, limit),
  };
}

export const sketchPageActions: Actions = {
  'drills/CheckTubeAdapter.do': text((request) => {
    const { fields, store } = request;
    const videoId = fields.get('youTubeExternalId') ?? '';
    const sketch = storedVideo(store, videoId, numberField(request, 'sportCodeId'));
    return sketch ? JSON.stringify(sketchRecord(store, sketch)) : 'none';
  }),
  'drills/Sketches/ConvertToSketch.do': text(convertVideo),
  'drills/ToggleChalkBoardQuality.do': text((request) => {
    const sketch = sketchById(request.store, numberField(request, 'cpId'));
    if (!sketch || !isStaff(request.person)) return REFUSED;
    sketch.poorQuality = request.fields.get('poorQuaility') === 'true';
    return 'success';
  }),
  'drills/Sketches/ClearFlags.do': text((request) => {
    const sketch = sketchById(request.store, numberField(request, 'customPracticeId'));
    if (!sketch || !isStaff(request.person)) return REFUSED;
    clearSketchFlags(request.store, sketch.customPracticeId);
    return 'success';
  }),
};

/** Prebuilt related content. As on the real server, some files are old and some are missing. */
export const prebuiltSketchFiles: PrebuiltFiles = {
  'relatedContent/sketches/*/*/*/drills.js': (request, [, , id]) => {
    const { store } = request;
    const sketch = sketchFor(request.person, Number(id));
    if (!sketch || sketch.customPracticeId % 4 === 0) return undefined;
    const age = sketch.customPracticeId % 5 === 0 ? 20 : 2;
    return { cachedTimestamp: Date.now() - age * 86_400_000, ...contentNearSketch(store, sketch) };
  },
};

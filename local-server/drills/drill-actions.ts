import { noteSport } from '../account/session.ts';
import {
  type Action,
  type ActionRequest,
  json,
  LOGIN_PAGE,
  numberField,
  openJson,
  openText,
  Reply,
  text,
  type Actions,
  type SignedInRequest,
} from '../action.ts';
import { interactions } from '../core/interactions.ts';
import type { PrebuiltFile } from '../core/prebuilt.ts';
import { sports } from '../core/sports.ts';
import { reelVideo } from '../engagement/reels.ts';
import { isBy, isOfAccount, pupilIdOf } from '../person.ts';
import { animate } from '../pictures/animation.ts';
import { accounts } from '../samples/accounts.ts';
import { contentNearSketch } from '../sketches/page-actions.ts';
import { sketchFor } from '../sketches/rights.ts';
import { lendSketchVideo } from '../sketches/uploads.ts';
import { collection } from '../store.ts';
import { clipOf, lendVideo } from '../viewer/videos.ts';
import {
  categories,
  drawingCategories,
  drillByCode,
  drillById,
  drillsIn,
  toListRecord,
  pageOf,
  toPageRecord,
  toRecentRecord,
  sportByFolder,
  sportOf,
} from './library.ts';
import { contentNear } from './related-content.ts';
import type { SampleDrill } from './samples/sample-drill.ts';
import { type DrillView, sampleViews } from './samples/views.ts';

/** Which user viewed which drill; newest last. */
const views = collection<DrillView>('drillViews', sampleViews, 'userAccountId');

const PIXEL = Buffer.from('R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7', 'base64');

function drillPage({ account, fields, path, store }: Parameters<Action['run']>[0]): unknown {
  const code = /-(\w+)\.jsp$/.exec(path)?.[1] ?? '';
  const drill = drillByCode(store, code);
  // The app adds `dec` when it loads a drill. Without it, somebody has followed a shared link.
  if (drill && !fields.has('dec')) {
    return new Reply('', 302, { location: `/app/${pageOf(store, drill)}` });
  }
  if (!account) return LOGIN_PAGE;
  if (!drill || drill.gone || pageOf(store, drill) !== path) return new Reply('', 404);
  return JSON.stringify(toPageRecord(store, drill));
}

function byCode({ fields, method, store }: SignedInRequest): unknown {
  const drill = drillByCode(store, fields.get('opc'));
  const found = drill && drill.gone !== 'everywhere' ? [toPageRecord(store, drill)] : [];
  return method === 'POST' ? found : found.length ? JSON.stringify(found[0]) : '';
}

function relatedContent(request: SignedInRequest): unknown {
  const { store } = request;
  const sketch = sketchFor(request.person, numberField(request, 'cpId'));
  if (sketch) return contentNearSketch(store, sketch, numberField(request, 'limit') || 4);
  const drill = drillById(store, numberField(request, 'pvId'));
  if (!drill) return { drills: [], sessions: [], questions: [] };
  return contentNear(store, drill, numberField(request, 'limit') || 4);
}

function justViewed(request: SignedInRequest): unknown {
  const { account, person, store } = request;
  const sport = numberField(request, 'sports[0]');
  if (!request.fields.has('sports[1]')) noteSport(account, sport);
  const newestFirst = views(store)
    .filter(({ userAccountId, userProfileId }) => isBy(person, userAccountId, userProfileId))
    .reverse();
  const seen = new Set<number>();
  return newestFirst
    .filter(({ practiceVariantId: id }) => !seen.has(id) && seen.add(id))
    .map(({ practiceVariantId, at }) => ({ drill: drillById(store, practiceVariantId), at }))
    .filter(({ drill }) => drill && sportOf(store, drill).SportCodeId === sport)
    .slice(0, numberField(request, 'limit') || 18)
    .map(({ drill, at }) =>
      toRecentRecord(store, drill as SampleDrill, new Date(at).toISOString()),
    );
}

/**
 * Prebuilt related content. As on the real server, some files are old and some drills have none, so
 * that the app has to request it live.
 */
export const prebuiltDrillFiles: Record<string, PrebuiltFile> = {
  'relatedContent/drills/*/*/*/sessions_drills_questions.js': ({ store }, [, , id]) => {
    const drill = drillById(store, Number(id));
    if (!drill || drill.practiceVariantId % 10 === 0) return undefined;
    const age = drill.practiceVariantId % 5 === 0 ? 20 : 2;
    const cachedTimestamp = Date.now() - age * 86_400_000;
    return { cachedTimestamp, ...contentNear(store, drill) };
  },
};

/**
 * Returns temporary addresses of a video, valid for `em` minutes. Fails while the video is being
 * converted.
 */
function lendDrillVideo(request: ActionRequest & Partial<SignedInRequest>): unknown {
  const { account, fields, store } = request;
  const minutes = numberField(request, 'em') || 15;
  // Advertising videos are open to guests.
  const reel = reelVideo(numberField(request, 'cpId'));
  if (reel) return lendVideo(store, reel, minutes);
  if (!account) return new Reply('', 666);
  if (fields.get('cpId')) return lendSketchVideo({ ...request, account });
  const drill = drillByCode(store, fields.get('opc'));
  const clip = drill && clipOf(drill.media);
  if (!clip) return {};
  if (clip.isConverting) return new Reply('', 500);
  return lendVideo(store, clip.name, minutes);
}

/**
 * Returns the drill categories of every sport by language. Users file their drawings under the same
 * categories.
 */
function sportCategories({ store }: SignedInRequest): unknown {
  return sports(store).map((sport) => ({
    sportCodeId: sport.SportCodeId,
    languages: [
      {
        languageCode: 'en',
        sportCategories: drawingCategories(store, sport).map((category) => ({
          ...category,
          userCategory: true,
        })),
      },
    ],
  }));
}

export const drillActions: Actions = {
  // A static file on the real server, so it needs no session.
  'drills/*/catJSON.js': openText(({ store, pathParams }) => {
    const sport = sportByFolder(store, pathParams[0])?.PracticeSportName;
    const list = categories(store).filter((category) => category.sport === sport);
    return JSON.stringify(list.map(({ sport: _sport, ...category }) => category));
  }),
  'drills/*/*/jsonIndex.jsp': text(({ store, pathParams: [folder, category] }) => {
    const sport = sportByFolder(store, folder)?.PracticeSportName;
    const practices = drillsIn(store, sport, category).map((drill) => toListRecord(store, drill));
    return JSON.stringify({ practices });
  }),
  'drills/*/*/*.jsp': openText(drillPage),
  'drills/FindDrill.do': { reads: 'text', open: false, run: byCode as never },
  'AddLogEvent.do': openText((request) => {
    const { fields, person, store } = request;
    const userLogBeanId = Number(fields.get('u'));
    const viewer = accounts(store).find(({ user }) => user['userLogBeanId'] === userLogBeanId);
    const drill = drillById(store, numberField(request, 'practiceId'));
    if (viewer && drill) {
      const { userAccountId } = viewer.user;
      const userProfileId = isOfAccount(person, userAccountId) ? pupilIdOf(person) : undefined;
      const { practiceVariantId } = drill;
      views(store).push({ userAccountId, userProfileId, practiceVariantId, at: Date.now() });
    }
    return new Reply(PIXEL, 200, { 'content-type': 'image/gif' });
  }),
  'drills/SportCategories.do': json(sportCategories),
  'drills/Sketch/GetEmbedableTempUrl.do': openJson(lendDrillVideo),
  'drills/animations/*.svg': openText(({ store, pathParams }) => {
    const drill = drillByCode(store, pathParams[0]);
    if (!drill) return new Reply('', 404);
    return new Reply(animate(drill.diagram), 200, { 'content-type': 'image/svg+xml' });
  }),
  'drills/JustViewed.do': json(justViewed),
  'drills/RelatedContent.do': text((request) => JSON.stringify(relatedContent(request))),
  'drills/Trending/AddContent.do': json((request) => {
    interactions(request.store).push({
      sportCodeId: numberField(request, 'sportCodeId'),
      contentId: numberField(request, 'contentId'),
      contentType: request.fields.get('contentType') ?? '',
    });
    return { added: true };
  }),
};

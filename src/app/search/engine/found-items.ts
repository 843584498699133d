/*
 * Converts the records of the various servers into one common shape of result, which the page can
 * list. Records from the app's own sources are converted whole by the functions in the first half.
 * Pages from the site search already are results, so the second half only adds the picture, type
 * and record to them. Addresses are brought to the form "drills/..." without a leading slash,
 * because RunningSearch compares them to find duplicates. Nothing here sends requests or keeps
 * state; what varies comes in through the context.
 */
import type { AnswerThread } from '../../answers/answer-thread';
import { joinUrl } from '../../core/http/addresses';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { type IDrill, isSet } from '../../core/records/drill';
import type { Sport } from '../../core/sports/sport-definition';
import type { PlanSummary } from '../../plans/published-plan';
import type { SearchResultItem } from '../search-results';
import { filterUrls } from './site-address';

/**
 * What is needed to convert records into results: addresses of pictures, the user, and functions
 * for texts with markup.
 */
export interface SearchContext {
  sport: Sport;
  mainServer: string;
  /**
   * Serves the pictures of the user's own plans; the other pictures here come from the main
   * server.
   */
  mediaHost: string;
  /**
   * Undefined means that no plan counts as the user's own.
   */
  userAccountId: number | undefined;
  plainText(markup: string): string;
  /** Restores markup that the server has escaped. */
  unescaped(text: string): string;
}

type Item<T> = SearchResultItem<T>;

const PNG_TYPES = ['ADUP', 'VMP4', 'CHLK', 'ANIM'];

/**
 * Returns a path without a host. With the folder "viewer/movies/hockey", the file "a" and the type
 * "CHLK", it is "viewer/movies/hockey/thumbs/100/a.png". The type may arrive as a number, hence
 * the conversion before the comparison with "9".
 */
function drillThumb({ baseDir, fileName, fileType = '' }: IDrill): string {
  if (String(fileType) === '9') return `${baseDir}/${fileName}.jpg`;
  return `${baseDir}/thumbs/100/${fileName}.${PNG_TYPES.includes(fileType) ? 'png' : 'gif'}`;
}

export function drillItem(drill: IDrill, { mainServer }: SearchContext): Item<IDrill> {
  return {
    pageHref: drill.pageHref ?? '',
    title: drill.practiceTitle ?? '',
    description: drill.description ?? '',
    thumb: joinUrl(mainServer, drillThumb(drill)),
    type: 'drills',
    data: drill,
  };
}

/**
 * The description needs both texts, since joining a missing one would put the word "undefined"
 * into it. Without a picture the thumb stays empty instead of becoming the bare server address.
 */
export function sketchItem(
  sketch: CustomPracticeBean,
  type: 'myMedia' | 'community',
  { mainServer, plainText, sport }: SearchContext,
): Item<CustomPracticeBean> {
  const { title = '', description, coachingPoints, imageSource = '' } = sketch;
  return {
    pageHref: `sketches/${sport.sportNameHypenated}/openSketch/${sketch.customPracticeId}`,
    title,
    description: description && coachingPoints ? plainText(description + coachingPoints) : '',
    thumb: imageSource && joinUrl(mainServer, imageSource),
    type,
    data: sketch,
  };
}

export function answerItem(thread: AnswerThread): Item<AnswerThread> {
  const { pageName = '', title = '' } = thread;
  // The page name starts with a slash, which is cut off: "/drills/a.jsp" becomes "drills/a.jsp".
  return {
    pageHref: pageName.slice(1),
    title,
    description: '',
    thumb: '',
    type: 'answers',
    data: thread,
  };
}

/** A plan's record from the search. */
type FoundPlan = PlanSummary & { authorId?: number | string; template?: string };

/**
 * Returns a result for the user's own plan (type "my sessions") or for a published plan; undefined
 * for other plans.
 */
export function planItem(plan: FoundPlan, context: SearchContext): Item<PlanSummary> | undefined {
  const { mainServer, mediaHost, sport, userAccountId } = context;
  const { directory, publishedSessionUrl = '' } = plan;
  const picture = directory ? `${directory}/i/c.png` : previewOf(plan.template);
  // Ownership is checked before the public address, so a user's own plan stays "my sessions" even
  // when it is published. The ids may be strings or numbers, so "42" has to equal 42.
  if (userAccountId && Number(plan.authorId) === Number(userAccountId)) {
    return {
      pageHref: `sessions/${sport.sportNameHypenated}/openSession/${plan.sessionEntityId}`,
      title: plan.title ?? '',
      description: plan.purpose ?? '',
      thumb: joinUrl(`${mediaHost}/thumbnail`, picture),
      type: 'my sessions',
      data: plan,
    };
  }
  // A plan that was never published has an empty address here, which counts as "noKnown", so it is
  // left out.
  const type = filterUrls(publishedSessionUrl, sport);
  if (type === 'noKnown') return undefined;
  // "/drills/Hockey/sessionPlans/a-1.jsp?x=1" becomes "drills/Hockey/sessionPlans/a-1.jsp".
  return {
    pageHref: publishedSessionUrl.slice(1).split('?')[0],
    title: plan.publicTitle ?? '',
    description: plan.shortStory ?? '',
    thumb: joinUrl(mainServer, picture),
    type,
    data: plan,
  };
}

function previewOf(template: string | undefined): string {
  // Without a template the portrait picture is used.
  const isLandscape = (template ?? '').indexOf('Landscape') > 0;
  return `/drills/session/${isLandscape ? 'landscape' : 'portrait'}Preview.png`;
}

// --- Results from the pages that the site search found --------------------------------------

/** A drill's page as JSON. Its numbers and flags may be strings. */
export type DrillPage = Record<string, string | number | boolean | undefined>;

const UNCHANGED = [
  'colour',
  'dataSource',
  'externalFilePath',
  'fileName',
  'fileType',
  'oldPracticeCode',
  'svgSource',
];
/** Texts with markup, which pages contain in escaped form. */
const TEXTS = ['about', 'discussion', 'editorsNotes', 'introduction', 'progression', 'setup'];
/**
 * Converted to real numbers; a missing or unreadable value becomes 0 rather than NaN.
 */
const NUMBERS = [
  'height',
  'width',
  'rating',
  'viewCount',
  'orderIndex',
  'videoDuration',
  'videoSize',
  'videoThumbnailCount',
];
const FLAGS = ['hasHtml5', 'hasMp4', 'videoAudio', 'hasThumbnails'];

/**
 * Builds an object with one entry per name: for ["width"] and a function that returns 5, it is {
 * width: 5 }.
 */
const picked = <T>(names: readonly string[], value: (name: string) => T): Record<string, T> =>
  Object.fromEntries(names.map((name) => [name, value(name)]));

/** Converts a drill's page into a drill record. */
export function searchDrill(
  page: DrillPage,
  { unescaped }: Pick<SearchContext, 'unescaped'>,
): IDrill {
  const flag = (name: string) => isSet(page[name] as boolean | string | undefined);
  // A missing or empty text is passed on as it is, so `unescaped` is only called when there is
  // something to restore.
  const text = (name: string) => page[name] && unescaped(String(page[name]));
  // The lists copy fields whose names are the same on both sides; the fields after them are
  // renamed, derived or filled with fixed values. The folder uses the sport in lower case, so
  // "Hockey" gives "viewer/movies/hockey", from which `drillThumb` builds the picture's path.
  return {
    ...picked(UNCHANGED, (name) => page[name]),
    ...picked(TEXTS, text),
    ...picked(NUMBERS, (name) => Number(page[name]) || 0),
    ...picked(FLAGS, flag),
    hasThumbs: flag('hasThumbnails'),
    baseDir: `viewer/movies/${String(page['pracSportName'] ?? '').toLowerCase()}`,
    description: text('pracDescription'),
    practiceTitle: page['pracTitle'],
    sportName: page['pracSportName'],
    practiceVariantId: Number(page['pVId']) || 0,
    practiceId: -1,
    sportCategoryId: -1,
    sportCodeId: -1,
    ratingCount: 0,
    usedCount: 0,
    weightedRating: 0,
  } as IDrill;
}

export function drillOfPage(
  found: Item<never>,
  page: DrillPage,
  context: SearchContext,
): Item<IDrill> {
  const data = searchDrill(page, context);
  // The spread comes first, so address, title and description stay those of the site search.
  return { ...found, thumb: joinUrl(context.mainServer, drillThumb(data)), type: 'drills', data };
}

/** Returns the plan's id from the end of its page name. */
export function planNumberIn(pageHref: string): string | undefined {
  // "drills/Hockey/sessionPlans/a-12.jsp" gives "12". Without a dash, or without ".jsp" after the
  // last dash, there is no id and the caller skips the page.
  const dash = pageHref.lastIndexOf('-');
  const end = pageHref.lastIndexOf('.jsp');
  return dash > 0 && end > dash ? pageHref.slice(dash + 1, end).trim() : undefined;
}

/** Adds the plan's record to a page that was found. Some servers wrap the record in `body`. */
export function planOfPage(
  found: Item<never>,
  reply: FoundPlan & { body?: FoundPlan },
  { mainServer }: SearchContext,
): Item<PlanSummary> {
  const { directory, template } = reply.body ?? reply;
  const path = directory ? `${directory}/i/c.png` : previewOf(template);
  // A path that contains "media." is used as it stands, without the main server in front.
  const thumb = path.includes('media.') ? path : joinUrl(mainServer, path);
  return { ...found, thumb, type: 'sessions', data: reply.body ?? reply };
}

/*
 * Describes each request of the search as data: where it goes, what it asks and how its reply
 * becomes groups of results. RunningSearch works through the list at the end one source at a time,
 * sends the request, removes empty entries from the reply and hands the rest to `read`. The
 * converters get servers, sport and user from the search's context, so the sources hold no state.
 */
import type { AnswerThread } from '../../answers/answer-thread';
import type { Values } from '../../core/http/query';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { IDrill } from '../../core/records/drill';
import type { Sport } from '../../core/sports/sport-definition';
import type { SportCategory } from '../../drills/drill';
import type { PlanSummary } from '../../plans/published-plan';
import type { SearchResultItem, SearchResults } from '../search-results';
import { answerItem, drillItem, planItem, sketchItem, type SearchContext } from './found-items';
import { matchingCategories } from './matching-categories';
import { type VideoEntry, videoSportWord, webVideos } from './web-videos';

export type Found = Partial<SearchResults>;

/** The groups of results that the page shows. */
export type Group = Exclude<
  keyof SearchResults,
  'googleResults' | 'searchCloud' | 'startTime' | 'endTime'
>;

/** A source of results: its request, and a function that sorts the reply into groups. */
export interface Source {
  /**
   * The first group also names the source while its answer is missing, so no two sources may start
   * with the same one. If the source fails, earlier results are restored for its whole list of
   * groups.
   */
  groups: readonly Group[];
  /**
   * A leading slash sends the request to the main server; only the categories do without it and
   * come from the app's own server.
   */
  path: (sport: Sport) => string;
  query: (term: string, sport: Sport) => Values;
  /**
   * The element type `never` lets readers of different record types share this one interface.
   */
  read: (list: never[], term: string, context: SearchContext) => Found;
}

/** Sport code of questions about the app itself, which are searched for every sport. */
const SUPPORT = 4278;

/**
 * Checks `read` against the record type T and then drops T from the result. The type is a promise
 * about the server's reply; nothing verifies it at run time.
 */
const source = <T>(
  groups: Group[],
  path: Source['path'],
  query: Source['query'],
  read: (list: T[], term: string, context: SearchContext) => Found,
): Source => ({ groups, path, query, read });

/**
 * Returns the query function for a given limit: inSport(20) with "pass" and sport code 1001 gives
 * { sq: 'pass', limit: 20, scId: 1001 }.
 */
const inSport =
  (limit: number): Source['query'] =>
  (sq, { sportCodeId }) => ({ sq, limit, scId: sportCodeId });

/**
 * The term isn't sent. The reply is the sport's whole list, which is searched here.
 */
const categories = source<SportCategory>(
  ['categoryResults'],
  ({ sportNameHypenated }) => `drills/${sportNameHypenated}/catJSON.js`,
  () => ({}),
  (list, term) => ({ categoryResults: matchingCategories(list, term) }),
);

const drills = source<IDrill>(
  ['drillResults'],
  () => '/drills/SearchDrills.do',
  inSport(20),
  (list, _term, context) => ({ drillResults: list.map((drill) => drillItem(drill, context)) }),
);

const myMedia = source<CustomPracticeBean>(
  ['myMediaResults'],
  () => '/drills/Sketch/Search.do',
  inSport(10),
  (list, _term, context) => ({
    myMediaResults: list.map((sketch) => sketchItem(sketch, 'myMedia', context)),
  }),
);

/**
 * Exported because RunningSearch can also repeat this request alone. For sport code 1001 it asks
 * for "1001,4278".
 */
export const answers = source<AnswerThread>(
  ['answerResults'],
  () => '/drills/Threads/Search.do',
  (sq, { sportCodeId }) => ({ sq, limit: 16, scId: `${sportCodeId},${SUPPORT}` }),
  (list) => ({ answerResults: list.map(answerItem) }),
);

/**
 * One reply fills two groups, so a single failure leaves both without new results.
 */
const sessions = source<PlanSummary>(
  ['myPlanResults', 'sessionResults'],
  () => '/drills/SearchShopSessions.do',
  inSport(16),
  (list, _term, context) => {
    // `planItem` returns undefined for plans that are neither the user's own nor published; the
    // type guard removes those.
    const items = list
      .map((plan) => planItem(plan, context))
      .filter((item): item is SearchResultItem<PlanSummary> => !!item);
    const isOwn = ({ type }: SearchResultItem) => type === 'my sessions';
    return {
      myPlanResults: items.filter(isOwn),
      sessionResults: items.filter((item) => !isOwn(item)),
    };
  },
);

/**
 * This request carries no sport code, so a word for the sport is added to the term instead.
 */
const videos = source<VideoEntry>(
  ['youtubeResults'],
  () => '/drills/YouTubeSearch.do',
  (term, sport) => ({ sq: `${term} ${videoSportWord(sport)}` }),
  (list, _term, { sport }) => ({ youtubeResults: webVideos(list, sport) }),
);

/**
 * Uses the same converter as `myMedia`; the type passed to it tells the two kinds of sketches
 * apart.
 */
const community = source<CustomPracticeBean>(
  ['communityResults'],
  () => '/drills/Sketch/PublicSearch.do',
  inSport(10),
  (list, _term, context) => ({
    communityResults: list.map((sketch) => sketchItem(sketch, 'community', context)),
  }),
);

/** All sources, in the order in which they are requested after the site search. */
export const sources: readonly Source[] = [
  categories,
  drills,
  myMedia,
  answers,
  sessions,
  videos,
  community,
];

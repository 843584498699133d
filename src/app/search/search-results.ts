import type { AnswerThread } from '../answers/answer-thread';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { IDrill } from '../core/records/drill';
import type { SportCategory } from '../drills/drill';
import type { PlanSummary } from '../plans/published-plan';

/** One thing that was found, with the record that its page needs. */
export interface SearchResultItem<T = unknown> {
  /** Its address on the main server, without a leading slash. */
  pageHref: string;
  title: string;
  description: string;
  /** A complete address, or empty. */
  thumb: string;
  type: string;
  data?: T;
}

/** A film of the video site. */
export interface WebVideoItem {
  type: 'web video';
  pageHref: string;
  kvVidId: string;
  title: string;
  description: string;
  thumb: string;
}

/** A drill category that fits the term. */
export type FoundCategory = SportCategory & { used: true };

/** What one search found, in groups that fill one after another. */
export interface SearchResults {
  googleResults: SearchResultItem<never>[];
  categoryResults: FoundCategory[];
  answerResults: SearchResultItem<AnswerThread>[];
  sessionResults: SearchResultItem<PlanSummary>[];
  myPlanResults: SearchResultItem<PlanSummary>[];
  communityResults: SearchResultItem<CustomPracticeBean>[];
  myMediaResults: SearchResultItem<CustomPracticeBean>[];
  drillResults: SearchResultItem<IDrill>[];
  /** Always empty: popular searches come on a stream of their own. */
  searchCloud: never[];
  youtubeResults: WebVideoItem[];
  /** Epoch ms. */
  startTime: number;
  endTime: 0;
}

/** Results as they are kept: the assistant wraps the films that it looked for alone. */
export type StoredResults = Partial<Omit<SearchResults, 'youtubeResults'>> & {
  youtubeResults?: WebVideoItem[] | { results?: WebVideoItem[] };
};

/** How a search that the assistant asked for is getting on. */
export interface BotSearchAction {
  status: 'pending' | 'queued' | 'running' | 'complete' | 'timepast' | 'incomplete';
  action: 'pending' | 'search' | 'videoSearch';
  results: object;
  arguments: { query: string; sportName: string; sportCodeId: number };
}

export function emptyResults(): SearchResults {
  return {
    googleResults: [],
    categoryResults: [],
    answerResults: [],
    sessionResults: [],
    myPlanResults: [],
    communityResults: [],
    myMediaResults: [],
    drillResults: [],
    searchCloud: [],
    youtubeResults: [],
    startTime: Date.now(),
    endTime: 0,
  };
}

export const videosIn = ({ youtubeResults: videos }: StoredResults): WebVideoItem[] =>
  (Array.isArray(videos) ? videos : videos?.results) ?? [];

const COUNTED = [
  'categoryResults',
  'drillResults',
  'myPlanResults',
  'sessionResults',
  'answerResults',
  'communityResults',
  'myMediaResults',
] as const;

/** How many things a search found. Pages of the site search count as what they lead to. */
export function resultsCount(results: StoredResults | undefined): number {
  if (!results) return 0;
  return COUNTED.reduce(
    (sum, group) => sum + (results[group]?.length ?? 0),
    videosIn(results).length,
  );
}

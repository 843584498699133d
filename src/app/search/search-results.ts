import type { AnswerThread } from '../answers/answer-thread';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { IDrill } from '../core/records/drill';
import type { SportCategory } from '../drills/drill';
import type { PlanSummary } from '../plans/published-plan';

/** A search result, with the record that its page needs. */
export interface SearchResultItem<T = unknown> {
  /** Address on the main server, without a leading slash. */
  pageHref: string;
  title: string;
  description: string;
  /** Complete address of the picture, or empty. */
  thumb: string;
  type: string;
  data?: T;
}

/** A YouTube video. */
export interface WebVideoItem {
  type: 'web video';
  pageHref: string;
  kvVidId: string;
  title: string;
  description: string;
  thumb: string;
}

/** A drill category that matches the search. */
export type FoundCategory = SportCategory & { used: true };

/** The results of a search. The groups are filled one after another. */
export interface SearchResults {
  googleResults: SearchResultItem<never>[];
  categoryResults: FoundCategory[];
  answerResults: SearchResultItem<AnswerThread>[];
  sessionResults: SearchResultItem<PlanSummary>[];
  myPlanResults: SearchResultItem<PlanSummary>[];
  communityResults: SearchResultItem<CustomPracticeBean>[];
  myMediaResults: SearchResultItem<CustomPracticeBean>[];
  drillResults: SearchResultItem<IDrill>[];
  /** Always empty, because popular searches have their own stream. */
  searchCloud: never[];
  youtubeResults: WebVideoItem[];
  /** In epoch ms. */
  startTime: number;
  endTime: 0;
}

/**
 * Results as saved on the device. After a search for videos only, the assistant saves them in
 * `results`.
 */
export type StoredResults = Partial<Omit<SearchResults, 'youtubeResults'>> & {
  youtubeResults?: WebVideoItem[] | { results?: WebVideoItem[] };
};

/** Status of a search that the assistant started. */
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

/**
 * Returns the number of results. Pages from the site search are counted as the drills, plans or
 * answers they lead to.
 */
export function resultsCount(results: StoredResults | undefined): number {
  if (!results) return 0;
  return COUNTED.reduce(
    (sum, group) => sum + (results[group]?.length ?? 0),
    videosIn(results).length,
  );
}

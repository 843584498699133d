/*
 * Answers the assistant's search requests from the saved searches where it can, and otherwise
 * appends them to one promise chain, where each search waits until the one before has ended or
 * timed out. A request and its progress share one BehaviorSubject: the caller passes it in, and
 * status and results are written back to it while action and arguments stay. Queued requests go
 * either to the app's search engine or to a YouTube lookup. Separate synchronous lookups find a
 * single answer or video in the latest saved searches.
 */
import { inject, Service } from '@angular/core';
import {
  BehaviorSubject,
  catchError,
  filter,
  firstValueFrom,
  lastValueFrom,
  of,
  takeWhile,
  tap,
  timeout,
} from 'rxjs';
import type { AnswerThread } from '../../answers/answer-thread';
import { ApiService } from '../../core/api.service';
import type { Sport } from '../../core/sports/sport-definition';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import { sleep } from '../../core/timing';
import { videosAbout, videoSportWord, type VideoEntry } from '../../search/engine/web-videos';
import {
  isOutdated,
  type SavedSearch,
  type SavedSearches,
  SavedSearchService,
} from '../../search/saved-search.service';
import {
  type BotSearchAction,
  type SearchResultItem,
  type StoredResults,
  videosIn,
} from '../../search/search-results';
import { SearchService } from '../../search/search.service';
import type { BotVideo } from '../links/bot-attachment';
import type { VideoResults } from '../links/tool-results';

export type BotSearch = BehaviorSubject<BotSearchAction>;

/** Maximum age of a request for a search, in ms. Older ones are skipped. */
const MAX_AGE_MS = 300_000;
/** Time limit for a search without progress, in ms. */
const TIMEOUT_MS = 60_000;
/**
 * Wait before each queued search, including the first one.
 */
const PAUSE_MS = 100;

/** Runs the assistant's searches one after the other, with the app's own search engine. */
@Service()
export class BotSearchService {
  private readonly api = inject(ApiService);
  private readonly engine = inject(SearchService);
  private readonly saved = inject(SavedSearchService);
  private readonly sports = inject(SportDefinitionsService);
  private savedResults: SavedSearches | undefined;
  /**
   * The end of the chain. It must not reject, or the searches appended later would be skipped.
   */
  private searchQueue = Promise.resolve();

  constructor() {
    this.saved.getResults().subscribe((searches) => (this.savedResults = searches));
  }

  /**
   * Queues a search that was requested at `messageTime` (epoch ms). `search` emits its progress.
   */
  async pushToActionsQueue(search: BotSearch, messageTime: number): Promise<void> {
    const { action, arguments: wanted } = search.value;
    const known = await this.findSavedSearch(wanted.query, wanted.sportCodeId);
    // The limit is inclusive: an age of 300,000 ms is still fresh, 300,001 ms is not.
    const isFresh = Date.now() - messageTime <= MAX_AGE_MS;
    // Earlier questions keep their old results, because they aren't searched again.
    if (known && isSameKind(known, action) && !(isFresh && isOutdated(known))) {
      search.next({ ...search.value, status: 'complete', results: resultsOf(known) });
    } else if (!isFresh) {
      search.next({ ...search.value, status: 'timepast', results: {} });
    } else {
      // Not awaited, so the caller's promise resolves once the search is queued; the outcome
      // arrives only through `search`.
      this.searchQueue = this.searchQueue.then(() => sleep(PAUSE_MS)).then(() => this.run(search));
    }
  }

  private async run(search: BotSearch): Promise<void> {
    search.next({ ...search.value, status: 'running' });
    const { action, arguments: wanted } = search.value;
    const work = action === 'videoSearch' ? this.searchVideos(wanted) : this.searchAll(search);
    // A failure ends the search with the results it has so far, and keeps the queue going.
    const results = await work.catch(() => search.value.results);
    search.next({ ...search.value, status: 'complete', results });
  }

  private async searchAll(search: BotSearch): Promise<object> {
    const { arguments: wanted, results } = search.value;
    const sport = this.sports.getSportDefByName(wanted.sportName);
    if (!sport) return results;
    // Use a separate stream, so that results after the time limit are ignored.
    const progress = new BehaviorSubject(search.value);
    // The engine may emit before the subscription below, because a BehaviorSubject replays its
    // latest state.
    void this.engine.getSearchResults(wanted.query, sport, progress);
    // The time limit restarts with each emission, so a search that keeps reporting may take longer
    // than a minute. On a timeout, the latest state is marked complete and keeps its results.
    // `takeWhile` is inclusive, because `lastValueFrom` must receive the completing state itself.
    // Only running states are passed on; `run` emits the final one.
    const last = await lastValueFrom(
      progress.pipe(
        timeout({ each: TIMEOUT_MS }),
        catchError(() => of({ ...progress.value, status: 'complete' as const })),
        takeWhile(({ status }) => status !== 'complete', true),
        tap((state) => state.status === 'running' && search.next(state)),
      ),
    );
    return last.results;
  }

  private async searchVideos(wanted: BotSearchAction['arguments']): Promise<VideoResults> {
    const { query, sportName } = wanted;
    const { error, youtubeResults: results } = await this.searchYouTube(sportName, query);
    // Returns before `store`, so that a failure isn't saved as a result.
    if (error) return { youtubeResults: { errorResult: error } };
    const sportCodeId = this.sports.getSportCodeId(sportName) ?? -1;
    const found = { youtubeResults: { results } };
    void this.saved.store(found, query, sportCodeId, 'videoSearch');
    return found;
  }

  /** Never rejects: an error is returned together with an empty list. */
  async searchYouTube(
    sportName: string,
    query: string,
  ): Promise<{ youtubeResults: BotVideo[]; error?: unknown }> {
    const sport: Sport = this.sports.getSportDefByName(sportName) ?? { sportName };
    // For Hockey, "passing" becomes "passing Field Hockey". Trimming removes the space that an
    // empty sport word would leave.
    const sq = `${query} ${videoSportWord(sport)}`.replaceAll('  ', ' ').trim();
    try {
      const request = this.api.getKv<VideoEntry[]>('drills/YouTubeSearch.do', { sq });
      const entries = await firstValueFrom(request.pipe(timeout(TIMEOUT_MS)));
      return { youtubeResults: videosAbout(entries, sport).map(videoItem) };
    } catch (error) {
      // `searchVideos` tests whether the error is truthy, so a falsy thrown value becomes `true`.
      return { youtubeResults: [], error: error || true };
    }
  }

  // --- Saved searches -----------------------------------------------------------------------

  private async findSavedSearch(
    query: string,
    sportCodeId: number,
  ): Promise<SavedSearch | undefined> {
    // Waits until there is a map. An empty one passes too, because it is truthy.
    const searches = await firstValueFrom(this.saved.getResults().pipe(filter((map) => !!map)));
    return searches.get(sportCodeId)?.get(query);
  }

  private savedIn(sportCodeId: number): StoredResults[] {
    // Doesn't wait: before the first map arrives, the list is empty.
    return [...(this.savedResults?.get(sportCodeId)?.values() ?? [])].map(({ results }) => results);
  }

  findSavedAnswer(path: string, sportCodeId: number): SearchResultItem<AnswerThread> | undefined {
    return this.savedIn(sportCodeId)
      .flatMap(({ answerResults = [] }) => answerResults)
      .filter(({ pageHref }) => pageHref.includes(path))
      .at(-1);
  }

  findSavedYoutube(id: string, sportCodeId: number): BotVideo | undefined {
    return this.savedIn(sportCodeId)
      .flatMap(videosIn)
      .filter(({ kvVidId }) => kvVidId === id)
      .at(-1);
  }
}

/** Incomplete searches are run again. */
const isSameKind = ({ action, hasGap }: SavedSearch, wanted: BotSearchAction['action']): boolean =>
  !hasGap && (action === 'videoSearch') === (wanted === 'videoSearch');

/**
 * A saved search with videos but no `drillResults` gets the shape that `searchVideos` returns. An
 * empty `drillResults` list is truthy, so it still takes the other branch, which makes a shallow
 * copy.
 */
const resultsOf = ({ results }: SavedSearch): object =>
  results.youtubeResults && !results.drillResults
    ? { youtubeResults: { results: videosIn(results) } }
    : { ...results };

function videoItem({ id, snippet }: VideoEntry): BotVideo {
  const url = `http://www.youtube.com/watch?v=${id?.videoId}`;
  const { description = '', thumbnails, title = '' } = snippet ?? {};
  return {
    type: 'web video',
    pageHref: url,
    url,
    kvVidId: id?.videoId ?? '',
    title,
    description: description.replace(/(?:https?|ftp):\/\/[\S\n]*/g, ''),
    thumb: thumbnails?.default?.url ?? '',
  };
}

import { inject, Service } from '@angular/core';
import { BehaviorSubject, filter, firstValueFrom, type Observable } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { ApiService } from '../core/api.service';
import { GeneralUtilsService } from '../core/general-utils.service';
import type { Values } from '../core/http/query';
import { SETTINGS } from '../core/settings';
import type { Sport } from '../core/sports/sport-definition';
import { DetailColumn } from '../viewer/split-view/detail-column';
import { RunningSearch } from './engine/running-search';
import { filterUrls, type SiteKind } from './engine/site-address';
import type { Group } from './engine/sources';
import { isOutdated, SavedSearchService } from './saved-search.service';
import {
  type BotSearchAction,
  emptyResults,
  resultsCount,
  type SearchResults,
  type StoredResults,
  videosIn,
} from './search-results';

/** A popular search among the sport's coaches. */
export interface SearchCloudTerm {
  searchQuery: string;
  weight: number;
}

type Results = Partial<SearchResults>;

/** The forum of a sport, or the help centre. */
export type ForumPart = 'answers' | 'helpCenter';

/** State of the search on the search page. */
export interface FullSearch {
  term: string;
  sportCodeId?: number;
  /**
   * Until the first results arrive, these are the results of the previous search in the same sport.
   */
  results: Results;
  state: 'none' | 'started' | 'running' | 'complete';
  /** True if a source hasn't answered. */
  hasGap: boolean;
  /** Whether results may still be added to an empty group. */
  awaits: (group: Group) => boolean;
}

const NOTHING: FullSearch = {
  term: '',
  results: {},
  state: 'none',
  hasGap: false,
  awaits: () => false,
};

/** Timeout for each source in ms, so that a slow one doesn't delay the others. */
const TIMEOUT_MS = 30_000;

/** Like a lost connection, this leaves a source or page to be requested again. */
const ABANDONED = Object.assign(new Error('Another search was begun.'), { status: 0 });

type Status = 'running' | 'complete';
type Publish = (results: SearchResults, status: Status, search?: RunningSearch) => void;

/**
 * Searches all sources one after another and shows each group as soon as it arrives. Repeated
 * searches use the results saved on the device.
 */
@Service()
export class SearchService extends DetailColumn {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly saved = inject(SavedSearchService);
  private readonly settings = inject(SETTINGS);
  private readonly utils = inject(GeneralUtilsService);

  private readonly latest = new BehaviorSubject<Results>({});
  private readonly latestFull = new BehaviorSubject(NOTHING);
  private readonly inForum: Record<ForumPart, BehaviorSubject<Results>> = {
    answers: new BehaviorSubject<Results>({}),
    helpCenter: new BehaviorSubject<Results>({}),
  };
  /** Results so far of the latest search, either a full one or one in the forum only. */
  readonly search = this.latest.asObservable();
  /** The latest full search. A search in the forum doesn't replace it. */
  readonly fullSearch = this.latestFull.asObservable();
  /** The latest search in each part of the forum. No other search replaces it. */
  readonly forumSearches: Record<ForumPart, Observable<Results>> = {
    answers: this.inForum.answers.asObservable(),
    helpCenter: this.inForum.helpCenter.asObservable(),
  };
  /** Identify the searches that the streams show. Results of older searches are ignored. */
  private shownSearch: object | undefined;
  private shownFullSearch: object | undefined;
  private shownForumSearches: Partial<Record<ForumPart, object>> = {};

  private readonly searchCloud = new BehaviorSubject<SearchCloudTerm[] | undefined>(undefined);
  private cloudSport: number | undefined;
  /** Sport code of the last search; -1 before the first. */
  lastSearchSportCodeId = -1;

  /** Closes the open item, which would cover the results on a phone. */
  closeItem(): void {
    this.setChildRoot('Closed');
  }

  // --- Searching ----------------------------------------------------------------------------

  /**
   * Searches all sources. The results are emitted on `search`, or on `tool` if given, whose last
   * value has the status "complete" even if sources have failed. Saved results are shown at once.
   * If they are outdated, or with `isRefresh`, they are replaced after a new search.
   */
  async getSearchResults(
    term: string,
    sport: Sport,
    tool?: BehaviorSubject<BotSearchAction>,
    isRefresh = false,
  ): Promise<void> {
    const token = {};
    const { sportCodeId } = sport;
    if (!tool) {
      this.shownSearch = this.shownFullSearch = token;
      this.begin(term, sportCodeId);
    }
    const searches = await firstValueFrom(this.saved.getResults().pipe(filter((map) => !!map)));
    const publish: Publish = (results, status, search) => {
      const copy = { ...results };
      tool?.next({ ...tool.value, status, results: copy });
      if (this.shownFullSearch === token) {
        const awaits = (group: Group) => !!search?.awaits(group);
        const hasGap = !!search?.hasGap;
        this.latestFull.next({ term, sportCodeId, results: copy, state: status, hasGap, awaits });
      }
      if (this.shownSearch === token) this.latest.next(copy);
    };
    // The page shows one search at a time. The assistant waits for each of its own.
    const isWanted = () => !!tool || this.shownFullSearch === token;
    const saved = searches.get(sportCodeId ?? -1)?.get(term);
    // The assistant also saves searches for videos only.
    const known = saved?.action === 'videoSearch' ? undefined : saved;
    if (known && !isRefresh && !isOutdated(known)) {
      publish(wholeRecord(known.results), 'complete');
      return;
    }
    const shown = known && resultsCount(known.results) ? wholeRecord(known.results) : undefined;
    if (shown) publish(shown, 'running');
    await this.searchAll(term, sport, publish, isWanted, shown);
  }

  private begin(term: string, sportCodeId: number | undefined): void {
    const former = this.latestFull.value;
    this.lastSearchSportCodeId = sportCodeId ?? -1;
    if (former.term === term && former.sportCodeId === sportCodeId && former.state === 'complete') {
      // The same search is repeated, so keep its results and the open item.
      this.latestFull.next({ ...former, state: 'running' });
      return;
    }
    const results = former.sportCodeId === sportCodeId ? former.results : {};
    this.latestFull.next({ ...NOTHING, term, sportCodeId, results, state: 'started' });
    this.setChildRoot('Closed');
  }

  private async searchAll(
    term: string,
    sport: Sport,
    publish: Publish,
    isWanted: () => boolean,
    /** Saved results that stay visible until the new search is complete. */
    shown?: SearchResults,
  ): Promise<void> {
    let status: Status = 'running';
    const onUpdate = () => {
      if (!shown || status === 'complete') publish(search.results, status, search);
    };
    const search = this.newSearch(term, sport, onUpdate, isWanted);
    const save = async () => {
      // Another search has replaced this one before it was complete.
      if (!isWanted()) return;
      const { hasGap, results } = search;
      const sportCodeId = sport.sportCodeId ?? -1;
      await this.saved.store(results, term, sportCodeId, 'kestrova_search', hasGap);
    };
    const { pagesLoaded } = await search.run();
    if (shown) {
      // Until then, drills and plans whose pages are still loading would be missing.
      await pagesLoaded;
      search.fillGaps(shown);
    }
    status = 'complete';
    const { results } = search;
    const found = resultsCount(results);
    await save();
    publish(results, status, search);
    await pagesLoaded;
    // Save again if pages arrived later or are still missing.
    if (resultsCount(results) !== found || search.hasGap) await save();
  }

  /**
   * Searches the forum only and saves nothing. `part` is where the user searches. Resolves to true
   * if the forum has answered.
   */
  async getAnswerSearchResults(
    term: string,
    sport: Sport,
    part: ForumPart = 'answers',
  ): Promise<boolean> {
    const token = (this.shownSearch = this.shownForumSearches[part] = {});
    const search = this.newSearch(term, sport, () => undefined);
    await search.searchAnswers();
    if (this.shownSearch === token) this.latest.next(search.results);
    if (this.shownForumSearches[part] === token) this.inForum[part].next(search.results);
    return !search.missing.has('answerResults');
  }

  private newSearch(
    term: string,
    sport: Sport,
    onUpdate: () => void,
    /** Once this is false, nothing more is requested. */
    isWanted: () => boolean = () => true,
  ): RunningSearch {
    const { mediaHost, productionServer: mainServer } = this.settings;
    const context = {
      sport,
      mainServer,
      mediaHost,
      userAccountId: this.account.currentUser().user?.userAccountId,
      plainText: (markup: string) => this.utils.removeHTMLTags(markup),
      unescaped: (text: string) => this.utils.insertXML(text),
    };
    // Most sources are on the production server, even if the app was loaded from another one.
    const ask = async <T>(path: string, query: Values): Promise<T> => {
      if (!isWanted()) throw ABANDONED;
      const address = path.startsWith('/') ? mainServer + path : path;
      return firstValueFrom(this.api.getKv<T>(address, query, { timeoutMs: TIMEOUT_MS }));
    };
    return new RunningSearch(term, context, ask, onUpdate);
  }

  /** Returns what kind of page an address leads to. */
  filterUrls(address: string | undefined, sport: Sport): SiteKind {
    return filterUrls(address, sport);
  }

  resultsCount(results: StoredResults | undefined): number {
    return resultsCount(results);
  }

  // --- Popular searches ---------------------------------------------------------------------

  /**
   * Loads a sport's popular searches. Until they arrive, the stream holds those of the previous
   * sport.
   */
  getSearchCloud(sport: Sport): Observable<SearchCloudTerm[] | undefined> {
    this.cloudSport = sport.sportCodeId;
    const path = `${this.settings.productionServer}/drills/${sport.sportNameHypenated}/searchCloud.jsp`;
    const take = (terms: unknown) => {
      if (this.cloudSport !== sport.sportCodeId) return;
      this.searchCloud.next(Array.isArray(terms) ? terms.filter((term) => term?.searchQuery) : []);
    };
    // If they can't be loaded, the list stays empty without an error message.
    this.api.getKv<SearchCloudTerm[]>(path, {}).subscribe({ next: take, error: () => take([]) });
    return this.searchCloud.asObservable();
  }
}

const wholeRecord = (results: StoredResults): SearchResults => ({
  ...emptyResults(),
  ...results,
  youtubeResults: videosIn(results),
});

import { inject, Service } from '@angular/core';
import { BehaviorSubject, filter, firstValueFrom, type Observable } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { ownerOf } from '../account/user-record';
import { ApiService } from '../core/api.service';
import { GeneralUtilsService } from '../core/general-utils.service';
import type { Values } from '../core/http/query';
import { SETTINGS } from '../core/settings';
import type { Sport } from '../core/sports/sport-definition';
import { DetailColumn } from '../viewer/split-view/detail-column';
import { type FormerSearch, RunningSearch } from './engine/running-search';
import type { Group } from './engine/sources';
import { filterUrls, type SiteKind } from './engine/site-address';
import { type SavedSearch, SavedSearchService } from './saved-search.service';
import {
  type BotSearchAction,
  emptyResults,
  resultsCount,
  type SearchResults,
  type StoredResults,
  videosIn,
} from './search-results';

/** A search that many coaches of a sport make. */
export interface SearchCloudTerm {
  searchQuery: string;
  weight: number;
}

type Results = Partial<SearchResults>;

/** The search page's own search. */
export interface FullSearch {
  term: string;
  sportCodeId?: number;
  /** Those of the sport's search before, until the first ones of this one are there. */
  results: Results;
  state: 'none' | 'started' | 'running' | 'complete';
  /** Some source did not answer. */
  hasGap: boolean;
  /** Whether something may still come to a group that is empty now. */
  awaits: (group: Group) => boolean;
}

const NOTHING: FullSearch = {
  term: '',
  results: {},
  state: 'none',
  hasGap: false,
  awaits: () => false,
};

/** A source that stays silent must not hold up the others; ms. */
const PATIENCE = 30_000;
/** After so long there may be something new to find; ms. */
const DAY = 86_400_000;

type Status = 'running' | 'complete';
type Publish = (results: SearchResults, status: Status, search?: RunningSearch) => void;

/**
 * Searches everything at once: one source after another, each group shown as soon as it is there.
 * What was searched before is answered from what the device keeps.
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
  /** What the latest search found so far, whether it asked every source or the forum alone. */
  readonly search = this.latest.asObservable();
  /** The latest search of every source, which no search of the forum replaces. */
  readonly fullSearch = this.latestFull.asObservable();
  /** Which searches these two streams follow; a newer one silences the one before. */
  private followed: object | undefined;
  private followedFull: object | undefined;

  private readonly searchCloud = new BehaviorSubject<SearchCloudTerm[] | undefined>(undefined);
  private cloudSport: number | undefined;
  /** The sport of the last search; -1 before the first. */
  lastSearchSportCodeId = -1;
  private owner = '';

  constructor() {
    super();
    this.account.loggedInUser.subscribe((user) => this.changeHands(ownerOf(user)));
  }

  /** What one person or pupil found is not for the next. */
  private changeHands(owner: string): void {
    if (owner === this.owner) return;
    this.owner = owner;
    this.followed = this.followedFull = undefined;
    this.lastSearchSportCodeId = -1;
    this.latest.next({});
    this.latestFull.next(NOTHING);
    this.setChildRoot('Closed');
  }

  // --- Searching ----------------------------------------------------------------------------

  /**
   * Searches every source. The results come on `search`, or on the stream of whoever has one: there
   * the last value says "complete", also when sources have failed. What the device keeps shows at once;
   * where that is old, or `isAnew` asks for it, the sources' new answers then take its place.
   */
  async getSearchResults(
    term: string,
    sport: Sport,
    tool?: BehaviorSubject<BotSearchAction>,
    isAnew = false,
  ): Promise<void> {
    const token = {};
    const { sportCodeId } = sport;
    if (!tool) {
      this.followed = this.followedFull = token;
      this.begin(term, sportCodeId);
    }
    const { owner } = this;
    const searches = await firstValueFrom(this.saved.getResults().pipe(filter((map) => !!map)));
    if (owner !== this.owner) {
      // Whoever asked has left; the assistant's next search still waits for the end of this one.
      tool?.next({ ...tool.value, status: 'complete' });
      return;
    }
    const publish: Publish = (results, status, search) => {
      const copy = { ...results };
      tool?.next({ ...tool.value, status, results: copy });
      if (this.followedFull === token) {
        const awaits = (group: Group) => !!search?.awaits(group);
        const hasGap = !!search?.hasGap;
        this.latestFull.next({ term, sportCodeId, results: copy, state: status, hasGap, awaits });
      }
      if (this.followed === token) this.latest.next(copy);
    };
    const known = searches.get(sportCodeId ?? -1)?.get(term);
    if (!known || !isWhole(known)) {
      await this.searchAll(term, sport, publish, known && begunSearch(known));
      return;
    }
    const shown = wholeRecord(known.results);
    const isOld = isAnew || Date.now() - known.saved > DAY;
    publish(shown, isOld ? 'running' : 'complete');
    if (isOld) await this.searchAll(term, sport, publish, undefined, shown);
  }

  private begin(term: string, sportCodeId: number | undefined): void {
    const former = this.latestFull.value;
    // What the assistant searches leaves the search page alone.
    this.lastSearchSportCodeId = sportCodeId ?? -1;
    if (former.term === term && former.sportCodeId === sportCodeId && former.state === 'complete') {
      // It goes on: what was found stays, and so does what somebody has opened of it.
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
    former?: FormerSearch,
    /** What stays on the screen until all is found anew. */
    shown?: SearchResults,
  ): Promise<void> {
    const { owner } = this;
    let status: Status = 'running';
    const grown = () => {
      if (!shown || status === 'complete') publish(search.results, status, search);
    };
    const search = this.newSearch(term, sport, grown, former);
    if (former) grown();
    const keep = () => {
      if (owner !== this.owner) return undefined;
      const { missing, results } = search;
      const sportCodeId = sport.sportCodeId ?? -1;
      return this.saved.store(results, term, sportCodeId, 'kestrova_search', [...missing]);
    };
    const { walk } = await search.run();
    if (shown) search.keep(shown);
    status = 'complete';
    const { results } = search;
    const found = resultsCount(results);
    await keep();
    publish(results, status, search);
    await walk;
    // Pages that came later belong to what is kept, too, and so does the want of those that did not.
    if (resultsCount(results) !== found || search.hasGap) await keep();
  }

  /** Searches the forum alone, and tells whether it has answered. Nothing of it is kept. */
  async getAnswerSearchResults(term: string, sport: Sport): Promise<boolean> {
    const token = (this.followed = {});
    const search = this.newSearch(term, sport, () => undefined);
    await search.searchAnswers();
    if (this.followed === token) this.latest.next(search.results);
    return !search.missing.has('answerResults');
  }

  private newSearch(
    term: string,
    sport: Sport,
    grown: () => void,
    former?: FormerSearch,
  ): RunningSearch {
    const { mediaHost, productionServer: mainServer } = this.settings;
    const around = {
      sport,
      mainServer,
      mediaHost,
      userAccountId: this.account.currentUser().user?.userAccountId,
      plainText: (markup: string) => this.utils.removeHTMLTags(markup),
    };
    // Most sources are asked of the production server, wherever the app itself came from.
    const ask = <T>(path: string, query: Values): Promise<T> =>
      firstValueFrom(
        this.api.getKv<T>(path.startsWith('/') ? mainServer + path : path, query, {
          patience: PATIENCE,
        }),
      );
    return new RunningSearch(term, around, ask, grown, former);
  }

  /** The kind of a site address in a sport. */
  filterUrls(address: string | undefined, sport: Sport): SiteKind {
    return filterUrls(address, sport);
  }

  resultsCount(results: StoredResults | undefined): number {
    return resultsCount(results);
  }

  // --- What surrounds a search --------------------------------------------------------------

  /** Asks for a sport's popular searches; until they arrive the stream holds those asked for before. */
  getSearchCloud(sport: Sport): Observable<SearchCloudTerm[] | undefined> {
    this.cloudSport = sport.sportCodeId;
    const path = `${this.settings.productionServer}/drills/${sport.sportNameHypenated}/searchCloud.jsp`;
    const take = (terms: unknown) => {
      if (this.cloudSport !== sport.sportCodeId) return;
      this.searchCloud.next(Array.isArray(terms) ? terms.filter((term) => term?.searchQuery) : []);
    };
    // Nobody misses them enough to be told that they did not come.
    this.api.getKv<SearchCloudTerm[]>(path, {}).subscribe({ next: take, error: () => take([]) });
    return this.searchCloud.asObservable();
  }
}

/** A search with a gap, or for films alone, would hide what another one finds. */
const isWhole = ({ action, hasGap }: SavedSearch): boolean => action !== 'videoSearch' && !hasGap;

/** A search with a gap goes on from where it ended. */
const begunSearch = ({ action, missing, results }: SavedSearch): FormerSearch | undefined =>
  action !== 'videoSearch' && missing ? { missing, results: wholeRecord(results) } : undefined;

const wholeRecord = (results: StoredResults): SearchResults => ({
  ...emptyResults(),
  ...results,
  youtubeResults: videosIn(results),
});

import { inject, Service } from '@angular/core';
import { BehaviorSubject, filter, type Observable, take } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { isPupilMissing, firstSignedInUser, ownerOf } from '../account/user-record';
import { readJson } from '../core/read-json';
import { StorageService } from '../core/storage.service';
import { lastOwnChange } from './own-changes';
import type { StoredResults } from './search-results';

export interface SavedSearch {
  query: string;
  results: StoredResults;
  /** -1 if no sport was chosen. */
  sportCodeId: number;
  /** "kestrova_search" for a full search, "videoSearch" for videos only. */
  action: string;
  /** In epoch ms. */
  saved: number;
  /** True if a source didn't answer, so that another search may find more. */
  hasGap?: true;
}

/** Searches by sport code, then by term. */
export type SavedSearches = Map<number, Map<string, SavedSearch>>;

const KEY = 'kestrovaSearch';
const OWNER_KEY = 'kestrovaSearchOwner';
const WRITE_AFTER = 5000;
/** Each search has about 100 kB, and all are read and written together. */
const MAX_SEARCHES = 30;
/** In ms. */
const DAY = 86_400_000;

/**
 * Whether a search must be repeated: if a source didn't answer, after a day, or if the user has
 * changed an item since it began.
 */
export function isOutdated({ hasGap, results, saved }: SavedSearch): boolean {
  const begun = results.startTime ?? saved;
  return !!hasGap || Date.now() - begun > DAY || begun <= lastOwnChange();
}

/** Saves the user's searches and their results on the device. */
@Service()
export class SavedSearchService {
  private readonly storage = inject(StorageService);
  private readonly published = new BehaviorSubject<SavedSearches | undefined>(undefined);
  private searches: SavedSearches = new Map();
  private owner = '';
  private loading = Promise.resolve();
  private pending: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    const account = inject(UserAccountService);
    account.loggedInUser
      .pipe(firstSignedInUser())
      .subscribe((user) => (this.loading = this.load((this.owner = ownerOf(user)))));
    // Before a pupil signs in, a class can search, but nothing is saved.
    account.loggedInUser
      .pipe(filter(isPupilMissing), take(1))
      .subscribe(() => this.published.next(this.searches));
    // After a sign-out, nothing of the user may stay on the device.
    account.signingOut.subscribe(() => {
      this.owner = '';
      clearTimeout(this.pending);
    });
  }

  /**
   * Emits undefined until the saved searches are loaded. Afterwards, emits the same map after each
   * search.
   */
  getResults(): Observable<SavedSearches | undefined> {
    return this.published.asObservable();
  }

  async store(
    results: StoredResults,
    query: string,
    sportCodeId: number,
    action: string,
    hasGap = false,
  ): Promise<void> {
    await this.loading;
    if (!this.owner) return;
    const ofSport = this.searches.get(sportCodeId) ?? new Map<string, SavedSearch>();
    this.searches.set(sportCodeId, ofSport);
    const search = { query, results, sportCodeId, action, saved: Date.now() };
    ofSport.set(query, { ...search, ...(hasGap && { hasGap }) });
    dropOldest(this.searches);
    this.published.next(this.searches);
    this.pending ??= setTimeout(() => this.write(), WRITE_AFTER);
  }

  private write(): void {
    this.pending = undefined;
    const sports = [...this.searches].map(([sport, terms]) => [sport, [...terms]]);
    try {
      void this.storage.setItem(OWNER_KEY, this.owner);
      void this.storage.setItem(KEY, JSON.stringify(sports));
    } catch (error) {
      console.error('Searches are not kept', error);
    }
  }

  private async load(owner: string): Promise<void> {
    const storedOwner = await this.storage.getItem<string>(OWNER_KEY);
    const isOwn = storedOwner === undefined || storedOwner === owner;
    const text = isOwn ? await this.storage.getItem<string>(KEY) : undefined;
    if (!isOwn) void this.storage.removeItem(KEY);
    if (storedOwner !== owner) void this.storage.setItem(OWNER_KEY, owner);
    this.searches = readSearches(text);
    if (dropOldest(this.searches)) this.pending ??= setTimeout(() => this.write(), WRITE_AFTER);
    this.published.next(this.searches);
  }
}

/** Removes the oldest searches of all sports if there are too many. Returns whether it did. */
function dropOldest(searches: SavedSearches): boolean {
  const all = [...searches.values()].flatMap((ofSport) =>
    [...ofSport].map(([term, { saved }]) => ({ ofSport, term, saved: saved || 0 })),
  );
  const oldest = all.sort((one, other) => one.saved - other.saved).slice(0, -MAX_SEARCHES);
  for (const { ofSport, term } of oldest) ofSport.delete(term);
  return oldest.length > 0;
}

/** Parses the saved searches and skips damaged entries. */
function readSearches(text: unknown): SavedSearches {
  const sports = typeof text === 'string' ? readJson<unknown>(text) : undefined;
  const searches: SavedSearches = new Map();
  for (const [sport, terms] of pairsIn(sports)) {
    const ofSport = searches.get(Number(sport)) ?? new Map<string, SavedSearch>();
    for (const [term, search] of pairsIn(terms)) {
      const { results } = (search ?? {}) as Partial<SavedSearch>;
      if (results && typeof results === 'object') ofSport.set(String(term), search as SavedSearch);
    }
    searches.set(Number(sport), ofSport);
  }
  return searches;
}

const pairsIn = (value: unknown): [unknown, unknown][] =>
  Array.isArray(value) ? value.filter((pair) => Array.isArray(pair) && !!pair[1]) : [];

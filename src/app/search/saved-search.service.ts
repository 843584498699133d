import { inject, Service } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { ownerOf } from '../account/user-record';
import { readJson } from '../core/read-json';
import { StorageService } from '../core/storage.service';
import type { Missing } from './engine/running-search';
import type { StoredResults } from './search-results';

export interface SavedSearch {
  query: string;
  results: StoredResults;
  /** -1 without a sport. */
  sportCodeId: number;
  /** "kestrova_search" for a whole search, "videoSearch" for films alone. */
  action: string;
  /** Epoch ms. */
  saved: number;
  /** Some source did not answer, so that the search is worth another try. */
  hasGap?: true;
  /** Which ones. */
  missing?: readonly Missing[];
}

/** Searches by sport, then by term. */
export type SavedSearches = Map<number, Map<string, SavedSearch>>;

const KEY = 'kestrovaSearch';
const OWNER_KEY = 'kestrovaSearchOwner';
const WRITE_AFTER = 5000;

/** Keeps what was searched on the device, for the person who searched it. */
@Service()
export class SavedSearchService {
  private readonly storage = inject(StorageService);
  private readonly published = new BehaviorSubject<SavedSearches | undefined>(undefined);
  private searches: SavedSearches = new Map();
  private owner = '';
  private loading = Promise.resolve();
  private pending: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    inject(UserAccountService).loggedInUser.subscribe((user) => this.changeHands(ownerOf(user)));
  }

  /** Nothing until what the device holds was read; then the same map again after every search. */
  getResults(): Observable<SavedSearches | undefined> {
    return this.published.asObservable();
  }

  async store(
    results: StoredResults,
    query: string,
    sportCodeId: number,
    action: string,
    missing: readonly Missing[] = [],
  ): Promise<void> {
    const { owner } = this;
    await this.loading;
    if (owner !== this.owner) return;
    const ofSport = this.searches.get(sportCodeId) ?? new Map<string, SavedSearch>();
    this.searches.set(sportCodeId, ofSport);
    const search = { query, results, sportCodeId, action, saved: Date.now() };
    ofSport.set(query, { ...search, ...(missing.length && { hasGap: true, missing }) });
    this.published.next(this.searches);
    this.pending ??= setTimeout(() => this.write(), WRITE_AFTER);
  }

  private write(): void {
    this.pending = undefined;
    const sports = [...this.searches].map(([sport, terms]) => [sport, [...terms]]);
    try {
      void this.storage.setItem(KEY, JSON.stringify(sports));
    } catch (error) {
      console.error('Searches are not kept', error);
    }
  }

  /** What one person or pupil found may be private: the next one begins anew. */
  private changeHands(owner: string): void {
    if (owner === this.owner) return;
    this.owner = owner;
    clearTimeout(this.pending);
    this.pending = undefined;
    this.searches = new Map();
    this.published.next(undefined);
    if (owner) this.loading = this.load(owner);
  }

  private async load(owner: string): Promise<void> {
    const keptFor = await this.storage.getItem<string>(OWNER_KEY);
    const isOwn = keptFor === undefined || keptFor === owner;
    const text = isOwn ? await this.storage.getItem<string>(KEY) : undefined;
    if (owner !== this.owner) return;
    if (!isOwn) void this.storage.removeItem(KEY);
    if (keptFor !== owner) void this.storage.setItem(OWNER_KEY, owner);
    this.searches = readSearches(text);
    this.published.next(this.searches);
  }
}

/** What can't be read counts as nothing. */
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

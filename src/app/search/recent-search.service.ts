import { inject, Service } from '@angular/core';
import { BehaviorSubject, filter } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import type { BotQuestion } from '../frame/sections';
import { type SavedSearches, SavedSearchService } from './saved-search.service';
import { resultsCount } from './search-results';

export interface RecentSearch {
  query: string;
  sportCodeId: number;
  resultsCount: number;
  /** In epoch ms. */
  timestamp: number;
}

const SHOWN = 8;

/** Lists the sport's latest searches, and passes questions on to the assistant. */
@Service()
export class RecentSearchService {
  private readonly account = inject(UserAccountService);
  private readonly recentSearches = new BehaviorSubject<RecentSearch[]>([]);
  /** Newest first. */
  readonly viewRecentSearches = this.recentSearches.asObservable();
  /** Send a question here to open the assistant with it. */
  readonly botInstructions = new BehaviorSubject<BotQuestion>('');
  private sportCodeId: number | undefined;
  private searches: SavedSearches | undefined;

  constructor() {
    inject(SavedSearchService)
      .getResults()
      .subscribe((searches) => {
        this.searches = searches;
        this.rebuild();
      });
    const sport = this.account.sportService.currentSport.pipe(
      filter(({ sportCodeId }) => !!sportCodeId),
    );
    sport.subscribe(({ sportCodeId }) => {
      this.sportCodeId = sportCodeId;
      this.rebuild();
    });
  }

  private rebuild(): void {
    const { user } = this.account.currentUser();
    if (!this.searches || !user || user.isStudentUser) return;
    const ofSport = this.searches.get(Number(this.sportCodeId));
    const recent = [...(ofSport?.values() ?? [])].map(({ query, sportCodeId, results, saved }) => ({
      query,
      sportCodeId,
      resultsCount: resultsCount(results),
      timestamp: saved,
    }));
    this.recentSearches.next(
      recent.sort((one, other) => other.timestamp - one.timestamp).slice(0, SHOWN),
    );
  }
}

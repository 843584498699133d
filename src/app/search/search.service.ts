import { inject, Service } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';
import { ApiService } from '../core/api.service';
import type { SportDefinition } from '../core/sports/sport-definition';

/** A search that many coaches of a sport make. */
export interface SearchCloudTerm {
  searchQuery: string;
  weight: number;
}

@Service()
export class SearchService {
  private readonly api = inject(ApiService);
  private readonly searchCloud = new BehaviorSubject<SearchCloudTerm[] | undefined>(undefined);
  /** The sport of the last search; -1 before the first. */
  lastSearchSportCodeId = -1;

  /** Asks for a sport's popular searches; until they arrive the stream holds those asked for before. */
  getSearchCloud(sport: Partial<SportDefinition>): Observable<SearchCloudTerm[] | undefined> {
    const path = `drills/${sport.sportNameHypenated}/searchCloud.jsp`;
    this.api.getKv<SearchCloudTerm[]>(path, {}).subscribe({
      next: (terms) => this.searchCloud.next(terms),
      error: () => undefined,
    });
    return this.searchCloud.asObservable();
  }
}

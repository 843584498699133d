import { inject, Service, signal } from '@angular/core';
import { BehaviorSubject, firstValueFrom, type Observable } from 'rxjs';
import { ApiService } from '../core/api.service';
import { OfflineService } from '../core/offline.service';
import { readJson } from '../core/read-json';
import type { SessionEntityBean } from '../plan/session-plan';

/** A plan in the list of recent plans. `modifiedMillis` is in epoch ms, sometimes as a string. */
export type RecentPlan = Partial<SessionEntityBean> & {
  id: number;
  modifiedMillis: number | string;
};

/** The user's own plans of all sports, last changed first. */
@Service()
export class RecentPlansService {
  private readonly api = inject(ApiService);
  /** Undefined before the first load, false while loading. */
  private readonly plans = new BehaviorSubject<RecentPlan[] | false | undefined>(undefined);
  private readonly failed = signal(false);
  /** Whether the last load failed. */
  readonly hasFailed = this.failed.asReadonly();
  private loads = 0;

  constructor() {
    // The list may be in a closed menu, where nobody can ask for it again.
    inject(OfflineService).reconnected.subscribe(() => {
      if (this.failed()) void this.loadPlans();
    });
  }

  recentPlans(): Observable<RecentPlan[] | false | undefined> {
    if (this.plans.value === undefined) void this.loadPlans();
    return this.plans.asObservable();
  }

  /**
   * Loads the list again for all screens that show it. Returns "unreadable" if the server's answer
   * has no list, and undefined if there was no answer.
   */
  async loadPlans(): Promise<RecentPlan[] | 'unreadable' | undefined> {
    const load = ++this.loads;
    this.plans.next(false);
    this.failed.set(false);
    const request = this.api.getKvText('/drills/SportsPlans.do', { sportName: 'Sport' });
    // The error is the answer's status, if there was one.
    const reply = await firstValueFrom(request).catch((error) => (error > 0 ? '' : undefined));
    const list = readJson(reply || 'null');
    const plans = Array.isArray(list) ? (list as RecentPlan[]) : undefined;
    // A later load publishes its own result.
    if (load === this.loads) {
      if (plans) this.plans.next(plans);
      else this.failed.set(true);
    }
    return plans ?? (reply === undefined ? undefined : 'unreadable');
  }
}

import { inject, Service, signal } from '@angular/core';
import { BehaviorSubject, firstValueFrom, type Observable } from 'rxjs';
import { ApiService } from '../core/api.service';
import { readJson } from '../core/read-json';
import type { SessionEntityBean } from '../plan/session-plan';

/** A plan as the recents list it; `modifiedMillis` is epoch ms, sometimes as a text. */
export type RecentPlan = Partial<SessionEntityBean> & {
  id: number;
  modifiedMillis: number | string;
};

/** The user's own plans of every sport, newest change first. */
@Service()
export class RecentPlansService {
  private readonly api = inject(ApiService);
  /** Unset before the first load, false during one. */
  private readonly plans = new BehaviorSubject<RecentPlan[] | false | undefined>(undefined);
  private readonly failed = signal(false);
  /** The last load brought no list. */
  readonly hasFailed = this.failed.asReadonly();
  private loads = 0;

  recentPlans(): Observable<RecentPlan[] | false | undefined> {
    if (this.plans.value === undefined) void this.loadPlans();
    return this.plans.asObservable();
  }

  /** Reads the list anew, for everybody who shows it; nothing when the server gave none. */
  async loadPlans(): Promise<RecentPlan[] | undefined> {
    const load = ++this.loads;
    this.plans.next(false);
    this.failed.set(false);
    const request = this.api.getKvText('/drills/SportsPlans.do', { sportName: 'Sport' });
    const reply = await firstValueFrom(request).catch(() => '');
    const list = readJson(reply || 'null');
    const plans = Array.isArray(list) ? (list as RecentPlan[]) : undefined;
    // A later load has its own answer.
    if (load !== this.loads) return plans;
    if (plans) this.plans.next(plans);
    else this.failed.set(true);
    return plans;
  }
}

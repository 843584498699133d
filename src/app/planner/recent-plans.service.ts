import { inject, Service, signal } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { ApiService } from '../core/api.service';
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

  constructor() {
    inject(UserAccountService).signingOut.subscribe(() => this.plans.next(undefined));
  }

  recentPlans(): Observable<RecentPlan[] | false | undefined> {
    if (this.plans.value === undefined) this.loadPlans();
    return this.plans.asObservable();
  }

  loadPlans(): void {
    this.plans.next(false);
    this.failed.set(false);
    this.api.getKvText('/drills/SportsPlans.do', { sportName: 'Sport' }).subscribe({
      next: (reply) => this.publish(reply),
      error: () => this.failed.set(true),
    });
  }

  private publish(reply: string): void {
    try {
      const plans: unknown = JSON.parse(reply);
      if (!Array.isArray(plans)) throw new Error('no list');
      this.plans.next(plans);
    } catch (error) {
      console.log('The recent plans are not readable', error);
      this.failed.set(true);
    }
  }
}

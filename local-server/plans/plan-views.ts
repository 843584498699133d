import type { Account } from '../samples/accounts.ts';
import { collection, type Store } from '../store.ts';
import { planById, type PlanRecord } from '../planner/plan-store.ts';
import { planRatings } from './plan-ratings.ts';

/** Somebody looked at a plan, on the screen or on paper. */
export interface PlanView {
  sessionEntityId: number;
  viewMode: string;
  /** Absent for guests. */
  userAccountId?: number;
  /** Epoch ms. */
  at: number;
}

export const planViews = collection<PlanView>('planViews', () => [], 'userAccountId');

const DAY = 86_400_000;
const AT_ONCE = 3;

/** Plans of the library that somebody has had time to try, and has not rated yet. */
export function unratedPlans(store: Store, { user }: Account): PlanRecord[] {
  const { userAccountId: id } = user;
  const tried = planViews(store)
    .filter((view) => view.userAccountId === id && view.at <= Date.now() - DAY)
    .map(({ sessionEntityId }) => sessionEntityId);
  const isRated = (plan: PlanRecord) =>
    planRatings(store).some(
      (one) => one.userAccountId === id && one.sessionEntityId === plan['sessionEntityId'],
    );
  return [...new Set(tried)]
    .map((sessionEntityId) => planById(store, sessionEntityId))
    .filter((plan) => !!plan && !!plan['openToPublic'] && !isRated(plan))
    .slice(0, AT_ONCE) as PlanRecord[];
}

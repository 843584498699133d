import { isBy, type SignedInPerson } from '../person.ts';
import type { PlanRecord } from '../planner/plan-record.ts';
import { planById, planSummary } from '../planner/plan-store.ts';
import { collection } from '../store.ts';
import { planRatingOf } from './plan-ratings.ts';

/** A plan was viewed or printed. */
export interface PlanView {
  sessionEntityId: number;
  viewMode: string;
  /** Absent for guests. */
  userAccountId?: number;
  /** The pupil in a class's account. */
  userProfileId?: number;
  /** Epoch ms. */
  at: number;
}

export const planViews = collection<PlanView>('planViews', () => [], 'userAccountId');

const DAY = 86_400_000;
const AT_ONCE = 3;

/**
 * Returns public plans that the user opened at least a day ago and hasn't rated yet, the latest
 * first.
 */
export function unratedPlans(person: SignedInPerson): PlanRecord[] {
  const { store } = person;
  const tried = planViews(store)
    .filter((view) => isBy(person, view.userAccountId, view.userProfileId))
    .filter((view) => view.at <= Date.now() - DAY)
    .map(({ sessionEntityId }) => sessionEntityId)
    .reverse();
  return [...new Set(tried)]
    .flatMap((sessionEntityId) => planById(store, sessionEntityId) ?? [])
    .filter((plan) => plan['openToPublic'] && !planRatingOf(person, plan['sessionEntityId']))
    .slice(0, AT_ONCE)
    .map(planSummary);
}

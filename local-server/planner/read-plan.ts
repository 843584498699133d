import type { SignedInRequest } from '../action.ts';
import type { PrebuiltFiles } from '../core/prebuilt.ts';
import { asOpened } from './opened-plan.ts';
import { planById, type PlanRecord, seenPlan } from './plan-store.ts';

/** A whole plan for looking at it; a clipboard comes as its drills, beside a record without them. */
export function readPlan(request: SignedInRequest): PlanRecord | null {
  const { account, store } = request;
  const plan = seenPlan(request);
  if (!plan) return null;
  const opened = asOpened(store, plan, account);
  if (plan.sections?.length || plan.template) return opened;
  const { sessionPractices, ...session } = opened;
  return { session, practices: (sessionPractices ?? []).map(looseItem) };
}

function looseItem({ customPractice, practiceVariant }: PlanRecord): PlanRecord {
  if (customPractice) return customPractice;
  const { practice, practiceVariantDetail, practiceVariantId } = practiceVariant ?? {};
  return {
    ...practice,
    practiceVariantId,
    title: practice?.practiceDetail?.practiceName,
    description: practice?.practiceDetail?.description,
    coachingPoints: practiceVariantDetail?.coachingPoints,
  };
}

/** Public plans lie ready as files, by the number of their plan. */
export const prebuiltPlans: PrebuiltFiles = {
  'cachedSessions/*/*/*/*': ({ account, store }, wild) => {
    const id = Number(/^session-(\d+)\.html$/.exec(wild.at(-1) ?? '')?.[1]);
    const plan = planById(store, id);
    return plan?.openToPublic ? { session: asOpened(store, plan, account) } : undefined;
  },
};

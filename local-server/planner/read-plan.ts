/*
 * Gives a viewer the form of a plan that suits it, once `planFor` has confirmed that they may see
 * it. A plan with sections or a template goes out whole, and otherwise its loose drills are lifted
 * out and flattened. Public plans can also be read as prebuilt files.
 */
import { numberField, type SignedInRequest } from '../action.ts';
import type { PrebuiltFiles } from '../core/prebuilt.ts';
import { asOpened } from './opened-plan.ts';
import type { PlanRecord } from './plan-record.ts';
import { planById } from './plan-store.ts';
import { planFor } from './rights.ts';

/**
 * Returns a whole plan for viewing. The drills of a clipboard are returned separately from its
 * record.
 */
export function readPlan(request: SignedInRequest): PlanRecord | null {
  const { person } = request;
  const plan = planFor(person, numberField(request, 'seId'));
  if (!plan) return null;
  const opened = asOpened(person, plan);
  // An empty `sections` list counts as having none, so only a template keeps such a plan whole.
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

/** Prebuilt files of the public plans, by id. */
export const prebuiltPlans: PrebuiltFiles = {
  'cachedSessions/*/*/*/*': ({ person }, pathParams) => {
    // `session-412.html` gives 412, and a name of another form gives NaN.
    const id = Number(/^session-(\d+)\.html$/.exec(pathParams.at(-1) ?? '')?.[1]);
    const plan = planById(person.store, id);
    return plan?.openToPublic ? { session: asOpened(person, plan) } : undefined;
  },
};

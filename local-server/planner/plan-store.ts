import { type Member, pupilIdOf } from '../person.ts';
import { placeFor } from '../folders/folder-tree.ts';
import { samplePlans } from './sample-plans.ts';
import { collection, newId, type Store } from '../store.ts';
import type { PlanRecord } from './plan-record.ts';

export const plans = collection<PlanRecord>('plans', samplePlans, 'ownerId');

export function planById(store: Store, id: number): PlanRecord | undefined {
  return plans(store).find((plan) => plan.sessionEntityId === id);
}

/** A clipboard has neither template nor sections, until somebody makes it a plan. */
export const isPlan = ({ sections, template }: PlanRecord): boolean =>
  !!template || !!sections?.length;

/** A plan without its contents, as lists carry it. */
export function planSummary(plan: PlanRecord): PlanRecord {
  const { sections: _1, sessionPractices: _2, editors: _3, viewers: _4, ...summary } = plan;
  return summary;
}

/** What only the server decides about a plan, as it is for a new one in the folder that was asked for. */
export function newPlan(person: Member, sessionFolderId: number) {
  const { userAccountId } = person.account.user;
  return {
    // Folders move their plans themselves: a plan that was opened before still names the old place.
    sessionFolderId: placeFor(person, sessionFolderId),
    sessionEntityId: newId(person.store),
    ownerId: userAccountId,
    authorId: userAccountId,
    userProfileId: pupilIdOf(person),
    openToPublic: false,
    directory: '',
    resourceLocation: '',
    pdfUrl: '',
    publishId: '',
    publishedSessionUrl: '',
    publishedDate: '',
    isPublished: 'UNCHECKED',
    rating: 0,
    ratingCount: 0,
    ratings: [],
    userRating: null,
    madeDate: new Date().toISOString(),
    modifiedMillis: Date.now(),
    editors: [],
    viewers: [],
  };
}

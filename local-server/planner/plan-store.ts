import { writableFolderId } from '../folders/folder-tree.ts';
import { receivedPlans } from '../folders/received-plans.ts';
import { type SignedInPerson, pupilIdOf } from '../person.ts';
import { accounts } from '../samples/accounts.ts';
import { pictureFiles } from '../storage/picture-files.ts';
import { removeStored } from '../storage/stored-files.ts';
import { collection, drop, newId, type Store } from '../store.ts';
import type { PlanRecord } from './plan-record.ts';
import { samplePlans } from './sample-plans.ts';

export const plans = collection<PlanRecord>('plans', samplePlans, 'ownerId');

export function planById(store: Store, id: number): PlanRecord | undefined {
  return plans(store).find((plan) => plan.sessionEntityId === id);
}

/** Deletes a plan with its document, PDF and picture. */
export function removePlan(store: Store, plan: PlanRecord): void {
  const id: number = plan.sessionEntityId;
  drop(plans(store), (one) => one === plan);
  drop(receivedPlans(store), (link) => link.sessionEntityId === id);
  for (const { profiles, user } of accounts(store)) {
    if (Number(user['clipboardId']) === id) user['clipboardId'] = '0';
    for (const pupil of profiles) if (pupil.clipboardId === id) pupil.clipboardId = 0;
  }
  for (const path of [plan.resourceLocation, plan.pdfUrl]) removeStored(store, path ?? '');
  removePage(store, plan);
}

/** Deletes the picture of a plan's first page, if the app has sent one. */
export function removePage(store: Store, { directory }: PlanRecord): void {
  // Other plans have the folder of their document there, or that of a sample picture.
  if (directory?.startsWith('/upload/plans/')) removeStored(store, pictureFiles.page(directory));
}

/**
 * Whether it is a plan. A clipboard has neither a template nor sections until the user turns it
 * into one.
 */
export const isPlan = ({ sections, template }: PlanRecord): boolean =>
  !!template || !!sections?.length;

/** Returns a plan without its contents, as lists contain it. */
export function planSummary(plan: PlanRecord): PlanRecord {
  const { sections: _1, sessionPractices: _2, editors: _3, viewers: _4, ...summary } = plan;
  return summary;
}

/**
 * Returns the fields of a new plan that only the server sets. Existing plans keep theirs when they
 * are saved.
 */
export function newPlan(person: SignedInPerson, sessionFolderId: number) {
  const { userAccountId } = person.account.user;
  return {
    // Only the folders move a plan later, because the app may still send the folder from before a
    // move.
    sessionFolderId: writableFolderId(person, sessionFolderId),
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
    // Depends on who reads the plan, so it is never stored.
    receivedFrom: undefined,
  };
}

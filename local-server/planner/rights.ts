import { type Access, mayChange } from '../../src/app/folders/folder-rights.ts';
import { isAttached } from '../answers/answers.ts';
import { accessThrough } from '../folders/folder-tree.ts';
import { isChief, isOfAccount, isStaff, owns, type Person, pupilIdOf } from '../person.ts';
import { collection, drop } from '../store.ts';
import type { PlanRecord } from './plan-record.ts';
import { planById } from './plan-store.ts';

/** Returns a person's rights on a plan, or undefined if they may not see it. */
export function accessToPlan(person: Person, plan: PlanRecord): Access | undefined {
  if (owns(person, plan.ownerId, plan.userProfileId)) return 'owner';
  const isOtherPupils = isOfAccount(person, plan.ownerId);
  const inFolder = isOtherPupils
    ? undefined
    : accessThrough(person, plan.sessionFolderId, plan.ownerId);
  const isIn = (list?: number[]) => !isOtherPupils && !!list?.some((id) => isOfAccount(person, id));
  if (isChief(person) || isIn(plan.editors) || mayChange(inFolder)) return 'edit';
  // All staff may change the texts, picture and document of the library's plans.
  if (plan.openToPublic) return isStaff(person) ? 'contribute' : 'view';
  const isReader = inFolder || isIn(plan.viewers) || hasOpened(person, plan);
  const { ownerId, sessionEntityId: id } = plan;
  return isReader || isAttached(person.store, 'sessionEntityIds', id, ownerId) ? 'view' : undefined;
}

/** Returns the plan if the person may see it or, with `may`, has that right. */
export function planFor(
  person: Person,
  id: number,
  may: (access?: Access) => boolean = Boolean,
): PlanRecord | undefined {
  const plan = planById(person.store, id);
  return plan && may(accessToPlan(person, plan)) ? plan : undefined;
}

/** Plans that were opened by a public link, by account or, for guests, by cookie. */
const openedLinks = collection<{ who: string; planId: number }>('openedLinks', () => []);

const namesOf = (person: Person): string[] => [
  ...(person.account ? [`${person.account.user.userAccountId} ${pupilIdOf(person)}`] : []),
  ...(person.guest ? [`guest ${person.guest}`] : []),
];

export const hasOpened = (person: Person, { sessionEntityId }: PlanRecord): boolean =>
  openedLinks(person.store).some(
    ({ planId, who }) => planId === sessionEntityId && namesOf(person).includes(who),
  );

export function noteOpened(person: Person, plan: PlanRecord): void {
  if (hasOpened(person, plan)) return;
  openedLinks(person.store).push({ who: namesOf(person)[0], planId: plan.sessionEntityId });
}

/** Ends the access of all who have opened the plan by its link. Used when the pass code changes. */
export const forgetOpened = ({ store }: Person, { sessionEntityId }: PlanRecord): void =>
  drop(openedLinks(store), ({ planId }) => planId === sessionEntityId);

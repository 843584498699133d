import type { Access } from '../src/app/folders/folder-rights.ts';
import { type Account, accountById, type PupilProfile } from './samples/accounts.ts';
import type { Store } from './store.ts';

/**
 * Whoever asks, whichever way they come. Each kind of record has one function that tells what a person may
 * do with it, and whatever shows or changes such a record asks that.
 */
export interface Person {
  store: Store;
  /** Absent for guests. */
  account?: Account;
  /** Who works in a class's account; absent until one of its pupils has signed in. */
  pupil?: PupilProfile;
  /** By which a guest's browser is known again. */
  guest?: string;
}

/** Somebody who has signed in. */
export interface Member extends Person {
  account: Account;
}

/** The person to whom a record belongs. */
export function ownerOf(store: Store, userAccountId: number, userProfileId = -1): Person {
  const account = accountById(store, userAccountId);
  const pupil = account?.profiles.find((one) => one.userProfileId === userProfileId);
  return { store, account, pupil };
}

/** -1 for who is no pupil; so it stands in their records. */
export const pupilIdOf = ({ pupil }: Person): number => pupil?.userProfileId ?? -1;

/** An account that pupils share, unless it looks after the class's group: then it is the teacher's. */
export const isClass = ({ account }: Person): boolean =>
  account?.user['isStudentUser'] === true &&
  !account.groups.some(({ voucherAdmin }) => voucherAdmin);

export const isStaff = ({ account }: Person): boolean => account?.user['adminAccess'] === true;
export const isChief = ({ account }: Person): boolean => account?.user['superAdmin'] === true;

/** Whether something is of this account, whichever of its pupils made it. */
export const isOfAccount = ({ account }: Person, userAccountId: unknown): boolean =>
  !!account && account.user.userAccountId === userAccountId;

/** Whether something is this person's own: each pupil has things of their own, a teacher all. */
export const owns = (person: Person, userAccountId: unknown, userProfileId = -1): boolean =>
  isOfAccount(person, userAccountId) &&
  ((!person.pupil && !isClass(person)) || userProfileId === pupilIdOf(person));

export const isOwner = (access?: Access): boolean => access === 'owner';

/** What somebody may do with an account. That of a class is not for its pupils to change. */
export function accessToAccount(person: Person, userAccountId: number): Access | undefined {
  if (isOfAccount(person, userAccountId) && !person.pupil && !isClass(person)) return 'owner';
  return person.account && accountById(person.store, userAccountId) ? 'view' : undefined;
}

import type { Access } from '../src/app/folders/folder-rights.ts';
import {
  type Account,
  accountById,
  isClassAccount,
  type PupilProfile,
} from './samples/accounts.ts';
import type { Store } from './store.ts';

/**
 * The person who sends a request or call. For each kind of record, one function returns what a
 * person may do with it, and every action that reads or changes such a record uses that function.
 */
export interface Person {
  store: Store;
  /** Absent for guests. */
  account?: Account;
  /** The pupil who uses a class's account; absent until one has signed in. */
  pupil?: PupilProfile;
  /** Cookie that identifies a guest's browser. */
  guest?: string;
}

/** A person who is signed in. */
export interface SignedInPerson extends Person {
  account: Account;
}

/** Returns the person to whom a record belongs. */
export function ownerOf(store: Store, userAccountId: number, userProfileId = -1): Person {
  const account = accountById(store, userAccountId);
  const pupil = account?.profiles.find((one) => one.userProfileId === userProfileId);
  return { store, account, pupil };
}

/** Returns the pupil's id, or -1 for everybody else, as records store it. */
export const pupilIdOf = ({ pupil }: Person): number => pupil?.userProfileId ?? -1;

/** Whether pupils share the account. */
export const isClass = ({ account }: Person): boolean => !!account && isClassAccount(account);

/** Whether the person is a pupil, or uses a class's account before a pupil has signed in. */
export const isPupil = (person: Person): boolean => !!person.pupil || isClass(person);

/** Whether a pupil must sign in before this class's account can be used. */
export const isPupilMissing = (person: Person): boolean => isClass(person) && !person.pupil;

export const isStaff = ({ account }: Person): boolean => account?.user['adminAccess'] === true;
export const isChief = ({ account }: Person): boolean => account?.user['superAdmin'] === true;

/** Whether something belongs to the account, whichever pupil made it. */
export const isOfAccount = ({ account }: Person, userAccountId: unknown): boolean =>
  !!account && account.user.userAccountId === userAccountId;

/**
 * Whether something belongs to the person. Pupils own what they made themselves; a teacher owns
 * everything in the account.
 */
export const owns = (person: Person, userAccountId: unknown, userProfileId = -1): boolean =>
  isOfAccount(person, userAccountId) && (!isPupil(person) || userProfileId === pupilIdOf(person));

/** Whether something belongs to another pupil of the person's class. */
export const isClassmates = (person: Person, ownerId: unknown, pupilId?: number): boolean =>
  isOfAccount(person, ownerId) && !owns(person, ownerId, pupilId);

/** Whether the person did something themselves, not somebody else who uses the same account. */
export const isBy = (person: Person, userAccountId: unknown, userProfileId = -1): boolean =>
  isOfAccount(person, userAccountId) && userProfileId === pupilIdOf(person);

export const isOwner = (access?: Access): boolean => access === 'owner';

/** Returns the person's rights on an account. Pupils can't change their class's account. */
export function accessToAccount(person: Person, userAccountId: number): Access | undefined {
  if (isOfAccount(person, userAccountId) && !isPupil(person)) return 'owner';
  return person.account && accountById(person.store, userAccountId) ? 'view' : undefined;
}

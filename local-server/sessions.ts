import { randomUUID } from 'node:crypto';
import { folderFor, folderRecord } from './folders/folder-tree.ts';
import { ownerOf, type Person } from './person.ts';
import { type Account, accountById, membersOf, type PupilProfile } from './samples/accounts.ts';
import { collection, drop, type Store } from './store.ts';

const DAY = 86_400_000;

export interface Session {
  id: string;
  userAccountId: number;
  /** `userProfileId` of the pupil who uses a shared account. */
  pupilId?: number;
}

export const sessions = collection<Session>('sessions', () => [], 'userAccountId');

export function openSession(store: Store, account: Account): Session {
  const session = {
    id: randomUUID().replaceAll('-', '').toUpperCase(),
    userAccountId: account.user.userAccountId,
  };
  sessions(store).push(session);
  account.logins = [...(account.logins ?? []), Date.now()].slice(-1000);
  return session;
}

export function findSession(store: Store, id: string | undefined): Session | undefined {
  return id ? sessions(store).find((session) => session.id === id) : undefined;
}

interface House {
  live: { hangUp(sessionId: string): void; drop(userAccountId: number): void };
  store: Store;
}

/** Ends a session and its live connections. */
export function signOut({ live, store }: House, sessionId: string | undefined): void {
  if (!sessionId) return;
  drop(sessions(store), ({ id }) => id === sessionId);
  live.hangUp(sessionId);
}

/**
 * Ends all other sessions of an account and its live connections, and replaces its secret for live
 * calls. Used when the password changes or the account is deleted. The remaining session reconnects
 * by itself.
 */
export function signOutOthers({ live, store }: House, { user }: Account, sessionId?: string): void {
  const { userAccountId } = user;
  drop(sessions(store), (one) => one.userAccountId === userAccountId && one.id !== sessionId);
  user.uniqueIdentifier = randomUUID();
  live.drop(userAccountId);
}

/**
 * Returns the current session, by the cookie or, if that one is unknown, by the id in the address.
 */
export const signedIn = (store: Store, ids: (string | undefined)[]): Session | undefined =>
  ids
    .map((id) => findSession(store, id))
    .find((session) => session && accountById(store, session.userAccountId));

/**
 * Returns the person who currently uses a session. In a class's account, one pupil may follow
 * another.
 */
export const personIn = (store: Store, session?: Omit<Session, 'id'>): Person =>
  session ? ownerOf(store, session.userAccountId, session.pupilId) : { store };

/** Returns a pupil's profile without the pass phrase. */
export function pupilRecord({ phrase: _phrase, ...record }: PupilProfile): object {
  return record;
}

/** Returns the signed-in user in the form that the app reads. */
export function userRecord(person: Person, account: Account, sessionId: string) {
  const { pupil, store } = person;
  const { password, user } = account;
  const memberDays = Math.floor((Date.now() - Number(user['madeDateTimestamp'])) / DAY);
  return {
    user: { ...user, password, memberDays },
    usi: { userSportInterests: account.sports },
    ...(pupil && { userProfile: pupilRecord(pupil) }),
    voucherGroups: account.groups.map((group) => {
      const folder = folderFor(person, group.sessionFolderId);
      const usedCount = membersOf(store, group.voucherId).length;
      return { ...group, usedCount, folders: folder ? [folderRecord(store, folder, account)] : [] };
    }),
    watchedThreads: account.watchedThreads,
    notificationSummary: account.notificationSummary,
    pushTokens: account.pushTokens,
    kvJSession: sessionId,
    versionNumIOS: '1.0.0',
    androidVersionNum: '1.0.0',
  };
}

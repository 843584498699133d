import { randomUUID } from 'node:crypto';
import { folderById, folderRecord } from './folders/folder-tree.ts';
import { ownerOf, type Person } from './person.ts';
import { type Account, accountById, type PupilProfile } from './samples/accounts.ts';
import { collection, drop, type Store } from './store.ts';

export interface Session {
  id: string;
  userAccountId: number;
  /** The pupil who works in a shared school account, by `userProfileId`. */
  pupilId?: number;
}

export const sessions = collection<Session>('sessions', () => [], 'userAccountId');

export function openSession(store: Store, account: Account): Session {
  const session = {
    id: randomUUID().replaceAll('-', '').toUpperCase(),
    userAccountId: account.user.userAccountId,
  };
  sessions(store).push(session);
  return session;
}

export function findSession(store: Store, id: string | undefined): Session | undefined {
  return id ? sessions(store).find((session) => session.id === id) : undefined;
}

interface House {
  live: { hangUp(sessionId: string): void; drop(userAccountId: number): void };
  store: Store;
}

/** Somebody signs out: what the session had opened ends with it. */
export function signOut({ live, store }: House, sessionId: string | undefined): void {
  if (!sessionId) return;
  drop(sessions(store), ({ id }) => id === sessionId);
  live.hangUp(sessionId);
}

/**
 * Whoever else was signed in to an account is no longer, nor speaks for it: with a new password, or when
 * it is deleted. The connection of the one session that stays comes back by itself.
 */
export function signOutOthers({ live, store }: House, { user }: Account, sessionId?: string): void {
  const { userAccountId } = user;
  drop(sessions(store), (one) => one.userAccountId === userAccountId && one.id !== sessionId);
  user.uniqueIdentifier = randomUUID();
  live.drop(userAccountId);
}

/** The session of who is signed in, by the cookie or, when that one is unknown, the id in the address. */
export const signedIn = (store: Store, ids: (string | undefined)[]): Session | undefined =>
  ids
    .map((id) => findSession(store, id))
    .find((session) => session && accountById(store, session.userAccountId));

/** Who works in a session by now: a class's is that of one pupil after the other. */
export const personIn = (store: Store, session?: Omit<Session, 'id'>): Person =>
  session ? ownerOf(store, session.userAccountId, session.pupilId) : { store };

/** A pupil's profile as the app gets it, without the phrase. */
export function pupilRecord({ phrase: _phrase, ...record }: PupilProfile): object {
  return record;
}

/** The signed-in person as the main server describes them to the app. */
export function userRecord({ pupil, store }: Person, account: Account, sessionId: string) {
  return {
    user: { ...account.user, password: account.password },
    usi: { userSportInterests: account.sports },
    ...(pupil && { userProfile: pupilRecord(pupil) }),
    voucherGroups: account.groups.map((group) => {
      const folder = folderById(store, group.sessionFolderId);
      return { ...group, folders: folder ? [folderRecord(store, folder, account)] : [] };
    }),
    watchedThreads: account.watchedThreads,
    notificationSummary: account.notificationSummary,
    pushTokens: account.pushTokens,
    kvJSession: sessionId,
    versionNumIOS: '1.0.0',
    androidVersionNum: '1.0.0',
  };
}

import { randomUUID } from 'node:crypto';
import type { ActionRequest } from './action.ts';
import { folderById, folderRecord } from './folders/folder-tree.ts';
import { accountById, type Account, type PupilProfile } from './samples/accounts.ts';
import { collection, type Store } from './store.ts';

export interface Session {
  id: string;
  userAccountId: number;
  lastUsed: number;
  /** The pupil who works in a shared school account, by `userProfileId`. */
  pupilId?: number;
}

export const sessions = collection<Session>('sessions', () => [], 'userAccountId');

export function openSession(store: Store, account: Account): Session {
  const session = {
    id: randomUUID().replaceAll('-', '').toUpperCase(),
    userAccountId: account.user.userAccountId,
    lastUsed: Date.now(),
  };
  sessions(store).push(session);
  return session;
}

export function findSession(store: Store, id: string | undefined): Session | undefined {
  return id ? sessions(store).find((session) => session.id === id) : undefined;
}

export function closeSessions(store: Store, fits: (session: Session) => boolean): void {
  const list = sessions(store);
  list.splice(0, list.length, ...list.filter((session) => !fits(session)));
}

type House = Pick<ActionRequest, 'live' | 'store'>;

/** Somebody signs out: what the session had opened ends with it. */
export function signOut({ live, store }: House, sessionId: string | undefined): void {
  if (!sessionId) return;
  closeSessions(store, ({ id }) => id === sessionId);
  live.hangUp(sessionId);
}

/**
 * Whoever else was signed in to an account is no longer, nor speaks for it: with a new password, or when
 * it is deleted. The connection of the one session that stays comes back by itself.
 */
export function signOutOthers({ live, store }: House, { user }: Account, sessionId?: string): void {
  const { userAccountId } = user;
  closeSessions(store, (one) => one.userAccountId === userAccountId && one.id !== sessionId);
  user.uniqueIdentifier = randomUUID();
  live.drop(userAccountId);
}

/** Who is signed in, by the cookie or, when that one is unknown, the id in the address. */
export function signedIn(
  store: Store,
  ids: (string | undefined)[],
): { session: Session; account: Account; isClassAlone: boolean } | undefined {
  for (const id of ids) {
    const session = findSession(store, id);
    const account = session && accountById(store, session.userAccountId);
    if (account) {
      session.lastUsed = Date.now();
      const isClass = account.user['isStudentUser'] === true && !isTeacher(account);
      return { session, account, isClassAlone: isClass && !pupilOf(account, session) };
    }
  }
  return undefined;
}

/** The pupil who has signed in to a shared school account. */
export function pupilOf(account: Account, session?: Session): PupilProfile | undefined {
  return account.profiles.find(({ userProfileId }) => userProfileId === session?.pupilId);
}

/** Looks after the group of a class's account, and so after its pupils. */
export const isTeacher = ({ groups }: Account) => groups.some(({ voucherAdmin }) => voucherAdmin);

/** A pupil's profile as the app gets it, without the phrase. */
export function pupilRecord({ phrase: _phrase, ...record }: PupilProfile): object {
  return record;
}

/** The signed-in person as the main server describes them to the app. */
export function userRecord(
  store: Store,
  account: Account,
  session: Session,
): Record<string, unknown> {
  const pupil = pupilOf(account, session);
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
    kvJSession: session.id,
    versionNumIOS: '1.0.0',
    androidVersionNum: '1.0.0',
  };
}

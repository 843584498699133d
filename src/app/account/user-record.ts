import { filter, type MonoTypeOperatorFunction, pipe, take } from 'rxjs';
import { dropNulls, parseBooleans } from '../core/json-parser.service';
import { readJson } from '../core/read-json';
import type { UserAccount, UserDetails } from './user-details';

/** The fields of an account that are numbers or booleans; all others are texts. */
const NUMBERS: (keyof UserAccount)[] = [
  'userAccountId',
  'facebookUserId',
  'psfId',
  'userLogBeanId',
  'lastSportId',
  'madeDateTimestamp',
  'memberDays',
  'timezoneOffset',
  'roleId',
];
const BOOLEANS: (keyof UserAccount)[] = [
  'adminAccess',
  'superAdmin',
  'isStudentUser',
  'hasProfileImage',
  'unsubscribed',
];

/**
 * Returns the record in a reply about the signed-in user, if there is one. Contact details stay as
 * the server sent them: a post code keeps its leading zero, an empty address line stays empty.
 */
export function parseUserRecord(body: unknown): UserDetails | undefined {
  const record = typeof body === 'string' ? parseText(body) : body;
  if (!record || typeof record !== 'object') return undefined;
  dropNulls(record);
  const { user } = record as { user?: Record<string, unknown> };
  if (user) {
    for (const name of NUMBERS) if (name in user) user[name] = toNumber(user[name]);
    for (const name of BOOLEANS)
      if (name in user) user[name] = user[name] === true || user[name] === 'true';
    parseBooleans(user['profileStatus']);
  }
  return record as UserDetails;
}

function parseText(text: string): unknown {
  return text.includes('{') && text.includes('}') ? readJson(text) : undefined;
}

function toNumber(value: unknown): unknown {
  const number = Number(value);
  return Number.isNaN(number) ? value : number;
}

/**
 * Returns a key for the account and, in a shared one, the pupil; empty when signed out, and until
 * the pupil of a class is known.
 */
export function ownerOf(record: UserDetails): string {
  const { user, userProfile } = record;
  if (!user || isPupilMissing(record)) return '';
  return `${user.userAccountId} ${userProfile?.userProfileId ?? ''}`;
}

/**
 * Emits the first record of a signed-in user; in a class, the first one with a pupil. That is enough,
 * because the page reloads before anybody else uses it.
 */
export const firstSignedInUser = (): MonoTypeOperatorFunction<UserDetails> =>
  pipe(
    filter((record) => !!ownerOf(record)),
    take(1),
  );

/**
 * Returns whether the signed-in user made the plan or item. The pupils of a class share its account,
 * but not their records. Some lists hold ids as text.
 */
export function isOwn(
  { authorId, userProfileId }: { authorId?: number; userProfileId?: number },
  signedIn: UserDetails,
): boolean {
  const { user, userProfile } = signedIn;
  if (!(Number(authorId) > 0) || Number(authorId) !== Number(user?.userAccountId)) return false;
  return userProfile
    ? Number(userProfileId) === userProfile.userProfileId
    : !asksForPupil(signedIn);
}

/** Whether somebody else made the plan, item or folder. False if the record names no author. */
export const isOthers = (record: Parameters<typeof isOwn>[0], signedIn: UserDetails): boolean =>
  Number(record.authorId) > 0 && !isOwn(record, signedIn);

/**
 * Whether the user has to choose a pupil first: in a shared school account, except for the group's
 * admin.
 */
export function asksForPupil({ user, voucherGroups }: UserDetails): boolean {
  return !!user?.isStudentUser && !voucherGroups?.some((group) => group.voucherAdmin === true);
}

/** Whether a class uses the app, but no pupil has signed in yet. */
export const isPupilMissing = (record: UserDetails): boolean =>
  asksForPupil(record) && !record.userProfile;

/** Whether a pupil uses the app, or has yet to say which one. False for the teacher of a class. */
export const isPupil = (record: UserDetails): boolean =>
  asksForPupil(record) || pupilIdOf(record) !== undefined;

/** Returns the id of the pupil who uses a class's account; undefined for everybody else. */
export const pupilIdOf = ({ user, userProfile }: UserDetails): number | undefined =>
  user?.isStudentUser ? userProfile?.userProfileId : undefined;

/**
 * Returns the sport to use if nothing else names one: the user's last one, unless they have removed
 * it since, or else their first.
 */
export function sportToBeginWith({ user, usi }: UserDetails): number {
  const last = Number(user?.lastSportId);
  const own = (usi?.userSportInterests ?? []).map(({ sportCodeId }) => Number(sportCodeId));
  return last > 0 && (!own.length || own.includes(last)) ? last : (own[0] ?? 0);
}

export function isSameUser(known: string | undefined, typed: string | undefined): boolean {
  return !!known && String(known).toLowerCase() === typed?.trim().toLowerCase();
}

/**
 * Whether a remembered login may renew the session of the user on the screen. It may be another
 * user's, whom the older site has replaced.
 */
export function mayRenew(login: { userName?: string }, { user }: UserDetails): boolean {
  return !user || isSameUser(user.userName, login.userName);
}

/** Adds the password that some replies leave out; signing in again silently needs it. */
export function keepPassword({ user }: UserDetails, password: string | undefined): void {
  if (user && password && !user.password) user.password = password;
}

/** Returns the list with only the first entry for each key. */
export function uniqueBy<T>(list: T[], key: (entry: T) => unknown): T[] {
  const seen = new Set<unknown>();
  return list.filter((entry) => !seen.has(key(entry)) && seen.add(key(entry)));
}

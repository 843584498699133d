import { readJson } from '../core/read-json';
import { parseBooleans } from '../core/json-parser.service';
import type { UserAccount, UserDetails } from './user-details';

/** The members of the account part that stand for numbers and truths; all others are texts. */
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
const TRUTHS: (keyof UserAccount)[] = [
  'adminAccess',
  'superAdmin',
  'isStudentUser',
  'hasProfileImage',
  'unsubscribed',
];

/**
 * The record that a signed-in-user reply holds, if any. Contact details stay as the server sent
 * them: a post code keeps its leading zero, an empty address line stays empty.
 */
export function parseUserRecord(body: unknown): UserDetails | undefined {
  const record = typeof body === 'string' ? parseText(body) : body;
  if (!record || typeof record !== 'object') return undefined;
  const { user } = record as { user?: Record<string, unknown> };
  if (user) {
    for (const name of NUMBERS) if (name in user) user[name] = toNumber(user[name]);
    for (const name of TRUTHS)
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

/** Tells people apart, the account and the pupil in a shared one; empty for nobody. */
export function ownerOf({ user, userProfile }: UserDetails): string {
  return user ? `${user.userAccountId} ${userProfile?.userProfileId ?? ''}` : '';
}

/** In a shared school account the pupil says who is there; who looks after the group need not. */
export function asksForPupil({ user, voucherGroups }: UserDetails): boolean {
  return !!user?.isStudentUser && !voucherGroups?.some((group) => group.voucherAdmin === true);
}

/** Where nothing else names a sport: the one that the user had last, or else their first. */
export function sportToBeginWith({ user, usi }: UserDetails): number {
  const last = Number(user?.lastSportId);
  return last > 0 ? last : (usi?.userSportInterests?.[0]?.sportCodeId ?? 0);
}

/** The silent re-login takes the password from the record, which some replies leave out. */
export function keepPassword({ user }: UserDetails, password: string | undefined): void {
  if (user && password && !user.password) user.password = password;
}

/** The list with the first entry of every key. */
export function uniqueBy<T>(list: T[], key: (entry: T) => unknown): T[] {
  const seen = new Set<unknown>();
  return list.filter((entry) => !seen.has(key(entry)) && seen.add(key(entry)));
}

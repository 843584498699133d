import type { UserAccount } from './user-details';

/** The older web site signs the user in from this cookie; it never holds a password. */
const NAME = 'kestrovaDrills';
const DAYS = 60;

export function hasOlderSiteCookie(): boolean {
  return document.cookie.split('; ').some((cookie) => cookie.startsWith(`${NAME}=`));
}

export function writeOlderSiteCookie({ userAccountId, uniqueIdentifier }: UserAccount): void {
  const value = { userName: String(userAccountId), uuid: uniqueIdentifier, autoLogin: true };
  const expires = new Date();
  expires.setDate(expires.getDate() + DAYS);
  document.cookie = `${NAME}=${JSON.stringify(value)}; path=/; expires=${expires.toUTCString()}`;
}

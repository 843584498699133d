import type { UserAccount } from './user-details';

/** Cookie with which the older web site signs the user in. It never holds a password. */
const NAME = 'kestrovaDrills';
const DAYS = 60;

export function hasOlderSiteCookie(): boolean {
  return document.cookie.split('; ').some((cookie) => cookie.startsWith(`${NAME}=`));
}

export function writeOlderSiteCookie({ userAccountId, uniqueIdentifier }: UserAccount): void {
  const value = { userName: String(userAccountId), uuid: uniqueIdentifier, autoLogin: true };
  const expires = new Date();
  expires.setDate(expires.getDate() + DAYS);
  write(JSON.stringify(value), expires);
}

/** Deletes the cookie, so that the older site doesn't let the browser's next user in. */
export function dropOlderSiteCookie(): void {
  write('', new Date(0));
}

function write(value: string, expires: Date): void {
  const isSecure = location.protocol === 'https:' ? '; Secure' : '';
  const rules = `path=/; expires=${expires.toUTCString()}; SameSite=Lax${isSecure}`;
  document.cookie = `${NAME}=${value}; ${rules}`;
}

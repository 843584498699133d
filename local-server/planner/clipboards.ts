import type { SignedInPerson, Person } from '../person.ts';

/** Returns the ids of all clipboards of an account. Each pupil of a class has one. */
export const clipboardsOf = ({ account }: Person): number[] =>
  account
    ? [account.user['clipboardId'], ...account.profiles.map((one) => one.clipboardId)].map(Number)
    : [];

export const ownClipboard = ({ account, pupil }: SignedInPerson): number =>
  Number(pupil ? pupil.clipboardId : account.user['clipboardId']);

/** Sets the user's clipboard; 0 removes it. */
export function setClipboard({ account, pupil }: SignedInPerson, id: number): void {
  if (pupil) pupil.clipboardId = id;
  else account.user['clipboardId'] = String(id);
}

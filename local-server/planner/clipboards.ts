import type { Member, Person } from '../person.ts';

/** The plans that are somebody's clipboard in this account: each pupil of a class has one. */
export const clipboardsOf = ({ account }: Person): number[] =>
  account
    ? [account.user['clipboardId'], ...account.profiles.map((one) => one.clipboardId)].map(Number)
    : [];

export const ownClipboard = ({ account, pupil }: Member): number =>
  Number(pupil ? pupil.clipboardId : account.user['clipboardId']);

/** 0 for none. */
export function setClipboard({ account, pupil }: Member, id: number): void {
  if (pupil) pupil.clipboardId = id;
  else account.user['clipboardId'] = String(id);
}

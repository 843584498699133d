import type { UserActionEntry } from '../../account/user-action.service';

/** How long nobody is asked again, counted from the last time that somebody was; ms. */
const PAUSE = 432_000_000;

export const isRatingDue = (asked: UserActionEntry | undefined, now: number): boolean =>
  !asked || asked.latestDate < now - PAUSE;

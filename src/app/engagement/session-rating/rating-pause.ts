import type { UserActionEntry } from '../../account/user-action.service';

/** Minimum time between two requests for ratings (5 days, in ms). */
const PAUSE = 432_000_000;

export const isRatingDue = (asked: UserActionEntry | undefined, now: number): boolean =>
  !asked || asked.latestDate < now - PAUSE;

import type { ActionMap } from '../../account/user-action.service';
import type { UserDetails } from '../../account/user-details';

/**
 * How to advertise the phone app next: first with a dialog, later with a banner that comes back.
 */
export type AdvertPlan = 'dialog' | 'dialog at the third page' | 'banner';

const DAY = 86_400_000;
/** Minimum time between an advert and the next banner, in narrow and wide windows. */
const PAUSE = { narrow: DAY, wide: 14 * DAY };

/**
 * Whether to advertise the phone app. Not to pupils, to users who already have it, or on a user's
 * first day.
 */
export function mayBeInvited({ notificationSummary: used, user }: UserDetails): boolean {
  const hasApp = !!used?.androidAppLogin || !!used?.iphoneAppLogin;
  return Number(user?.memberDays) > 0 && !user?.isStudentUser && !hasApp;
}

export function advertPlan(
  actions: ActionMap,
  now: number,
  width: 'narrow' | 'wide',
): AdvertPlan | undefined {
  if (Object.hasOwn(actions, 'neverShowAppAdvert')) return undefined;
  if (!Object.hasOwn(actions, 'shownAppAdvert')) {
    return width === 'narrow' ? 'dialog' : 'dialog at the third page';
  }
  return actions['shownAppAdvert'].latestDate < now - PAUSE[width] ? 'banner' : undefined;
}

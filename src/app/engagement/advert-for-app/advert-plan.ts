import type { ActionMap } from '../../account/user-action.service';
import type { UserDetails } from '../../account/user-details';

/** How the phone app is advertised next: by a dialog, later by a banner that comes back. */
export type AdvertPlan = 'dialog' | 'dialog at the third page' | 'banner';

const DAY = 86_400_000;
/** How long the banner rests after the last advert, in narrow and in wide windows. */
const PAUSE = { narrow: DAY, wide: 14 * DAY };

/** Only coaches who have never used the app on a phone are told about it, and not on their first day. */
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

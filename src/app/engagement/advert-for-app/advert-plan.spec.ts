/*
 * Checks the two functions that decide about app adverts: who may be invited, and which advert is
 * due for the recorded actions, the time and the window's width. The first tables test single
 * moments. The last test feeds every advert shown back into the record and so plays through many
 * days.
 */
import { expect, it } from 'vitest';
import type { ActionMap } from '../../account/user-action.service';
import type { UserDetails } from '../../account/user-details';
import { advertPlan, mayBeInvited } from './advert-plan';

const HOUR = 3_600_000;
const NOW = Date.UTC(2026, 4, 20, 12);

it.each([
  ['a coach', {}, true],
  ['a coach on the first day', { user: { memberDays: 0 } }, false],
  ['a pupil', { user: { memberDays: 40, isStudentUser: true } }, false],
  ['a user of the Android app', { notificationSummary: { androidAppLogin: true } }, false],
  ['a user of the iPhone app', { notificationSummary: { iphoneAppLogin: true } }, false],
])('advertises the phone app to %s: %j', (_who, record, isInvited) => {
  // The spread replaces the whole `user` object instead of merging it, so a row with its own
  // `user` must repeat `memberDays`. The other rows keep the 40 days.
  const user = { user: { memberDays: 40 }, ...record } as UserDetails;
  expect(mayBeInvited(user)).toBe(isInvited);
});

it.each<['narrow' | 'wide', Record<string, number>, string | undefined]>([
  ['narrow', {}, 'dialog'],
  ['wide', {}, 'dialog at the third page'],
  ['narrow', { shownAppAdvert: 23 }, undefined],
  ['narrow', { shownAppAdvert: 25 }, 'banner'],
  ['wide', { shownAppAdvert: 13 * 24 }, undefined],
  ['wide', { shownAppAdvert: 15 * 24 }, 'banner'],
  ['narrow', { shownAppAdvert: 25, neverShowAppAdvert: 25 }, undefined],
  ['wide', { neverShowAppAdvert: 999 }, undefined],
])('in a %s window, after %j (hours ago), shows: %s', (width, ago, plan) => {
  // Turns ages in hours into timestamps. The rows lie on both sides of the pause: 23 and 25 hours
  // around one day, 13 and 15 days around fourteen.
  const entries = Object.entries(ago).map(([name, hours]) => [
    name,
    { action: { count: 1 }, latestDate: NOW - hours * HOUR },
  ]);
  expect(advertPlan(Object.fromEntries(entries), NOW, width)).toBe(plan);
});

it.each([
  ['narrow', 'dialog 1, banner 3, banner 5, banner 7, banner 9, banner 11'],
  ['wide', 'dialog at the third page 1, banner 16, banner 31'],
] as const)('comes back to who opens the app daily in a %s window: %s', (width, course) => {
  const actions: ActionMap = {};
  const shown: string[] = [];
  for (let day = 1; day <= (width === 'narrow' ? 12 : 40); day++) {
    const now = NOW + day * 24 * HOUR;
    const plan = advertPlan(actions, now, width);
    if (!plan) continue;
    shown.push(`${plan} ${day}`);
    // Restarts the pause. It must be exceeded, not just reached: after the dialog on day 1, day 2
    // is exactly 24 hours later and shows nothing, so the banner comes on day 3. In a wide window,
    // day 15 is still too early and day 16 is not.
    actions['shownAppAdvert'] = { action: { count: shown.length }, latestDate: now };
  }
  expect(shown.join(', ')).toBe(course);
});

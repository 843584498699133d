/*
 * Runs the real duties after a sign-in against fakes and checks what they do and in which order.
 * Most fakes write to one shared log, while dialogs, sports and engagement are mocks whose calls
 * are counted. Each test signs a user in through signIn(), which publishes a record on the stream
 * that the started service is waiting for. The last test checks registrationWeek() alone.
 */
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { SignInService } from '../account/sign-in.service';
import { UserAccountService } from '../account/user-account.service';
import { UserActionService } from '../account/user-action.service';
import type { UserAccount, UserDetails } from '../account/user-details';
import { AnalyticsService } from '../core/analytics.service';
import { FirstPageService } from '../core/first-page.service';
import { KeepAliveService } from '../core/keep-alive.service';
import { EngagementDuties } from '../engagement/engagement-duties.service';
import { OnboardingSlidesService } from '../engagement/onboarding-slides.service';
import { PushNotificationService } from '../notifications/push-notification.service';
import { OverlayService } from '../ui/modal/overlay.service';
import { PostLoginDutiesService } from './post-login-duties.service';
import { registrationWeek } from './registration-week';

const done: string[] = [];
const push = vi.fn(async () => undefined);
const openDialog = vi.fn(async (_dialog: { cssClass: string }) => ({ data: { updated: true } }));
const comesTo = vi.fn(async (_sportCodeId: number) => undefined);
const engagement = { signedIn: vi.fn(), comesToSport: vi.fn() };
const getUserProperties = vi.fn(async () => true);
/**
 * Whether the registration was recorded earlier. The fake recordOnce() then returns false and logs
 * nothing.
 */
let known: boolean;
let loggedInUser: BehaviorSubject<UserDetails>;
let currentSport: BehaviorSubject<{ sportCodeId?: number; sportName?: string }>;

beforeEach(() => {
  // Emptied in place, because the fakes keep writing to this same array.
  done.length = 0;
  // Forgets the calls of the previous test but keeps the implementations, such as the dialog's
  // answer.
  vi.clearAllMocks();
  known = true;
  loggedInUser = new BehaviorSubject<UserDetails>({});
  currentSport = new BehaviorSubject({});
  const analytics = {
    logEvent: (name: string) => done.push(name),
    setCustomDimension: (index: number, value: string) => done.push(`${index} ${value}`),
  };
  const actions = {
    // push() returns the new length, which is at least 1, so a first recording gives true.
    recordOnce: async (name: string) => !known && !!done.push(`recorded ${name}`),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: AnalyticsService, useValue: analytics },
      { provide: FirstPageService, useValue: { whole: Promise.resolve() } },
      { provide: KeepAliveService, useValue: { setUpTimeAjaxTimeOut: () => done.push('alive') } },
      { provide: PushNotificationService, useValue: { askForPermission: push } },
      { provide: OverlayService, useValue: { open: openDialog } },
      { provide: OnboardingSlidesService, useValue: { comesTo } },
      { provide: EngagementDuties, useValue: engagement },
      {
        provide: UserAccountService,
        useValue: {
          loggedInUser,
          // Read at each call, so the duties see the record that was published last.
          currentUser: () => loggedInUser.value,
          sportService: { currentSport },
        },
      },
      { provide: SignInService, useValue: { getUserProperties } },
      { provide: UserActionService, useValue: actions },
    ],
  });
  // The stream still holds a record without a user, so the duties wait until signIn() publishes
  // one.
  TestBed.inject(PostLoginDutiesService).start();
});

async function signIn(user: Partial<UserAccount>): Promise<string[]> {
  done.length = 0;
  // The user already has a sport, so the service doesn't load the account to ask for one. Calls of
  // getUserProperties() can then only come from the question for an address.
  const record = {
    user: { userAccountId: 7, userName: 'a', memberDays: 40, ...user },
    usi: { userSportInterests: [{ interestId: 1, sportCodeId: 1001, sportName: 'Hockey' }] },
  };
  loggedInUser.next(record);
  await expect.poll(() => done).toContain('alive');
  // A timer runs after the pending promise callbacks, so the duties that follow 'alive' have
  // written to the log by then.
  await new Promise((resolve) => setTimeout(resolve));
  // The same record once more must not start the duties again.
  loggedInUser.next(record);
  return [...done];
}

it("runs all tasks only once, even if the user's record is published again", async () => {
  // A Wednesday, so day 3 of its week and day 10 of the year: ceil(13 / 7) - 1 is week 1. With 40
  // days of membership only dimension 7 is set.
  const madeDate = '2024-01-10T09:00:00';
  expect(await signIn({ madeDate })).toEqual([
    'alive',
    '3 2024-1',
    '7 true',
    'session_has_started',
  ]);
  expect(push).toHaveBeenCalledTimes(1);
  await expect.poll(() => engagement.signedIn.mock.calls).toHaveLength(1);
});

// A non-empty address without "@" and a network id above 0 are both needed. The dialog's answer
// says "updated", so the account is loaded once per dialog.
it.each([
  ['a network account without an address', { email: 'facebook-7', facebookUserId: 7 }, 1],
  ['a network account with one', { email: 'a@kestrova.test', facebookUserId: 7 }, 0],
  ['another account without one', { email: 'a', facebookUserId: 0 }, 0],
  ['a network account without one', { email: '', facebookUserId: 7 }, 0],
])('asks %s for an e-mail address: %j', async (_, user, times) => {
  await signIn(user);
  expect(openDialog).toHaveBeenCalledTimes(times);
  expect(getUserProperties).toHaveBeenCalledTimes(times);
});

// The registration is recorded before the days are compared, so it is used up after one day as
// well, without an event.
it.each([
  [0, ['recorded nowRegistered', 'has_registered_web']],
  [1, ['recorded nowRegistered']],
])('after %s days, records a new registration as %j', async (memberDays, expected) => {
  known = false;
  expect(await signIn({ memberDays })).toEqual(['alive', 'session_has_started', ...expected]);
});

it('runs the tasks for a sport when a coach chooses one', async () => {
  await signIn({});
  currentSport.next({ sportCodeId: 1001, sportName: 'Hockey' });
  // The first two duties for a sport run synchronously within next(), so their entries are there
  // at once. The others wait for promises and are polled.
  expect(done.slice(-2)).toEqual(['2 Hockey', 'gotSport']);
  await expect.poll(() => comesTo.mock.calls).toEqual([[1001]]);
  await expect
    .poll(() => engagement.comesToSport.mock.calls)
    .toEqual([[loggedInUser.value, expect.any(Number)]]);
});

it('runs no tasks for a sport when a pupil chooses one', async () => {
  await signIn({ isStudentUser: true });
  currentSport.next({ sportCodeId: 1002, sportName: 'Netball' });
  expect(done).not.toContain('gotSport');
});

// The last day of 2023 is a Sunday, day 0 of its week and day 365 of the year: ceil(365 / 7) - 1
// is 52. "soon" gives NaN, which equals no month, so there is no week.
it.each([
  ['2024-01-10T09:00:00', '2024-1'],
  ['2024-01-01T00:00:00', '2024-0'],
  ['2022-01-01', '2022-0'],
  ['2023-12-31T23:00:00', '2023-52'],
  ['soon', undefined],
])('returns the week of %s as %s', (madeDate, week) => {
  expect(registrationWeek(madeDate)).toBe(week);
});

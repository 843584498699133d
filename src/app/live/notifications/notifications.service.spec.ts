/*
 * Drives NotificationsService with a fake clock and a stub API that records each address in
 * `asked`. Signing in or out means pushing a value into `users`. The stub looks at `unread` and
 * `older` when a request is made, so a test changes the next answer by assigning to them before it
 * moves the clock or calls the service.
 */
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, of, throwError } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../../account/user-account.service';
import type { UserDetails } from '../../account/user-details';
import { ApiService } from '../../core/api.service';
import { AnnouncementsService } from './announcements.service';
import type { InteractionNotification, UnviewedReply } from './interaction-notification';
import { NotificationsService } from './notifications.service';

const TWO_MINUTES = 120_000;
const announcements = { warnOfRestart: vi.fn(), showLockOut: vi.fn(), forget: vi.fn() };
/** What the server answers next, as it writes it. */
let unread: string;
let older: number[];
let asked: string[];
let users: BehaviorSubject<UserDetails>;
let service: NotificationsService;
let list: InteractionNotification[] | undefined;

const one = (interactionNotificationId: number, viewedMillis = '') => ({
  interactionNotificationId,
  viewedMillis,
  interactionType: { name: 'rated' },
  contentType: 'Practice',
});
const reply = (...ids: number[]) => JSON.stringify({ notifications: ids.map((id) => one(id)) });
const ids = () => list?.map((entry) => entry.interactionNotificationId);
const signIn = (id: number) =>
  users.next({ user: { userAccountId: id, userName: `coach${id}@kestrova.test` } });
const polls = () => asked.filter((address) => address.includes('UnviewedNotifications.do'));

beforeEach(() => {
  vi.useFakeTimers();
  // The announcement mocks are shared by the tests of this file, so their calls would otherwise
  // add up from one test to the next.
  vi.clearAllMocks();
  [unread, older, asked] = [reply(1, 2), [], []];
  users = new BehaviorSubject<UserDetails>({});
  const getKvText = (path: string, params: string) => {
    asked.push(`${path}?${params}`);
    if (path.includes('ipAddress')) return of(' {"ip": "10.0.0.7"} ');
    if (path.includes('LoadViewed')) {
      return of(JSON.stringify({ notifications: older.map((id) => one(id, '5')) }));
    }
    // An empty `unread` makes the request fail with 500.
    return unread ? of(unread) : throwError(() => 500);
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: { getKvText } },
      { provide: AnnouncementsService, useValue: announcements },
      {
        provide: UserAccountService,
        useValue: { loggedInUser: users, currentUser: () => users.value },
      },
    ],
  });
  service = TestBed.inject(NotificationsService);
});
afterEach(() => vi.useRealTimers());

it('asks every two minutes, however many screens want to know, until a request fails', async () => {
  service.getNotifications();
  // Nobody has signed in yet, so asking for the notifications must not cause a request.
  expect(polls()).toHaveLength(0);
  signIn(7);
  service.getNotifications().subscribe((value) => (list = value));
  service.getNotifications();
  // One millisecond before the interval ends, only the request made after signing in may exist,
  // although getNotifications() was called three times.
  await vi.advanceTimersByTimeAsync(TWO_MINUTES - 1);
  expect(polls()).toHaveLength(1);
  // Unquoted names and single quotes are not valid JSON, yet the service has to read this answer.
  unread = "{notifications: [], restartWarning: '22:15', majorRestart: ''}";
  await vi.advanceTimersByTimeAsync(1);
  expect(ids()).toEqual([]);
  unread = '';
  // Ten more intervals add just one request: one at sign-in, one after two minutes and the failing
  // one make three. The last good list stays.
  await vi.advanceTimersByTimeAsync(10 * TWO_MINUTES);
  expect(polls()).toHaveLength(3);
  expect(ids()).toEqual([]);
  expect(announcements.warnOfRestart.mock.calls).toEqual([['22:15', '']]);
});

it('forgets the notifications of a user who left, and asks for those of the next', async () => {
  signIn(7);
  service.getNotifications().subscribe((value) => (list = value));
  await vi.advanceTimersByTimeAsync(1);
  older = [3];
  await service.getOldData(7);
  users.next({});
  // Signing out gives undefined, which differs from the empty list of a user without
  // notifications.
  expect(list).toBeUndefined();
  unread = reply(9);
  signIn(8);
  await vi.advanceTimersByTimeAsync(1);
  expect(ids()).toEqual([9]);
  await service.getOldData(8);
  // The offset begins at 0 again, although an older entry was already loaded for user 7.
  expect(asked.at(-1)).toContain('uaId=8&offSet=0');
});

it('lists none twice when what was just read comes again with the older ones', async () => {
  signIn(7);
  service.getNotifications().subscribe((value) => (list = value));
  await vi.advanceTimersByTimeAsync(1);
  // The second call repeats an id and the third names one that isn't listed, so just the first may
  // reach the server.
  service.setViewed(one(1));
  service.setViewed(one(1));
  service.setViewed(one(99));
  expect(asked.filter((address) => address.includes('SetViewed'))).toEqual([
    'drills/Interactions/SetViewed.do?inIds[0]=1&dec=none',
  ]);
  older = [1, 3, 4];
  // The result counts the entries of the answer, including the repeated 1, and the next request
  // starts from that offset of 3, while the list itself has four entries.
  expect(await service.getOldData(7)).toBe(3);
  expect(ids()).toEqual([1, 2, 3, 4]);
  await service.getOldData(7);
  expect(asked.at(-1)).toContain('offSet=3');
});

// The capital C in the second case shows that user names are compared exactly. The third case
// matches the address that the stub returns.
it.each([
  [{ lockOutUsers: ['coach7@kestrova.test'] }, 1],
  [{ lockOutUsers: ['Coach7@kestrova.test'], lockOutIPs: [] }, 0],
  [{ lockOutIPs: ['10.0.0.7'] }, 1],
])('locks out whom the server names in %j', async (lists: UnviewedReply, times) => {
  unread = JSON.stringify({ restartWarning: null, ...lists });
  signIn(7);
  service.getNotifications();
  await vi.advanceTimersByTimeAsync(1);
  expect(announcements.showLockOut).toHaveBeenCalledTimes(times);
  expect(announcements.warnOfRestart).not.toHaveBeenCalled();
});

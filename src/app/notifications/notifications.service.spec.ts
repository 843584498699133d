import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, firstValueFrom, type Observable, of, Subject, throwError } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import type { UserDetails } from '../account/user-details';
import { ApiService } from '../core/api.service';
import { queryOf, type Values } from '../core/http/query';
import { isUnread, type UnviewedReply } from '../item/notification/interaction-notification';
import { AnnouncementsService } from './announcements.service';
import { NotificationsService } from './notifications.service';

const user = (id: number): UserDetails => ({ user: { userAccountId: id, userName: `u${id}` } });
const notifications = (...ids: number[]) =>
  ids.map((interactionNotificationId) => ({
    interactionNotificationId,
    interactionType: { name: 'rated' },
    contentType: 'Practice',
    viewedMillis: '',
  }));

let loggedInUser: BehaviorSubject<UserDetails>;
let unviewed: UnviewedReply | undefined;
let older: number[][];
/** Reply to the news that a notification was read. */
let viewed: Observable<string>;
const asked: string[] = [];
const announced: string[] = [];
let service: NotificationsService;

function getKvText(path: string, params: Values) {
  const action = path.split('/').at(-1) ?? '';
  asked.push(`${action} ${queryOf(params).replace('&dec=none', '')}`);
  if (action === 'SetViewed.do') return viewed;
  if (action === 'ipAddress.jsp') return of('{"ip": "10.0.0.7"}');
  if (action.startsWith('Unviewed')) {
    return unviewed ? of(JSON.stringify(unviewed)) : throwError(() => 500);
  }
  return of(JSON.stringify({ notifications: notifications(...(older.shift() ?? [])) }));
}
const polls = () => asked.filter((one) => one.startsWith('Unviewed'));
const current = async () =>
  (await firstValueFrom(service.getNotifications()))?.map((one) => one.interactionNotificationId);

beforeEach(() => {
  vi.useFakeTimers();
  asked.length = announced.length = 0;
  [unviewed, older, viewed] = [{ notifications: notifications(1, 2) }, [], of('success')];
  loggedInUser = new BehaviorSubject(user(7));
  const announcements = {
    warnOfRestart: (time: string) => announced.push(time),
    showLockOut: () => announced.push('locked'),
  };
  const account = { loggedInUser, currentUser: () => loggedInUser.value };
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: { getKvText } },
      { provide: UserAccountService, useValue: account },
      { provide: AnnouncementsService, useValue: announcements },
    ],
  });
  service = TestBed.inject(NotificationsService);
});

afterEach(() => void vi.useRealTimers());

it('sends one request for all subscribers, and another one two minutes after each reply', async () => {
  service.getNotifications();
  service.getNotifications();
  await vi.advanceTimersByTimeAsync(119_999);
  expect(polls()).toEqual(['UnviewedNotifications.do uaId=7']);
  unviewed = undefined;
  await vi.advanceTimersByTimeAsync(240_000);
  expect(polls()).toHaveLength(3);
  expect(await current()).toEqual([1, 2]);
});

it('keeps read and older notifications in the list when new ones arrive', async () => {
  service.getNotifications();
  await vi.advanceTimersByTimeAsync(0);
  older = [[11, 12]];
  await service.getOldData(7);
  service.setViewed(notifications(1)[0]);
  // The second one was read on another device.
  unviewed = { notifications: notifications(3) };
  await vi.advanceTimersByTimeAsync(120_000);
  expect(await current()).toEqual([3, 1, 2, 11, 12]);
  // A reply without a list says nothing about new ones.
  unviewed = {};
  await vi.advanceTimersByTimeAsync(120_000);
  const list = await firstValueFrom(service.getNotifications());
  expect(list?.filter(isUnread)).toHaveLength(1);
});

it('lists a notification once if it was just read and comes again with the older ones', async () => {
  service.getNotifications();
  await vi.advanceTimersByTimeAsync(0);
  service.setViewed(notifications(2)[0]);
  service.setViewed(notifications(2)[0]);
  service.setViewed(notifications(77)[0]);
  expect(asked.filter((one) => one.startsWith('SetViewed'))).toEqual(['SetViewed.do inIds[0]=2']);
  older = [[2, 11, 12], [13]];
  expect(await service.getOldData(7)).toBe(3);
  expect(await service.getOldData(7)).toBe(1);
  expect(await current()).toEqual([1, 2, 11, 12, 13]);
  expect(asked.at(-1)).toContain('offSet=3');
  older = [[11, 12], [14]];
  await service.getOldData(7);
  expect(await current()).toEqual([1, 2, 11, 12, 13, 14]);
});

it('a read notification stays read and is reported again if the server did not learn of it', async () => {
  const unread = async () => (await firstValueFrom(service.getNotifications()))?.filter(isUnread);
  service.getNotifications();
  await vi.advanceTimersByTimeAsync(0);
  viewed = throwError(() => 0);
  service.setViewed(notifications(1)[0]);
  await vi.advanceTimersByTimeAsync(120_000);
  expect([await current(), (await unread())?.length]).toEqual([[2, 1], 1]);
  expect(asked.filter((one) => one.startsWith('SetViewed'))).toHaveLength(2);
  // Somebody else has rated the same drill.
  const [first, second] = notifications(1, 2);
  unviewed = { notifications: [{ ...first, lastInteractionMillis: 5 }, second] };
  await vi.advanceTimersByTimeAsync(120_000);
  expect(await unread()).toHaveLength(2);
});

it('reports few notifications at once as read, and goes on if one fails', async () => {
  const sent = () => asked.splice(0).filter((one) => one.startsWith('SetViewed'));
  const ids = Array.from({ length: 30 }, (_, index) => index + 1);
  unviewed = { notifications: notifications(...ids) };
  const reply = new Subject<string>();
  viewed = reply;
  service.getNotifications();
  await vi.advanceTimersByTimeAsync(0);
  for (const one of notifications(...ids)) service.setViewed(one);
  expect(sent()).toHaveLength(2);
  viewed = throwError(() => 0);
  reply.complete();
  expect(sent()).toHaveLength(28);
});

it.each<[string, UnviewedReply, string[]]>([
  ['nothing', { restartWarning: null, majorRestart: '', lockOutUsers: [], lockOutIPs: [] }, []],
  ['a restart', { restartWarning: '22:00' }, ['22:00']],
  ['a locked user', { lockOutUsers: ['u7'] }, ['locked']],
  ['a locked address', { lockOutIPs: ['10.0.0.7'] }, ['locked']],
  ['the lock of others', { lockOutUsers: ['U7'], lockOutIPs: [''] }, []],
])('shows the right alert for %s', async (_, reply, expected) => {
  unviewed = reply;
  service.getNotifications();
  await vi.advanceTimersByTimeAsync(0);
  expect(announced).toEqual(expected);
});

import { TestBed } from '@angular/core/testing';
import { Capacitor } from '@capacitor/core';
import { ToastController } from '@ionic/angular/toast-controller';
import { NEVER, of } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { RouterService } from '../account/router.service';
import { SportChoiceService } from '../account/sport-choice.service';
import { UserAccountService } from '../account/user-account.service';
import { UserActionService } from '../account/user-action.service';
import type { UserDetails } from '../account/user-details';
import { AnalyticsService } from '../core/analytics.service';
import { ApiService } from '../core/api.service';
import { DeviceInfoService } from '../core/device/device-info.service';
import { DEVICE_PUSH, type PushEvents } from '../core/device/push';
import { defaultSettings, SETTINGS } from '../core/settings';
import type { NamedSport } from '../core/sports/sport-definitions.service';
import { StorageService } from '../core/storage.service';
import { OverlayService } from '../ui/modal/overlay.service';
import { PromptScheduler } from '../ui/modal/prompt-scheduler.service';
import { HomeSegmentService } from './home-segment.service';
import { pushTarget } from './push-channel';
import { PushNotificationService } from './push-notification.service';

it.each([
  ['public/Hockey', { route: 'app/community', sportFolder: 'Hockey' }],
  ['activity/Soccer', { route: 'app/home', sportFolder: 'Soccer', segment: 'activity' }],
  ['activity', { route: 'app/home', segment: 'activity' }],
  ['myTeam', { route: 'app/home', segment: 'myTeam' }],
  ['drills/Hockey/passing/ab12', { route: '/app/drills/Hockey/passing/ab12' }],
  ['Hockey/sessionPlans/plan-3', { route: '/app/Hockey/sessionPlans/plan-3' }],
  ['#chats/open/77', { route: '/app/chats/open/77' }],
  ['https://kestrova.test/news', { route: 'https://kestrova.test/news' }],
  ['app/folders', { route: 'app/folders' }],
  ['app/notifications', undefined],
  ['', undefined],
])('finds the page for the channel "%s"', (channel, target) => {
  expect(pushTarget(channel)).toEqual(target);
});

const user = { userAccountId: 4101, userName: 'coach', uniqueIdentifier: 'u1' };
let events: PushEvents;
const did: string[] = [];
const note =
  (name: string) =>
  (...details: unknown[]) =>
    void did.push([name, ...details].join(' '));
const stored = new Map<string, unknown>();
let isBusy: boolean;
let signedIn: UserDetails;
const getKv = vi.fn(() => of({}));
const presented: { message: string; buttons: { handler(): void }[] }[] = [];

beforeEach(() => {
  did.length = presented.length = 0;
  stored.clear();
  isBusy = false;
  signedIn = { user };
  getKv.mockClear();
  vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true);
  const present = async () => undefined;
  const device = {
    areEnabled: async () => true,
    requestPermission: async () => note('asked')(),
    listen: async (listeners: PushEvents) => void (events = listeners),
    register: async () => note('registered')(),
    unregister: async () => note('unregistered')(),
    vibrate: async () => note('vibrated')(),
    deviceId: async () => 'phone-1',
  };
  const providers = [
    [SETTINGS, defaultSettings('http://localhost')],
    [DEVICE_PUSH, device],
    [DeviceInfoService, { getDeviceInfo: async () => ({ platform: 'ios', osVersion: '19' }) }],
    [ApiService, { getKv }],
    [
      StorageService,
      {
        getItem: async (key: string) => stored.get(key),
        setItem: async (key: string, value: unknown) => void stored.set(key, value),
      },
    ],
    [
      SportChoiceService,
      {
        setNamedSport: async ({ sportFolder }: NamedSport) =>
          sportFolder && note('sport')(sportFolder),
      },
    ],
    [UserActionService, { recordUserAction: note('action') }],
    [UserAccountService, { currentUser: () => signedIn, signingOut: NEVER }],
    [
      PromptScheduler,
      Object.assign(Object.create(PromptScheduler.prototype), {
        show: async (present: () => Promise<void>) => !isBusy && (await present(), true),
      }),
    ],
    [AnalyticsService, { trackPageView: note('view') }],
    [RouterService, { ensureOpenRouting: note('route') }],
    [OverlayService, { open: async () => note('explained')() }],
    [
      ToastController,
      { create: async (toast: (typeof presented)[0]) => (presented.push(toast), { present }) },
    ],
  ];
  TestBed.configureTestingModule({
    providers: providers.map(([provide, useValue]) => ({ provide, useValue })),
  });
});

afterEach(() => void vi.restoreAllMocks());

const settle = () => new Promise((resolve) => setTimeout(resolve));

it('explains notifications once per device, and registers the device unless the server knows its token', async () => {
  const service = TestBed.inject(PushNotificationService);
  await service.askForPermission({ user });
  expect(did).toEqual(['explained', 'asked', 'registered']);
  did.length = 0;
  const pushTokens = [{ deviceUuid: 'phone-1', token: 'ABc:1' }];
  await service.askForPermission({ user, pushTokens });
  expect(did).toEqual(['asked', 'registered']);
  events.registered('abC:1');
  await settle();
  expect(getKv).not.toHaveBeenCalled();
  events.registered('new:2');
  await expect.poll(() => did).toContain('action hasNotificationToken');
  const [path, query] = getKv.mock.calls[0] as unknown as string[];
  expect(path).toBe('drills/App/RegisterToken.do');
  const fields = new URLSearchParams(query);
  expect([...fields.keys()]).toEqual(['uaId', 'ui', 'token', 'deviceJson', 'appType']);
  expect(fields.get('token')).toBe('new:2');
  expect(JSON.parse(fields.get('deviceJson') ?? '')).toMatchObject({
    platform: 'iOS',
    version: '19',
    uuid: 'phone-1',
  });
});

it.each([
  [
    'explains notifications only when no dialog is open',
    { user },
    ['explained', 'asked', 'registered'],
  ],
  ['does not ask a user who has signed out meanwhile', {}, []],
])('%s', async (_, later, expected) => {
  isBusy = true;
  const asking = TestBed.inject(PushNotificationService).askForPermission({ user });
  await settle();
  expect(did).toEqual([]);
  isBusy = false;
  signedIn = later;
  await asking;
  expect(did).toEqual(expected);
});

it("opens a notification's page at once after a tap, else from a toast", async () => {
  const service = TestBed.inject(PushNotificationService);
  const segments: unknown[] = [];
  TestBed.inject(HomeSegmentService).segment.subscribe((segment) => segments.push(segment));
  service.processGotNotification({ data: { aps: { ch: 'activity/Hockey' } } }, true);
  await settle();
  expect(did).toEqual(['vibrated', 'sport Hockey', 'route app/home']);
  expect(segments).toEqual([undefined, 'activity']);
  did.length = 0;
  service.processGotNotification(
    { body: 'Maya shared a drill', data: { ch: 'public/Netball' } },
    false,
  );
  await settle();
  expect(did).toEqual(['vibrated']);
  expect(presented[0].message).toBe('Maya shared a drill');
  presented[0].buttons[0].handler();
  expect(did).toEqual(['vibrated', 'sport Netball', 'route app/community']);
});

it('opens only web addresses in a new window', () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const service = TestBed.inject(PushNotificationService);
  service.goToNotification('javascript:alert(1)//http');
  service.goToNotification('https://kestrova.test/news');
  expect(open.mock.calls.map(([address]) => address)).toEqual(['https://kestrova.test/news']);
});

it('does nothing in a browser', async () => {
  vi.mocked(Capacitor.isNativePlatform).mockReturnValue(false);
  await TestBed.inject(PushNotificationService).askForPermission({ user });
  expect(did).toEqual([]);
});

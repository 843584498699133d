/*
 * Checks which page a user is brought to after signing in, and which visited pages are recorded
 * for that. The router is replaced by a subject of events, the storage by a map and the navigation
 * by a mock, so a test sends an address in and looks at `stored` or `navigateRoot`. The service
 * works asynchronously, so tests wait for `settled` or `loadLastNow` before they look.
 */
import { TestBed } from '@angular/core/testing';
import { NavigationEnd, Router } from '@angular/router';
import { Capacitor } from '@capacitor/core';
import { NavController } from '@ionic/angular/nav-controller';
import { Platform } from '@ionic/angular/platform';
import { Subject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { StorageService } from '../../core/storage.service';
import { ReturnUrlService } from '../return-url.service';
import { UserAccountService } from '../user-account.service';
import { LastRouteService } from './last-route.service';

let stored: Map<string, unknown>;
let user: object | undefined;
const events = new Subject<unknown>();
const navigateRoot = vi.fn();

/**
 * A timer fires after the pending promise callbacks, so the service's chains on the stubs above
 * have run by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));
async function visit(address: string): Promise<void> {
  events.next(new NavigationEnd(1, address, address));
  await settled();
}

beforeEach(() => {
  stored = new Map();
  user = { userAccountId: 7 };
  navigateRoot.mockClear();
  const store = {
    getItem: async (key: string) => stored.get(key),
    setItem: async (key: string, value: unknown) => void stored.set(key, value),
  };
  TestBed.configureTestingModule({
    providers: [
      {
        provide: Router,
        useValue: { events, url: '/logged-out/login', currentNavigation: () => null },
      },
      { provide: NavController, useValue: { navigateRoot } },
      { provide: Platform, useValue: { ready: () => Promise.resolve() } },
      { provide: StorageService, useValue: store },
      { provide: UserAccountService, useValue: { currentUser: () => ({ user }) } },
    ],
  });
});
// Takes back the spy on `Capacitor`; otherwise the browser test at the end would still run as the
// phone app.
afterEach(() => vi.restoreAllMocks());

// Having no stored page, or one outside the signed-in area such as '/welcome', leads to the home
// page.
it.each([
  [undefined, '/app/home'],
  ['/app/home', '/app/home'],
  ['/welcome', '/app/home'],
  ['/logged-out/forgot', '/app/home'],
  ['/app/drills', '/app/drills'],
])('brings a user who left the app at %s to %s after signing in', async (left, page) => {
  stored.set('lastPage', left);
  await TestBed.inject(LastRouteService).loadLastNow();
  expect(navigateRoot).toHaveBeenCalledExactlyOnceWith(page, { replaceUrl: true });
});

// A page that was asked for wins over the stored '/app/drills'. Home doesn't count as such a wish,
// so there the stored page wins.
it.each([
  ['/app/plans', '/app/plans'],
  ['/app/home', '/app/drills'],
])('brings a user who opened the app at %s to %s after signing in', async (asked, page) => {
  stored.set('lastPage', '/app/drills');
  TestBed.inject(ReturnUrlService).keep(asked);
  await TestBed.inject(LastRouteService).loadLastNow();
  expect(navigateRoot).toHaveBeenCalledExactlyOnceWith(page, { replaceUrl: true });
});

describe('in the phone app', () => {
  beforeEach(() => void vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true));

  it('stores visited pages after the first restore, without the secrets in links', async () => {
    const service = TestBed.inject(LastRouteService);
    await settled();
    await visit('/app/plans');
    // Before the restore nothing is recorded, so the page the app starts on can't overwrite the
    // one to be restored.
    expect(stored.get('lastPage')).toBeUndefined();
    await service.loadLastNow();
    // The order matters: the bare '/app/skeleton' isn't recorded, so its row expects the address
    // of the row before. With a query it is recorded, while the query of a reset link is replaced
    // by '***'.
    for (const [address, recorded] of [
      ['/app/drills', '/app/drills'],
      ['/app/skeleton', '/app/drills'],
      ['/app/skeleton?a=1', '/app/skeleton?a=1'],
      ['/logged-out/reset?x=abc&y=def', '/logged-out/reset?***'],
    ]) {
      await visit(address);
      expect(stored.get('lastPage')).toBe(recorded);
    }
  });

  it('leaves a signed-out user on their page', async () => {
    stored.set('lastPage', '/app/drills');
    // The stub reads `user` when it is called, so this must come before the service is created.
    user = undefined;
    TestBed.inject(LastRouteService);
    await settled();
    await visit('/logged-out/forgot');
    expect(navigateRoot).not.toHaveBeenCalled();
  });
});

it('stores nothing in a browser', async () => {
  // Restores first, so that a missing restore can't be the reason why nothing is stored.
  await TestBed.inject(LastRouteService).loadLastNow();
  await visit('/app/drills');
  expect(stored.get('lastPage')).toBeUndefined();
});

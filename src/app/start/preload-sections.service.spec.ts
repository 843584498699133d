/*
 * Checks which parts are requested for signed-in users and for guests, in which order and how
 * often. Fake loaders write their names to a list, and a fake clock skips the delays before
 * loading and retrying.
 */
import { TestBed } from '@angular/core/testing';
import { lastValueFrom, of, throwError } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import { ITEM_SECTIONS } from '../item/sections';
import { VIEWER_SECTIONS } from '../viewer/sections';
import { PreloadSectionsService } from './preload-sections.service';

let asked: string[];
let isOnline: boolean;

beforeEach(() => {
  vi.useFakeTimers();
  asked = [];
  isOnline = true;
});
afterEach(() => vi.useRealTimers());

async function preload(user?: { userAccountId: number }): Promise<void> {
  const part = (name: string) => async () => {
    asked.push(name);
    return class {};
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: UserAccountService, useValue: { currentUser: () => ({ user }) } },
      { provide: VIEWER_SECTIONS, useValue: { slides: { DRILL: part('DRILL') }, openers: {} } },
      { provide: ITEM_SECTIONS, useValue: { addTargets: { clipboard: part('clipboard') } } },
    ],
  });
  // Logs the request even if it fails, so a retry shows up as a second 'tab'.
  const load = () => {
    asked.push('tab');
    return isOnline ? of(undefined) : throwError(() => new Error('No network'));
  };
  await lastValueFrom(TestBed.inject(PreloadSectionsService).preload({}, load));
}

/** Lets the clock run until these parts were requested. Loading the viewer's code takes real time. */
const waitFor = (parts: string[]) =>
  vi.waitFor(
    async () => {
      // Each attempt moves the fake clock on by a second, while the real interval lets imports
      // finish.
      await vi.advanceTimersByTimeAsync(1000);
      expect(asked).toEqual(parts);
    },
    { timeout: 30_000, interval: 10 },
  );

it('preloads everything for signed-in users, and again what has failed', async () => {
  isOnline = false;
  await preload({ userAccountId: 7 });
  // The route comes last, because the service lists its own parts when it is created, before
  // preload() adds the route.
  await waitFor(['DRILL', 'clipboard', 'tab']);
  isOnline = true;
  await waitFor(['DRILL', 'clipboard', 'tab', 'tab']);
  // Once nothing is missing the loop ends, so even a long wait brings no further request.
  await vi.advanceTimersByTimeAsync(100_000);
  expect(asked).toHaveLength(4);
});

it('preloads nothing for guests', async () => {
  await preload();
  await vi.advanceTimersByTimeAsync(100_000);
  expect(asked).toEqual([]);
});

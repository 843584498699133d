/*
 * Follows the advert from the first check to the third page of a visit. The check starts with an
 * empty record, so the service only begins to watch the router. The test then changes the record,
 * sends the navigation and counts the dialogs opened.
 */
import { TestBed } from '@angular/core/testing';
import { NavigationEnd, Router } from '@angular/router';
import { Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import type { ActionMap } from '../account/user-action.service';
import type { UserDetails } from '../account/user-details';
import { SETTINGS } from '../core/settings';
import { OverlayService } from '../ui/modal/overlay.service';
import { PromptScheduler } from '../ui/modal/prompt-scheduler.service';
import { AdvertService } from './advert.service';
import { UserHistory } from './user-history.service';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it.each([
  [{}, 'https://store.test', 1],
  [{ neverShowAppAdvert: { action: { count: 1 }, latestDate: 0 } }, 'https://store.test', 0],
  [{}, '', 0],
])(
  'after these actions on the first pages: %o, and with the app store “%s”, the third page opens %i adverts',
  async (recorded, androidStorePage, adverts) => {
    // `read` hands out this same object on every call, so whatever is added later shows up the
    // next time the service plans.
    const actions: ActionMap = {};
    const events = new Subject<NavigationEnd>();
    const open = vi.fn(async () => ({}));
    // Presents at once and ignores the second argument, the condition for trying again.
    const askLater = (present: () => Promise<unknown>) => present();
    const provide = (token: unknown, useValue: object) => ({ provide: token, useValue });
    TestBed.configureTestingModule({
      providers: [
        provide(UserAccountService, { currentUser: () => ({}) }),
        provide(OverlayService, { open }),
        provide(PromptScheduler, { askLater }),
        provide(Router, { events }),
        provide(SETTINGS, { androidStorePage }),
        provide(UserHistory, { read: async () => actions, stays: async () => true }),
      ],
    });
    const user = { user: { memberDays: 40 } } as UserDetails;
    await TestBed.inject(AdvertService).startAdCheck(user);
    // Added only after the check has made its plan. The second row thus tests the new look at the
    // record just before presenting, where `neverShowAppAdvert` cancels the dialog.
    Object.assign(actions, recorded);
    // The service compares the event's id with 3 and doesn't count events, so this single one is
    // enough.
    events.next(new NavigationEnd(3, '/', '/'));
    await vi.runAllTimersAsync();
    // The component is imported dynamically, which fake timers don't control. Without this wait,
    // `open` might be counted too early.
    await vi.dynamicImportSettled();
    expect(open).toHaveBeenCalledTimes(adverts);
  },
);

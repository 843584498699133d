/*
 * Checks the guard against double taps in `CreateService` with fake services. The overlay fails
 * once and then works, so a single test covers both the blocked second tap and the reset after a
 * failure.
 */
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { BehaviorSubject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import { AnalyticsService } from '../core/analytics.service';
import { SectionServices } from '../frame/sections';
import { FabService } from '../ui/fab.service';
import { OverlayService } from '../ui/modal/overlay.service';
import { CreateService } from './create.service';

it('opens the menu only once after a double tap, and can open it again after a failure', async () => {
  // The later result `{}` has no `data`, which counts as closing the menu without a choice, so
  // nothing is started.
  const open = vi
    .fn()
    .mockRejectedValueOnce(new TypeError('Failed to fetch'))
    .mockResolvedValue({});
  // The subject already holds a sport with a code, so the service doesn't wait for its timeout.
  const account = {
    sportService: { currentSport: new BehaviorSubject({ sportCodeId: 1001 }) },
    currentUser: () => ({ user: { userAccountId: 1 } }),
  };
  const providers = [
    { provide: UserAccountService, useValue: account },
    { provide: AnalyticsService, useValue: { logEvent: () => undefined } },
    { provide: OverlayService, useValue: { open } },
    ...[FabService, NavController, SectionServices].map((each) => ({
      provide: each,
      useValue: {},
    })),
  ];
  const create = TestBed.configureTestingModule({ providers }).inject(CreateService);
  // Both calls start before either is awaited. The first sets the flag synchronously, so the
  // second returns at once.
  const presses = [create.createOptions(), create.createOptions()];
  await expect(Promise.all(presses)).rejects.toThrow('Failed to fetch');
  expect(open).toHaveBeenCalledTimes(1);
  // This gets to the overlay only if the failure has reset the flag.
  await create.createOptions();
  expect(open).toHaveBeenCalledTimes(2);
});

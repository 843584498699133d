import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { SETTINGS } from '../core/settings';
import { BackNavigationService } from '../ui/back-navigation.service';
import { OldKestrovaSlaveService } from './old-kestrova-slave.service';
import { SignInService } from './sign-in.service';
import { SportChoiceService } from './sport-choice.service';
import { UserAccountService } from './user-account.service';

it('accepts messages only from the older site around it', async () => {
  const setSport = vi.fn();
  const shown = { user: { userAccountId: 41 } };
  const account = { currentUser: () => shown, setUser: vi.fn() };
  const getUserProperties = vi.fn(async () => true);
  const leaveFor = vi.fn(async () => true);
  TestBed.configureTestingModule({
    providers: [
      { provide: SETTINGS, useValue: { frameParentOrigin: 'https://old.test' } },
      { provide: UserAccountService, useValue: account },
      { provide: SignInService, useValue: { getUserProperties } },
      { provide: SportChoiceService, useValue: { setSport } },
      { provide: BackNavigationService, useValue: { leaveFor } },
    ],
  });
  const bridge = TestBed.inject(OldKestrovaSlaveService);
  bridge.init();
  // The page around the frame may be any site until it has sent a message.
  expect(bridge.showMenu()).toBe(false);
  let inFront: boolean | undefined;
  bridge.getFrameState().subscribe((state) => (inFront = state));
  const say = (origin: string, data: unknown) =>
    dispatchEvent(new MessageEvent('message', { origin, data }));
  const message = JSON.stringify({
    action: 'navTo',
    data: { target: '/app/drills', currentSportId: 7 },
  });

  say('https://old.test', '{"action":"notifications"}');
  expect([bridge.showMenu(), inFront]).toEqual([true, false]);

  say('https://other.test', message);
  say('https://old.test', { action: 'navTo' });
  say('https://old.test', '{');
  expect([inFront, leaveFor.mock.calls.length]).toEqual([false, 0]);
  say('https://old.test', message);
  expect(inFront).toBe(true);
  expect(leaveFor.mock.calls).toEqual([['/app/drills', 'forward']]);
  expect(setSport).toHaveBeenCalledWith(7);

  // If the older site names another user, the server decides who is signed in.
  const users = [41, 42].map((userAccountId) => ({ user: { userAccountId } }));
  for (const userDetails of users)
    say('https://old.test', JSON.stringify({ action: 'userDetails', data: { userDetails } }));
  expect(account.setUser.mock.calls).toEqual([[users[0], '/newsfeed']]);
  expect(getUserProperties).toHaveBeenCalledOnce();
});

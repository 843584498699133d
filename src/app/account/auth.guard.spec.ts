import { TestBed } from '@angular/core/testing';
import type { ActivatedRouteSnapshot, RouterStateSnapshot } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { BehaviorSubject } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { ServerReachService } from '../core/server-reach.service';
import type { LoginRecord } from '../core/storage.service';
import { authGuard } from './auth.guard';
import { SignInService } from './sign-in.service';
import { SocialSignInService } from './social/social-sign-in.service';
import { UserAccountService } from './user-account.service';
import type { UserDetails } from './user-details';

const navigateRoot = vi.fn();
const autoSocial = vi.fn(async () => true);
const account = {
  loggingIn: new BehaviorSubject('no'),
  currentUser: (): UserDetails => ({}),
};
const signIn = {
  isAnswered: true,
  isReachable: vi.fn(async (): Promise<true | undefined> => undefined),
  getUserProperties: vi.fn(async () => false),
  autoLogin: vi.fn(async (): Promise<LoginRecord | undefined> => undefined),
  login: vi.fn(async () => true),
};

// Clearing the mocks forgets their calls but not their default answers. `isAnswered` isn't reset
// here, so a test that changes it must put it back.
beforeEach(() => {
  vi.clearAllMocks();
  account.currentUser = () => ({});
  TestBed.configureTestingModule({
    providers: [
      { provide: UserAccountService, useValue: account },
      { provide: SignInService, useValue: signIn },
      { provide: SocialSignInService, useValue: { autoSocial } },
      { provide: NavController, useValue: { navigateRoot } },
    ],
  });
});

/**
 * The guard calls `inject`, which works only inside an injection context.
 */
const enter = () =>
  TestBed.runInInjectionContext(() =>
    authGuard({} as ActivatedRouteSnapshot, { url: '/app/plans' } as RouterStateSnapshot),
  );

it('waits for a login in progress, and then sends no further request', async () => {
  account.loggingIn.next('yes');
  const settled = vi.fn();
  const entered = Promise.resolve(enter()).then(settled);
  // Lets all pending promises settle, so a guard that didn't wait would be done by now.
  await new Promise((resolve) => setTimeout(resolve));
  expect(settled).not.toHaveBeenCalled();
  // The user has to be there before the state changes, because the guard looks for one right after
  // its wait.
  account.currentUser = () => ({ user: { userAccountId: 7, userName: 'a' } });
  account.loggingIn.next('no');
  await entered;
  expect(settled).toHaveBeenCalledWith(true);
  expect(signIn.getUserProperties).not.toHaveBeenCalled();
});

it('lets in a user whose session the server still knows', async () => {
  signIn.getUserProperties.mockResolvedValueOnce(true);
  expect(await enter()).toBe(true);
  expect(signIn.autoLogin).not.toHaveBeenCalled();
});

it.each([
  ['a password', { userName: 'a', password: 'b' }, signIn.login],
  ['a social network', { userName: 'a', password: 'b', isSocialLogin: 'google' }, autoSocial],
])('signs in a user who is remembered by %s', async (_case, record, road) => {
  signIn.autoLogin.mockResolvedValueOnce(record);
  // The remembered login is refused. At the start of the app the guard must then open the welcome
  // page itself, not just return false.
  road.mockResolvedValueOnce(false);
  expect(await enter()).toBe(false);
  expect(road).toHaveBeenCalledOnce();
  // Otherwise the screen would still be empty.
  expect(navigateRoot).toHaveBeenCalledWith('/welcome', { replaceUrl: true });
});

it('waits on the welcome page while the server is silent, and signs the user in once it answers', async () => {
  signIn.isAnswered = false;
  expect(await enter()).toBe(false);
  expect(navigateRoot).toHaveBeenCalledOnce();
  const reach = TestBed.inject(ServerReachService);
  reach.tryAgain();
  await vi.waitFor(() => expect(signIn.isReachable).toHaveBeenCalledOnce());
  // While the server can't be reached, the guard's retry ends before it asks for the session.
  expect(signIn.getUserProperties).not.toHaveBeenCalled();
  signIn.isReachable.mockResolvedValueOnce(true);
  // The assignment also gives the result true. It sets `isAnswered` back as well, which the next
  // test needs.
  signIn.getUserProperties.mockImplementationOnce(async () => (signIn.isAnswered = true));
  await vi.waitFor(() => {
    reach.tryAgain();
    expect(reach.isWanting()).toBe(false);
  });
  expect(signIn.getUserProperties).toHaveBeenCalledOnce();
});

it('sends everybody else to the welcome page', async () => {
  expect(await enter()).toBe(false);
  expect(navigateRoot).toHaveBeenCalledWith('/welcome', { replaceUrl: true });
});

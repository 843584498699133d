/*
 * Tests the order, the repetition and the cancelling of page openings, with a fake router and fake
 * navigation that write each opened path to `opened`. Fake timers step through the 500 ms for
 * which the service watches a page. The state at the top is shared by the tests, and `beforeEach`
 * resets just the list, the mocks' calls and the clock, so a test that changes `isLost` or
 * `router.url` has to put it back.
 */
import { TestBed } from '@angular/core/testing';
import { NavigationEnd, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PauseResumeService } from '../core/pause-resume.service';
import { BackNavigationService } from '../ui/back-navigation.service';
import { ReturnUrlService } from './return-url.service';
import { RouterService } from './router.service';
import { UserAccountService } from './user-account.service';

const MINUTE = 60_000;
const opened: string[] = [];
let isLost = false;
const router = {
  events: new Subject<unknown>(),
  url: '/app/home',
  navigated: true,
  currentNavigation: () => null,
};
/**
 * Sends its NavigationEnd before it resolves. The service starts to watch after the jump has
 * resolved, so this event doesn't count as an arrival; a test has to send a later one for that.
 * With `isLost`, the path is recorded but reported as not opened.
 */
const open = async (path: string) => {
  opened.push(path);
  router.events.next(new NavigationEnd(1, path, path));
  return !isLost;
};
const closeOverlays = vi.fn(async () => true);
let jumps = 0;
/**
 * Each jump takes a number, and its check holds until the next jump begins: after a second call,
 * the first check compares 1 with 2 and fails.
 */
const beginJump = () => {
  const own = ++jumps;
  return () => own === jumps;
};
/**
 * Somebody is signed in unless a test says otherwise.
 */
const currentUser = vi.fn((): object => ({ user: {} }));

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  opened.length = 0;
  TestBed.configureTestingModule({
    providers: [
      { provide: Router, useValue: router },
      { provide: NavController, useValue: { navigateRoot: open, navigateForward: open } },
      { provide: BackNavigationService, useValue: { beginJump, jump: open, closeOverlays } },
      { provide: UserAccountService, useValue: { currentUser } },
    ],
  });
});
afterEach(() => vi.useRealTimers());

it('opens the page of a push or link after the app has restored its pages', async () => {
  const routing = TestBed.inject(RouterService);
  const phone = TestBed.inject(PauseResumeService);
  phone.notePause();
  await vi.advanceTimersByTimeAsync(31 * MINUTE);
  // Called before the refresh, and yet its page must open last, because the service waits until
  // `refreshing` is false.
  void routing.ensureOpenRouting('/app/plans');
  void phone.checkNeedRefresh();
  // Moves no time, but lets the pending promises run.
  await vi.advanceTimersByTimeAsync(0);
  expect(opened).toEqual(['/app/skeleton', '/', '/app/plans']);
});

it('opens a path once more if it was not shown in time', async () => {
  const routing = TestBed.inject(RouterService);
  const late = routing.ensureOpenRouting('/app/plans');
  await vi.advanceTimersByTimeAsync(100);
  // The address has a query that the path lacks; it counts as an arrival because it contains the
  // path.
  router.events.next(new NavigationEnd(2, '/app/plans?a=1', '/app/plans?a=1'));
  await vi.advanceTimersByTimeAsync(400);
  expect(await late).toBe(true);
  isLost = true;
  const lost = routing.ensureOpenRouting('/app/folders');
  await vi.advanceTimersByTimeAsync(100);
  isLost = false;
  // Gives way to the check for '/app/folders', which is still running. Its own page has been
  // opened by then and stays in the list.
  expect(await routing.ensureOpenRouting('/app/home', true)).toBe(false);
  await vi.advanceTimersByTimeAsync(400);
  // The second try is started but not waited for, so the result is still false although
  // '/app/folders' is opened again.
  expect(await lost).toBe(false);
  expect(opened).toEqual(['/app/plans', '/app/folders', '/app/home', '/app/folders']);
});

it('closes what covers the page, unless the user wants to stay in it', async () => {
  const routing = TestBed.inject(RouterService);
  // An overlay that stays open ends the call before the jump, so nothing is recorded.
  closeOverlays.mockResolvedValueOnce(false);
  expect(await routing.ensureOpenRouting('/app/plans')).toBe(false);
  expect(opened).toEqual([]);
  void routing.ensureOpenRouting('app/home');
  await vi.advanceTimersByTimeAsync(0);
  expect(opened).toEqual(['/app/home']);
});

it('remembers the page of a link until the user has signed in', async () => {
  currentUser.mockReturnValueOnce({});
  const routing = TestBed.inject(RouterService);
  // The page's guard asks for a login instead of opening it.
  vi.spyOn(TestBed.inject(BackNavigationService), 'jump').mockResolvedValue(false);
  void routing.ensureOpenRouting('app/plans');
  await vi.advanceTimersByTimeAsync(0);
  // The fake router has already navigated, so the address is kept only because the service marks
  // it as coming from outside. It also gets its missing slash.
  expect(TestBed.inject(ReturnUrlService).address).toBe('/app/plans');
});

it('opens only the last of two pages, and leaves the user alone who has gone on', async () => {
  const routing = TestBed.inject(RouterService);
  isLost = true;
  const older = routing.ensureOpenRouting('/app/plans');
  void routing.ensureOpenRouting('/app/folders');
  // The second call begins while the first still waits for the refresh state, so the first gives
  // up before it opens anything.
  expect(await older).toBe(false);
  await vi.advanceTimersByTimeAsync(100);
  // The user moves on within the 500 ms. The address then differs from the one before the jump,
  // which rules out a second try even though the first was lost.
  router.url = '/app/community';
  await vi.advanceTimersByTimeAsync(400);
  // Restores the shared state for other tests.
  router.url = '/app/home';
  isLost = false;
  expect(opened).toEqual(['/app/folders']);
});

/*
 * Plays presses of Back against BackNavigationService and checks which page and which layers are
 * left. FakeHistory carries out each step after a delay and asks the service's `handleBack` first;
 * its page changes only if the service didn't use the step. Two signals stand for a menu and a
 * drill over the page. Fake timers set the exact order of presses, steps and the service's own
 * returns.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, NavigationEnd, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { Platform } from '@ionic/angular/platform';
import { Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AppPlatformLocation } from '../core/app-platform-location';
import { BackNavigationService } from './back-navigation.service';

/** Time in ms that the browser needs for each step. */
const STEP = 10;

/** The browser's history with two pages, the second of which is shown. */
class FakeHistory {
  private readonly entries: object[] = [{ page: 'first' }, { page: 'second' }];
  private at = 1;

  constructor(private readonly location: { handleBack: () => boolean }) {}

  get state(): object {
    return this.entries[this.at];
  }
  /** The page that the router shows. */
  page = 'second';

  pushState(state: object): void {
    // Drops the entries ahead, as a browser does, so a later step forward finds nothing there.
    this.entries.splice(++this.at, Infinity, state);
  }
  replaceState(state: object): void {
    this.entries[this.at] = state;
  }
  back = () => this.go(-1);
  forward = () => this.go(1);

  private go(step: number): void {
    // The target is worked out when the step runs, so two quick calls of `back` move two entries.
    setTimeout(() => {
      if (!this.entries[this.at + step]) return;
      this.at += step;
      if (!this.location.handleBack()) this.page = (this.state as { page: string }).page;
    }, STEP);
  }
}

let browser: FakeHistory;
let events: Subject<unknown>;
/** What is open over the page, topmost first. */
const layers = { menu: signal(false), drill: signal(false) };

async function open(name: keyof typeof layers): Promise<void> {
  layers[name].set(true);
  // Runs the effect that `add` registered; it asks for the history entry only after the next
  // paint, hence the wait.
  TestBed.tick();
  await vi.advanceTimersByTimeAsync(200);
}

function openPage(page: string): void {
  browser.pushState({ page });
  browser.page = page;
  events.next(new NavigationEnd(1, page, page));
}

const seen = () => [
  browser.page,
  ...Object.entries(layers).flatMap(([name, isOpen]) => (isOpen() ? [name] : [])),
];

beforeEach(() => {
  vi.useFakeTimers();
  // The service replaces this function when it is created. FakeHistory must hold the same object
  // to reach the new one.
  const location = { handleBack: () => false };
  browser = new FakeHistory(location);
  vi.stubGlobal('history', browser);
  events = new Subject();
  TestBed.configureTestingModule({
    providers: [
      { provide: AppPlatformLocation, useValue: location },
      { provide: Router, useValue: { events, url: '/app/home' } },
      { provide: NavController, useValue: {} },
      { provide: Platform, useValue: { backButton: { subscribeWithPriority: () => undefined } } },
      { provide: ActivatedRoute, useValue: { snapshot: { pathFromRoot: [] } } },
    ],
  });
  const backNavigation = TestBed.inject(BackNavigationService);
  TestBed.runInInjectionContext(() => {
    for (const isOpen of Object.values(layers)) {
      isOpen.set(false);
      // Layers close in the order in which they are added here, so the menu goes before the drill,
      // although the tests open the drill first.
      backNavigation.add({ isOpen, isInFront: () => true, close: () => isOpen.set(false) });
    }
  });
  // The browser lets Back stop only at pages that the user has pressed on.
  dispatchEvent(new Event('click'));
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('Back works on a page that opens just while an earlier Back closes a menu', async () => {
  await open('drill');
  await open('menu');
  browser.back();
  await vi.advanceTimersByTimeAsync(STEP);
  openPage('third');
  // The new page has dropped the entry that the service wanted to return to. After 1000 ms it
  // gives up waiting, and adds an entry for the drill, which is still open.
  await vi.advanceTimersByTimeAsync(2000);
  layers.drill.set(false);
  // The closed drill's entry is still there. The service finds nothing to close and goes back once
  // more by itself, so one press reaches the second page.
  browser.back();
  await vi.advanceTimersByTimeAsync(2000);
  expect(seen()).toEqual(['second']);
});

/** What was done on the third page before. Its history entries stay. */
const BEFORE: Record<string, () => unknown> = {
  'a drill was open on the page before': async () => {
    await open('drill');
    layers.drill.set(false);
    openPage('third');
  },
  'the next page was open before': async () => {
    openPage('third');
    await open('drill');
    layers.drill.set(false);
    openPage('fourth');
    browser.back();
    await vi.advanceTimersByTimeAsync(2000);
  },
};

// A step takes 10 ms. With a gap of 5, the first press closes the menu at 10 and asks for a return
// at 20, but the second step lands at 15, below the entry to return to. With a gap of 30, the
// return is already done.
it.each(
  Object.keys(BEFORE).flatMap((before) => [0, 5, 10, 15, 20, 30].map((gap) => ({ before, gap }))),
)('two presses of Back $gap ms apart stay on the page, if $before', async ({ before, gap }) => {
  await BEFORE[before]();
  await open('drill');
  await open('menu');
  browser.back();
  await vi.advanceTimersByTimeAsync(gap);
  browser.back();
  await vi.advanceTimersByTimeAsync(2000);
  expect(seen()[0]).toBe('third');
  // A second press that lands before the return closes nothing, so the drill may need one more.
  if (layers.drill()) {
    browser.back();
    await vi.advanceTimersByTimeAsync(2000);
  }
  expect(seen()).toEqual(['third']);
});

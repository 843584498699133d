/*
 * Tests what `AnalyticsService` puts into the page's queue in a browser when no tag is loaded.
 * Each test starts with an empty queue, after the service has finished its own start.
 */
import { TestBed } from '@angular/core/testing';
import { NavigationEnd, Router } from '@angular/router';
import { Subject } from 'rxjs';
import { beforeEach, expect, it } from 'vitest';
import { AnalyticsService } from './analytics.service';

const page = window as unknown as { dataLayer: ArrayLike<unknown>[]; gtag?: unknown };
let events: Subject<unknown>;
let analytics: AnalyticsService;

beforeEach(async () => {
  // The start reports the current path only if it doesn't contain "app". Together with the first
  // configuration, this makes the two commands awaited below.
  history.replaceState(null, '', '/');
  events = new Subject();
  page.dataLayer = [];
  delete page.gtag;
  TestBed.configureTestingModule({ providers: [{ provide: Router, useValue: { events } }] });
  analytics = TestBed.inject(AnalyticsService);
  await expect.poll(() => sent('config')).toHaveLength(2);
  // Emptied in place, because `gtag` keeps pushing to this same array.
  page.dataLayer.splice(0);
});

function sent(command: string): unknown[] {
  // The entries are `arguments` objects, which have no array methods.
  const commands = page.dataLayer.map((entry) => Array.from(entry));
  return commands.filter(([name]) => name === command).map(([, ...details]) => details);
}

const pages = () =>
  sent('config').map((details) => (details as { page_path: string }[])[1].page_path);
const open = (url: string) => events.next(new NavigationEnd(1, url, url));

it('loads no tag without an identifier, and queues the events', () => {
  expect(document.querySelector('script[src*="id="]')).toBeNull();
  analytics.setCustomDimension(2, 'Hockey');
  analytics.setCustomDimension(9, 'nothing');
  // The sport set before replaces the event's own `first_sport_name`, and index 9 adds nothing.
  analytics.logEvent('opened a/drill_page!', { id: 5, first_sport_name: 'mine' });
  analytics.setCustomDimension(6, 'Tennis');
  expect(sent('event')).toEqual([
    ['openedadrill_page', { id: 5, first_sport_name: 'Hockey' }],
    ['selected_first_sport', { first_sport_name: 'Hockey' }],
  ]);
});

it('reports each page once, with or without a route', () => {
  open('/app/home');
  // Skipped as the route's own address; the later route to drill 5 is skipped because the fake
  // page has already reported it.
  analytics.trackFakePage('/app/home');
  analytics.trackFakePage('/app/drill/5');
  open('/app/drill/5');
  open('/app/plans');
  expect(pages()).toEqual(['/app/home', '/app/drill/5', '/app/plans']);
});

it("reports a user's account at the first sign-in, and again only for another account", async () => {
  const ids = new Subject<number | undefined>();
  analytics.followUser(ids);
  // Signing out doesn't clear the remembered account, so the second 7 after undefined isn't
  // reported.
  for (const id of [undefined, 7, 7, undefined, 7, 8]) ids.next(id);
  expect(sent('config')).toMatchObject([
    ['', { user_id: '7' }],
    ['', { user_id: '8' }],
  ]);
  // The user is known before the tag has loaded.
  delete page.gtag;
  // Nothing can be sent yet, but the id is remembered and `appendGTag` reports it.
  ids.next(9);
  await analytics.appendGTag();
  expect(sent('config').at(-1)).toMatchObject(['', { user_id: '9' }]);
});

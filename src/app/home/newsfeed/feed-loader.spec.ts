/*
 * Takes the feed loader through changes of sport, returns to the page, long absences and a lost
 * connection. The newsfeed, the account and the scroll position are stubs, fake time covers the
 * hours, and dispatched events play the part of the browser. The tests judge by the items, the
 * loader's flags and the calls of `getLatest`.
 */
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, of, Subject } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../../account/user-account.service';
import { noteOwnChange } from '../../search/own-changes';
import { NewsfeedService } from '../newsfeed.service';
import { FeedLoader } from './feed-loader';
import { FeedScroll } from './feed-scroll';

const HOUR = 3_600_000;
const item = (contentId: number) => ({ contentId, contentType: 'DRILL', content: {} });

/** Whether the user is reading the feed. */
let isRead = false;

// `isRead` is shared by all tests, so it is reset in case one ends while the user is still
// reading.
afterEach(() => {
  isRead = false;
  vi.useRealTimers();
});

/**
 * The parameter type `never[]` accepts stubs whatever arguments they declare.
 */
function loader(getLatest: (...args: never[]) => unknown) {
  const currentSport = new BehaviorSubject({ sportCodeId: 1001 });
  const account = { loggedInUser: of({}), sportService: { currentSport } };
  TestBed.configureTestingModule({
    providers: [
      FeedLoader,
      { provide: FeedScroll, useValue: { isAtRest: async () => !isRead } },
      { provide: UserAccountService, useValue: account },
      { provide: NewsfeedService, useValue: { getLatest, logVisit: () => undefined } },
    ],
  });
  const feed = TestBed.inject(FeedLoader);
  // Runs pending effects, so that a test starts with a settled loader.
  TestBed.tick();
  return { feed, currentSport };
}

it('shows no cards of the previous sport while the next feed is loading', () => {
  // Each sport has its own subject, which lets the test decide when either feed arrives.
  const replies: Record<number, Subject<object>> = { 1001: new Subject(), 1002: new Subject() };
  const { feed, currentSport } = loader((sport: number) => replies[sport]);
  replies[1001].next({ body: [item(1)] });
  expect(feed.items()).toHaveLength(1);
  currentSport.next({ sportCodeId: 1002 });
  TestBed.tick();
  // Undefined means that no feed is there yet, which differs from a feed without items.
  expect(feed.items()).toBeUndefined();
  replies[1002].next({ body: [item(2), item(3)] });
  expect(feed.items()).toHaveLength(2);
});

it('loads a new feed when the user returns after changing an item, or after a night', async () => {
  vi.useFakeTimers();
  // The timestamp is taken at each call, so every reply counts as new at the moment it is
  // requested.
  const getLatest = vi.fn(() => of({ body: [item(1)], callTimestamp: Date.now() }));
  const { feed } = loader(getLatest as never);
  await vi.advanceTimersByTimeAsync(1000);
  feed.onReturn();
  // A feed that is one second old and followed by no change is kept, so the first load is still
  // the only one.
  expect(getLatest).toHaveBeenCalledTimes(1);
  noteOwnChange();
  // The change is noted at second 1 and the feed requested again at second 2. The last return
  // therefore finds a feed newer than the change, and no third request follows.
  await vi.advanceTimersByTimeAsync(1000);
  feed.onReturn();
  await vi.advanceTimersByTimeAsync(0);
  feed.onReturn();
  // The arguments ask for the same sport without the cache and as a refresh, since a stored reply
  // would lack the user's change.
  expect(getLatest.mock.calls.slice(1)).toEqual([[1001, false, true]]);

  getLatest.mockClear();
  expect(feed.isOld()).toBe(false);
  // This subject never emits, which holds the loader in its loading state long enough to be
  // checked.
  getLatest.mockReturnValueOnce(new Subject() as never);
  await vi.advanceTimersByTimeAsync(9 * HOUR);
  document.dispatchEvent(new Event('visibilitychange'));
  await vi.advanceTimersByTimeAsync(0);
  expect([feed.isOld(), feed.isLoadingLatest(), getLatest.mock.calls.length]).toEqual([
    true,
    true,
    1,
  ]);
});

it('loads new posts after a night once the device is online', async () => {
  vi.useFakeTimers();
  // The timestamp is fixed here, unlike in the test above, so the stored feed really ages during
  // the night.
  const stored = { body: [item(1)], callTimestamp: Date.now() };
  const getLatest = vi.fn((): unknown => of(stored));
  const { feed } = loader(getLatest);
  dispatchEvent(new Event('offline'));
  // While offline, the loader gets the same old items again, so the feed must still count as old
  // afterwards.
  getLatest.mockReturnValue(of({ ...stored, wasCached: 'offline' }));
  await vi.advanceTimersByTimeAsync(9 * HOUR);
  document.dispatchEvent(new Event('visibilitychange'));
  await vi.advanceTimersByTimeAsync(100);
  expect(feed.isOld()).toBe(true);
  // From here on the server has a new post, but it is only fetched when the `online` event
  // arrives.
  getLatest.mockReturnValue(of({ body: [item(2)] }));
  dispatchEvent(new Event('online'));
  await vi.advanceTimersByTimeAsync(1000);
  expect([feed.isOld(), feed.items()]).toEqual([false, [item(2)]]);
});

it("keeps yesterday's feed while somebody is reading it, until they return to its top", async () => {
  // After the change that another test has noted.
  vi.useFakeTimers({ now: Date.now() + HOUR });
  // Each reply carries the current fake time, so the first feed is nine hours old when `renew` is
  // called.
  const getLatest = vi.fn((): unknown => of({ body: [item(1)], callTimestamp: Date.now() }));
  const { feed } = loader(getLatest);
  await vi.advanceTimersByTimeAsync(9 * HOUR);
  const reply = new Subject();
  getLatest.mockReturnValue(reply);
  feed.renew();
  await vi.advanceTimersByTimeAsync(0);
  // The line "Last updated" would push down the cards.
  expect([feed.isOld(), feed.isLoadingLatest()]).toEqual([false, true]);
  // The user starts to read while the request is under way. The reply must then not replace the
  // cards, although it was asked for before.
  isRead = true;
  reply.next({ body: [item(2)] });
  await vi.advanceTimersByTimeAsync(0);
  expect(feed.items()).toEqual([item(1)]);
  // A different item shows that the second `renew` displays a new reply and not the one held back
  // earlier.
  getLatest.mockReturnValue(of({ body: [item(3)] }));
  isRead = false;
  feed.renew();
  await vi.advanceTimersByTimeAsync(0);
  expect(feed.items()).toEqual([item(3)]);
});

/*
 * Checks when the newsfeed service answers and from which source: a feed loaded in advance or a
 * new request. Fake timers make the delay of 500 ms exact, and the stubbed API names the requested
 * sport in its reply, so that each result shows where it came from.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { UserDetails } from '../account/user-details';
import { ApiService, type ReadOptions } from '../core/api.service';
import type { CachedResponse } from '../core/storage.service';
import { NewsfeedService } from './newsfeed.service';

const HOCKEY = 1001;
const RUGBY = 1009;
const coach = { user: { lastSportId: HOCKEY } } as UserDetails;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * `stored` is what the device holds, and undefined means that it holds nothing. Only reads with
 * `storedOnly` get it.
 */
function open(stored: unknown[] | undefined) {
  const answer = (path: string, { scId }: { scId: number }, { storedOnly }: ReadOptions) =>
    of(storedOnly ? { body: stored } : { body: [`asked for ${scId}`] });
  const api = { getApiData: vi.fn(answer) };
  TestBed.configureTestingModule({ providers: [{ provide: ApiService, useValue: api }] });
  return TestBed.inject(NewsfeedService);
}

// The delay of a feed read in advance starts with the reading. As 300 ms have passed when the page
// asks, 200 remain. A refused cache, another sport or an empty device leads to a new request,
// which takes the full 500.
it.each([
  { stored: ['known'], sport: HOCKEY, useCache: true, shown: ['known'], after: 200 },
  { stored: ['known'], sport: HOCKEY, useCache: false, shown: ['asked for 1001'], after: 500 },
  { stored: ['known'], sport: RUGBY, useCache: true, shown: ['asked for 1009'], after: 500 },
  { stored: undefined, sport: HOCKEY, useCache: true, shown: ['asked for 1001'], after: 500 },
])(
  'returns $shown for sport $sport after $after ms',
  async ({ stored, sport, useCache, shown, after }) => {
    const newsfeed = open(stored);
    await newsfeed.readAhead(coach);
    await vi.advanceTimersByTimeAsync(300);
    const replies: CachedResponse[] = [];
    newsfeed.getLatest(sport, useCache).subscribe((reply) => replies.push(reply));
    // Stops one millisecond early to prove that nothing arrives sooner.
    await vi.advanceTimersByTimeAsync(after - 1);
    expect(replies).toEqual([]);
    await vi.advanceTimersByTimeAsync(1);
    expect(replies).toEqual([{ body: shown }]);
  },
);

it('uses a feed that was loaded in advance only once', async () => {
  const newsfeed = open(['known']);
  await newsfeed.readAhead(coach);
  const replies: unknown[] = [];
  // The first call takes the kept feed and clears it, so the second has to ask the server, even
  // for the same sport.
  for (const _ of ['the first page', 'the next']) {
    newsfeed.getLatest(HOCKEY, true).subscribe(({ body }) => replies.push(body));
  }
  await vi.advanceTimersByTimeAsync(500);
  expect(replies).toEqual([['known'], ['asked for 1001']]);
});

it('loads the feed in advance, and only once, if the device has none for the sport', async () => {
  const newsfeed = open(undefined);
  newsfeed.askAhead(coach);
  // The whole delay passes before the page asks. The reply is then replayed during the
  // subscription itself, so the test need not advance the clock again.
  await vi.advanceTimersByTimeAsync(500);
  const replies: CachedResponse[] = [];
  newsfeed.getLatest(HOCKEY, true).subscribe((reply) => replies.push(reply));
  expect(replies).toEqual([{ body: ['asked for 1001'] }]);
  // The request made in advance is the only one, as the page shares its reply.
  expect(TestBed.inject(ApiService).getApiData).toHaveBeenCalledTimes(1);
});

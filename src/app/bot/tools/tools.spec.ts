/*
 * Tests how the assistant's search requests are read, grouped and run. The service gets stubs for
 * its collaborators and runs under fake timers, which also control `Date.now()`, so request ages
 * and time limits are exact. The stubs and the map of saved searches are shared, and are reset
 * before each test. The `search` helper returns once a request is answered or queued; queued work
 * proceeds only when a test advances the clock.
 */
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, of, throwError } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ApiService } from '../../core/api.service';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import { type SavedSearches, SavedSearchService } from '../../search/saved-search.service';
import type { BotSearchAction } from '../../search/search-results';
import { SearchService } from '../../search/search.service';
import { BotSearchService } from './bot-search.service';
import { displayedGroups } from './result-groups';
import { readWish } from './search-wish';

// Single quotes are replaced only if the text isn't valid JSON, so the apostrophe in the third
// case survives, while the one in the fifth breaks the text. In the fourth case, removing "videos"
// and "hockey" leaves nothing, so the whole query is kept.
it.each([
  [`{"query": "passing drills"}`, 'Hockey', 'search: passing drills'],
  [`{'query': 'soccer passing drills'}`, 'Football', 'search: passing drills'],
  [`{"query": "the coach's videos of field hockey"}`, 'Hockey', `videoSearch: the coach's of`],
  [`{"query": "hockey videos"}`, 'Hockey', 'videoSearch: hockey videos'],
  [`{'query': 'the coach's'}`, 'Hockey', undefined],
  ['', 'Hockey', undefined],
])('reads the search in %s for %s', (text, sport, wish) => {
  const read = readWish(text, sport);
  expect(read && `${read.action}: ${read.query}`).toBe(wish);
});

// Unknown keys and empty lists are dropped. The order comes from the table of groups, so
// `communityResults` moves from the front to the end. Videos wrapped in an object are counted but
// can't be opened.
it('returns the groups that have results, in their order', () => {
  const groups = displayedGroups({
    startTime: 1,
    googleResults: [1],
    communityResults: [1, 2],
    youtubeResults: { results: [1] },
    answerResults: [],
    drillResults: [1],
  });
  expect(groups.map(({ canOpen, count, key }) => [key, count, canOpen])).toEqual([
    ['drillResults', 1, true],
    ['youtubeResults', 1, false],
    ['communityResults', 2, true],
  ]);
});

const sport = { sportName: 'Hockey', sportCodeId: 1001 };
const searches: SavedSearches = new Map();
const engine = { getSearchResults: vi.fn() };
const store = vi.fn();
const getKv = vi.fn();

beforeEach(() => {
  vi.useFakeTimers();
  searches.clear();
  for (const mock of [engine.getSearchResults, store, getKv]) mock.mockReset();
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: { getKv } },
      { provide: SavedSearchService, useValue: { getResults: () => of(searches), store } },
      { provide: SearchService, useValue: engine },
      {
        provide: SportDefinitionsService,
        useValue: {
          // Any other name is unknown, which makes a full search end without calling the engine.
          getSportDefByName: (name: string) => (name === 'Hockey' ? sport : undefined),
          getSportCodeId: () => 1001,
        },
      },
    ],
  });
});
afterEach(() => void vi.useRealTimers());

async function search(action: 'search' | 'videoSearch', age = 0, sportName = 'Hockey') {
  const wanted = { query: 'passing', sportName, sportCodeId: 1001 };
  const stream = new BehaviorSubject<BotSearchAction>({
    status: 'queued',
    action,
    results: [],
    arguments: wanted,
  });
  await TestBed.inject(BotSearchService).pushToActionsQueue(stream, Date.now() - age);
  return stream;
}

it('uses saved results, and skips a request that is too old', async () => {
  // One millisecond over the limit, with nothing saved yet.
  const old = await search('search', 300_001);
  expect(old.value.status).toBe('timepast');
  const found = { drillResults: [] };
  const saved = { query: 'passing', results: found, sportCodeId: 1001, saved: 1 };
  // The action differs from the requested one, but neither is a video search, so the entry
  // matches.
  searches.set(1001, new Map([['passing', { ...saved, action: 'kestrova_search' }]]));
  const known = await search('search', 300_001);
  expect(known.value).toMatchObject({ status: 'complete', results: found });
  expect(engine.getSearchResults).not.toHaveBeenCalled();
  // A new question gets new results.
  expect((await search('search')).value.status).toBe('queued');
  // Long enough for the pause of 100 ms before a queued search.
  await vi.advanceTimersByTimeAsync(200);
  expect(engine.getSearchResults).toHaveBeenCalledOnce();
});

it('ends a search without progress after a minute, and runs the next one', async () => {
  // Reports progress once and then stays silent, so only the time limit can end the search.
  engine.getSearchResults.mockImplementation((_term, _sport, tool) =>
    tool.next({ ...tool.value, status: 'running', results: { drillResults: [1] } }),
  );
  const silent = await search('search');
  const unknown = await search('search', 0, 'Wallrun');
  // The first search starts after 100 ms and times out at about 60,100 ms. At 59,000 ms it is
  // still running and blocks the second; by 61,000 ms the second has also had its own pause and
  // ended.
  await vi.advanceTimersByTimeAsync(59_000);
  expect([silent.value.status, unknown.value.status]).toEqual(['running', 'queued']);
  await vi.advanceTimersByTimeAsync(2000);
  expect(silent.value).toMatchObject({ status: 'complete', results: { drillResults: [1] } });
  expect(unknown.value.status).toBe('complete');
});

it('finds only videos about the sport', async () => {
  const video = (title: string, description = '') => ({
    id: { videoId: title },
    snippet: { title, description },
  });
  const many = Array.from({ length: 20 }, (_, index) => video(`Hockey ${index}`));
  getKv.mockReturnValue(
    of([video('Ice hockey'), video('Hockey practice'), video('Passing'), ...many]),
  );
  const found = await search('videoSearch');
  await vi.runAllTimersAsync();
  expect(getKv).toHaveBeenCalledWith('drills/YouTubeSearch.do', { sq: 'passing Field Hockey' });
  const { youtubeResults } = found.value.results as { youtubeResults: { results: object[] } };
  // Of 23 entries only 13 are kept, and the fourth one leads the list.
  expect(youtubeResults.results).toHaveLength(13);
  expect(youtubeResults.results[0]).toMatchObject({ title: 'Hockey 0' });
  expect(store).toHaveBeenCalledOnce();

  getKv.mockReturnValue(throwError(() => new Error('Too many questions')));
  const failed = await search('videoSearch');
  await vi.runAllTimersAsync();
  expect(failed.value).toMatchObject({
    status: 'complete',
    results: { youtubeResults: { errorResult: expect.anything() } },
  });
  // Still the one call from the successful search: the failed one wasn't stored.
  expect(store).toHaveBeenCalledOnce();
});

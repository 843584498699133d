import { TestBed } from '@angular/core/testing';
import {
  BehaviorSubject,
  delay,
  firstValueFrom,
  NEVER,
  Observable,
  of,
  switchMap,
  throwError,
  timer,
} from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import type { UserDetails } from '../account/user-details';
import { ApiService } from '../core/api.service';
import type { Values } from '../core/http/query';
import type { Sport } from '../core/sports/sport-definition';
import { StorageService } from '../core/storage.service';
import { noteOwnChange } from './own-changes';
import { RecentSearchService } from './recent-search.service';
import { SavedSearchService } from './saved-search.service';
import type { BotSearchAction, SearchResults } from './search-results';
import { SearchService } from './search.service';

const hockey: Sport = { sportCodeId: 1001, sportName: 'Hockey', sportNameHypenated: 'Hockey' };
const PAGE = 'drills/Hockey/passing/rondo-H1.jsp';
const DEAD = 'drills/Hockey/passing/gone-H2.jsp';
const LATER = 'drills/Hockey/passing/later-H3.jsp';

const drill = (pageHref: string) => ({ pageHref, practiceTitle: pageHref, fileType: '9' });

/** Reply of each source; a number is the status of a failed request. */
let replies: Record<string, unknown>;
let asked: [path: string, query: Values][];
let stored: Map<string, unknown>;
let user: BehaviorSubject<UserDetails>;
let currentSport: BehaviorSubject<Sport>;
let service: SearchService;
let shown: Partial<SearchResults>[];

function getKv(path: string, query: Values): Observable<unknown> {
  const action = path.replace(/^https?:\/\/[^/]+\//, '');
  asked.push([action, query]);
  const reply = replies[action];
  if (reply instanceof Observable) return reply;
  const answer = typeof reply === 'number' ? throwError(() => ({ status: reply })) : of(reply);
  return answer.pipe(delay(0));
}

const signedIn = (userAccountId: number): UserDetails =>
  ({ user: { userAccountId } }) as UserDetails;

beforeEach(() => {
  localStorage.clear();
  asked = [];
  stored = new Map();
  shown = [];
  currentSport = new BehaviorSubject(hockey);
  replies = {
    'drills/planner/gSearch.jsp': {
      items: [PAGE, DEAD, LATER].map((page) => ({ link: `https://a.test/${page}`, title: page })),
    },
    [PAGE]: {
      pracTitle: 'Rondo',
      pracSportName: 'Hockey',
      pracDescription: '&lt;p&gt;Keep moving&lt;/p&gt;',
      pVId: '7',
      hasMp4: 'true',
    },
    [DEAD]: 404,
    'drills/Hockey/catJSON.js': [
      { type: 'mainHeading', catTitle: 'Passing' },
      { catTitle: 'Passing', catFolder: 'passing' },
    ],
    'drills/SearchDrills.do': [drill(PAGE), drill(LATER), drill('drills/Hockey/a/own-H4.jsp')],
    'drills/Sketch/Search.do': [{ customPracticeId: 5, title: 'Mine' }],
    'drills/Threads/Search.do': [{ pageName: '/drills/answers/Hockey/General/a.jsp', title: 'A' }],
    'drills/SearchShopSessions.do': [
      { authorId: '41', sessionEntityId: 9, title: 'My plan', template: 'standardKVLandscape' },
      { authorId: 3, publishedSessionUrl: '/drills/Hockey/sessionPlans/b-8.jsp', publicTitle: 'B' },
      { authorId: 3, publishedSessionUrl: '/drills/Netball/sessionPlans/c-8.jsp' },
    ],
    'drills/YouTubeSearch.do': [{ id: { videoId: 'x1' }, snippet: { title: 'HOCKEY passing' } }],
    'drills/Sketch/PublicSearch.do': [{ customPracticeId: 6, title: 'Theirs' }, null],
  };
  start(signedIn(41));
});

/** Loads the page for this user. */
function start(record: UserDetails): void {
  user = new BehaviorSubject(record);
  const storage = {
    getItem: async (key: string) => stored.get(key),
    setItem: async (key: string, value: unknown) => void stored.set(key, value),
    removeItem: async (key: string) => void stored.delete(key),
  };
  const account = {
    loggedInUser: user,
    signingOut: NEVER,
    currentUser: () => user.value,
    sportService: { currentSport },
  };
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      { provide: ApiService, useValue: { getKv } },
      { provide: StorageService, useValue: storage },
      { provide: UserAccountService, useValue: account },
    ],
  });
  service = TestBed.inject(SearchService);
  service.search.subscribe((results) => shown.push(results));
}

const titles = (group: { title: string }[] | undefined) => group?.map(({ title }) => title);
const toolStream = () =>
  new BehaviorSubject<BotSearchAction>({
    status: 'queued',
    action: 'search',
    results: [],
    arguments: { query: 'passing', sportName: 'Hockey', sportCodeId: 1001 },
  });

it('requests all sources in turn and shows each group as soon as it arrives', async () => {
  await service.getSearchResults('passing', hockey);
  const chain = asked.map(([path]) => path).filter((path) => !path.includes('/passing/'));
  expect(chain).toEqual(Object.keys(replies).filter((path) => !path.includes('/passing/')));
  expect(asked.find(([path]) => path.includes('YouTube'))?.[1]).toEqual({
    sq: 'passing Field Hockey',
  });
  const last = shown.at(-1);
  expect(last?.categoryResults?.map(({ catTitle }) => catTitle)).toEqual(['Passing Drills']);
  // The first page was loaded completely. The second is missing and ended the loading of pages, but
  // no result was lost.
  expect(last?.drillResults?.map(({ pageHref }) => pageHref).sort()).toEqual([
    'drills/Hockey/a/own-H4.jsp',
    LATER,
    PAGE,
  ]);
  expect(last?.drillResults?.find(({ pageHref }) => pageHref === PAGE)?.data).toMatchObject({
    practiceVariantId: 7,
    description: '<p>Keep moving</p>',
    hasMp4: true,
  });
  expect([titles(last?.myPlanResults), titles(last?.sessionResults)]).toEqual([['My plan'], ['B']]);
  expect(titles(last?.youtubeResults)).toEqual(['Hockey passing']);
  expect(service.resultsCount(last)).toBe(10);
  expect(shown.findIndex((results) => results.categoryResults?.length)).toBeLessThan(
    shown.findIndex((results) => results.communityResults?.length),
  );
});

it('shows saved results for the same term, but not for other capitals', async () => {
  await service.getSearchResults('passing', hockey);
  asked = [];
  const tool = toolStream();
  await service.getSearchResults('passing', hockey, tool);
  expect([asked, tool.value.status]).toEqual([[], 'complete']);
  await service.getSearchResults('Passing', hockey);
  expect(asked.length).toBeGreaterThan(7);
});

it('searches again after the user has saved, moved or deleted an item', async () => {
  await service.getSearchResults('passing', hockey);
  replies['drills/Sketch/Search.do'] = [{ customPracticeId: 6, title: 'New' }];
  noteOwnChange();
  await service.getSearchResults('passing', hockey);
  expect(titles(shown.at(-1)?.myMediaResults)).toEqual(['New']);
});

it('keeps no old results because a source has failed before or after the change', async () => {
  const mine = 'drills/Sketch/Search.do';
  const find = async (title: string, failing: string) => {
    const before = replies[failing];
    Object.assign(replies, { [mine]: [{ customPracticeId: 5, title }], [failing]: 503 });
    await service.getSearchResults('passing', hockey);
    replies[failing] = before;
    return titles(shown.at(-1)?.myMediaResults);
  };
  expect(await find('Old', 'drills/SearchDrills.do')).toEqual(['Old']);
  noteOwnChange();
  expect(await find('New', mine)).toEqual(['Old']);
  expect(await find('New', 'drills/SearchDrills.do')).toEqual(['New']);
});

it('updates saved results on request or after a day, and keeps those of a source that fails', async () => {
  await service.getSearchResults('passing', hockey);
  const drills = () => shown.at(-1)?.drillResults?.map(({ pageHref }) => pageHref);
  const before = drills();
  replies['drills/planner/gSearch.jsp'] = {};
  replies['drills/SearchDrills.do'] = [drill('drills/Hockey/a/new-H5.jsp')];
  replies['drills/Threads/Search.do'] = 503;
  const again = service.getSearchResults('passing', hockey, undefined, true);
  await vi.waitFor(() => expect(drills()).toEqual(before));
  await again;
  expect(drills()).toEqual(['drills/Hockey/a/new-H5.jsp']);
  expect(shown.at(-1)?.answerResults).toHaveLength(1);

  replies['drills/Threads/Search.do'] = [];
  await service.getSearchResults('passing', hockey);
  replies['drills/SearchDrills.do'] = [];
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 90_000_000);
  await service.getSearchResults('passing', hockey);
  expect(drills()).toEqual([]);
  vi.restoreAllMocks();
});

it('searches again if a source has failed, or if only videos were saved', async () => {
  replies['drills/SearchDrills.do'] = 503;
  const tool = toolStream();
  await service.getSearchResults('passing', hockey, tool);
  expect(tool.value.status).toBe('complete');
  expect(tool.value.results).not.toHaveProperty('hasGap');
  // Offline, the results stay, and so does an open item.
  const whole = replies;
  service.setChildRoot('Open');
  replies = {};
  await service.getSearchResults('passing', hockey);
  expect(titles(shown.at(-1)?.myPlanResults)).toEqual(['My plan']);
  replies = { ...whole, 'drills/SearchDrills.do': [drill('drills/Hockey/a/own-H4.jsp')] };
  shown = [];
  await service.getSearchResults('passing', hockey);
  expect(shown.at(-1)?.drillResults).toHaveLength(2);
  // Until then, the saved results stayed.
  expect(shown.every(({ myPlanResults }) => myPlanResults?.length)).toBe(true);

  const videos = { youtubeResults: { results: [] } };
  await TestBed.inject(SavedSearchService).store(videos, 'videos', 1001, 'videoSearch');
  await service.getSearchResults('videos', hockey);
  expect(service.resultsCount(shown.at(-1))).toBeGreaterThan(5);
});

it('loads a page again if the connection was lost after all sources had answered', async () => {
  replies[PAGE] = timer(100).pipe(switchMap(() => throwError(() => ({ status: 0 }))));
  await service.getSearchResults('passing', hockey);
  asked = [];
  await service.getSearchResults('passing', hockey);
  expect(asked.map(([path]) => path)).toContain('drills/planner/gSearch.jsp');
});

it('requests nothing more for a search that another one has replaced, until it is repeated', async () => {
  const first = service.getSearchResults('first', hockey);
  await expect.poll(() => asked.length).toBe(1);
  const second = service.getSearchResults('second', hockey);
  await Promise.all([first, second]);
  expect(asked.filter(([, query]) => Object.values(query).includes('first'))).toHaveLength(1);
  const saved = await firstValueFrom(TestBed.inject(SavedSearchService).getResults());
  expect([...(saved?.get(1001)?.keys() ?? [])]).toEqual(['second']);
  await service.getSearchResults('first', hockey);
  expect(shown.at(-1)?.drillResults).toHaveLength(3);
});

it('keeps the results of overlapping searches apart', async () => {
  const tool = toolStream();
  const pages: unknown[] = [];
  service.fullSearch.subscribe(({ results }) => pages.push(results.answerResults));
  replies['drills/planner/gSearch.jsp'] = {};
  const running = [
    service.getSearchResults('first', hockey),
    service.getSearchResults('second', hockey, tool),
    service.getSearchResults('third', hockey),
    service.getAnswerSearchResults('fourth', hockey, 'helpCenter'),
  ];
  await Promise.all(running);
  const inForum = ({ answers, helpCenter }: SearchService['forumSearches']) =>
    Promise.all([answers, helpCenter].map((results) => firstValueFrom(results)));
  expect(await inForum(service.forumSearches)).toEqual([{}, shown.at(-1)]);
  expect(tool.value.status).toBe('complete');
  // The forum's search is the latest one, but the search page keeps its own results.
  expect(shown.at(-1)?.drillResults).toEqual([]);
  expect(shown.at(-1)?.answerResults).toHaveLength(1);
  let page: Partial<SearchResults> = {};
  service.fullSearch.subscribe(({ results }) => (page = results));
  expect(page.drillResults).toHaveLength(3);
});

it('keeps the newest 30 searches of all sports', async () => {
  const saved = TestBed.inject(SavedSearchService);
  const now = vi.spyOn(Date, 'now');
  for (let index = 0; index < 32; index += 1) {
    now.mockReturnValue(1000 + index);
    await saved.store({}, `term ${index}`, index % 2 ? 1001 : 1002, 'kestrova_search');
  }
  vi.restoreAllMocks();
  const searches = await firstValueFrom(saved.getResults());
  const terms = [...(searches?.values() ?? [])].map((ofSport) => [...ofSport.keys()]);
  expect(terms.map((list) => [list.length, list[0]])).toEqual([
    [15, 'term 2'],
    [15, 'term 3'],
  ]);
});

it("keeps a user's searches on the device, but not for the next user", async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const recent = TestBed.inject(RecentSearchService);
  const done = service.getSearchResults('passing', hockey);
  await vi.runAllTimersAsync();
  await done;
  await vi.runAllTimersAsync();
  let list: unknown[] = [];
  recent.viewRecentSearches.subscribe((searches) => (list = searches));
  expect(list).toMatchObject([{ query: 'passing', resultsCount: 10 }]);
  expect(stored.get('kestrovaSearch')).toMatch(/^\[\[1001,\[\["passing",\{"query":"passing"/);

  start(signedIn(42));
  await vi.runAllTimersAsync();
  expect(stored.get('kestrovaSearch')).toBeUndefined();
  vi.useRealTimers();
});

it('lists the saved searches once a sport is known, and skips damaged ones', async () => {
  const video = { query: 'press', results: { youtubeResults: { results: [{}, {}] } }, saved: 2 };
  const kept1001 = [['press', video], ['broken', null], 'x'];
  stored.clear();
  stored.set('kestrovaSearch', JSON.stringify([[1001, kept1001], null, [1002, 5]]));
  currentSport.next({});
  start(signedIn(43));
  let list: unknown[] = [];
  TestBed.inject(RecentSearchService).viewRecentSearches.subscribe((found) => (list = found));
  await expect.poll(() => stored.has('kestrovaSearchOwner')).toBe(true);
  expect(list).toEqual([]);
  currentSport.next(hockey);
  expect(list).toMatchObject([{ query: 'press', resultsCount: 2 }]);
  currentSport.next({ sportCodeId: 1002 });
  expect(list).toEqual([]);
});

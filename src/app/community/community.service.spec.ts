/*
 * Tests how public drawings are loaded and listed, with the real `CommunityService` and
 * `CommunityListing` on top of a fake API. `getApiData` stands for the prebuilt files and `getKv`
 * for live requests. Most replies are emitted synchronously, so the list tests can check the
 * result right after a call; a `Subject` takes the place of a reply that has to come late. The
 * last test covers only the lookup of a sport by the name in an address.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, of, Subject, throwError } from 'rxjs';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import { ApiService } from '../core/api.service';
import { defaultSettings, SETTINGS } from '../core/settings';
import type { SportDefinitionsService } from '../core/sports/sport-definitions.service';
import { UserFavouritesService } from '../item/favourites/user-favourites.service';
import { communitySport } from './community-address';
import { CommunityListing } from './community-listing';
import type { CommunitySketch } from './community-sketch';
import { CommunityService } from './community.service';

const hockey = { sportCodeId: 1001 };
const passing = { sportCategoryId: 12, categoryName: 'Passing' };
const MINUTE = 60_000;
const api = { getKv: vi.fn(), getApiData: vi.fn() };
/**
 * A higher id means an older drawing, so ascending ids are in order from newest to oldest: 1 was
 * modified at 999999999999, 2 at 999999999998.
 */
const sketch = (customPracticeId: number) =>
  ({ customPracticeId, modified: 1e12 - customPracticeId }) as CommunitySketch;
/**
 * A reply with a prebuilt page of the given age, measured on the fake clock.
 */
const prebuilt = (minutes: number, ...ids: number[]) =>
  of({ body: { cachedTimestamp: Date.now() - minutes * MINUTE, sketches: ids.map(sketch) } });
const ratedSketches = new Subject<{ customPracticeId: number; rating: number }>();
const filesRead = () => api.getApiData.mock.calls.map(([, query]) => query.jsonFile);

beforeEach(() => {
  vi.resetAllMocks();
  // Only `Date` is faked, so promises and timers run as usual. The clock stands still, which makes
  // ages exact to the millisecond.
  vi.useFakeTimers({ now: 1.8e12, toFake: ['Date'] });
  const account = {
    currentUser: () => ({ user: { userLangCode: 'en' } }),
  };
  // `CommunityListing` has to be provided here because the page component normally provides it.
  // `CommunityService` provides itself.
  TestBed.configureTestingModule({
    providers: [
      CommunityListing,
      { provide: SETTINGS, useValue: defaultSettings('https://club.test') },
      { provide: ApiService, useValue: api },
      { provide: UserAccountService, useValue: account },
      { provide: UserFavouritesService, useValue: { ratedSketches } },
    ],
  });
});

describe('a page of drawings', () => {
  // A page must be newer than the limit of 120 minutes: 119 passes, while exactly 120 is already
  // too old.
  it.each([
    ['is read from the prebuilt file', 119, [1]],
    ['is requested from the server if that file is two hours old', 120, [2]],
  ])('%s', async (_, minutes, ids) => {
    api.getApiData.mockReturnValue(prebuilt(minutes, 1));
    api.getKv.mockReturnValue(of([sketch(2)]));
    const page = await firstValueFrom(
      TestBed.inject(CommunityService).openCatInfo(undefined, hockey),
    );
    expect(page.map((one) => one.customPracticeId)).toEqual(ids);
    // The prebuilt file is tried first in both cases; its age then decides whether the server is
    // asked.
    expect(filesRead()).toEqual(['/cachedMedia/media_1001.html']);
  });

  it('is requested again if it failed to load', async () => {
    const community = TestBed.inject(CommunityService);
    const next = () => firstValueFrom(community.getMoreContent('1/1', hockey, passing));
    api.getApiData.mockReturnValue(prebuilt(0, 1));
    await firstValueFrom(community.openCatInfo(passing, hockey));
    await next();
    // A reply without a body counts as no prebuilt page, so the service turns to the live request,
    // which fails here.
    api.getApiData.mockReturnValue(of({}));
    api.getKv.mockReturnValue(throwError(() => 500));
    await expect(next()).rejects.toBe(500);
    expect(api.getKv.mock.lastCall?.[1]).toMatchObject({ co: 2, before: '1/1', sportCatId: 12 });
    api.getApiData.mockReturnValue(prebuilt(0, 3));
    // The failed call had raised the offset from 1 to 2 and then took it back, so this call asks
    // for `_offset2` again instead of skipping to `_offset3`.
    await next();
    const file = '/cachedMedia/media_1001_category_12';
    expect(filesRead()).toEqual(
      ['', '_offset1', '_offset2', '_offset2'].map((offset) => `${file}${offset}.html`),
    );
  });
});

it('ignores a page that arrives after the user has chosen another category', () => {
  const listing = TestBed.inject(CommunityListing);
  const late = new Subject();
  const shown = () => listing.sketches().map(({ content }) => content.customPracticeId);
  api.getApiData.mockReturnValueOnce(prebuilt(0, 1, 2));
  listing.open(hockey, undefined, vi.fn());
  api.getApiData.mockReturnValueOnce(late);
  listing.loadMore();
  api.getApiData.mockReturnValueOnce(prebuilt(0, 7));
  listing.open(hockey, passing, vi.fn());
  // Drawing 3 belongs to the list of all categories, which is no longer shown.
  late.next({ body: { cachedTimestamp: Date.now(), sketches: [sketch(3)] } });
  expect(shown()).toEqual([7]);
  // The next page is that of the new category.
  api.getApiData.mockReturnValueOnce(prebuilt(0, 7, 8));
  // The first `loadMore` had raised the offset to 1, but the new category set it back to 0, so
  // this one reads offset 1. Drawing 7 comes a second time and must not be doubled.
  listing.loadMore();
  expect(filesRead().at(-1)).toBe('/cachedMedia/media_1001_category_12_offset1.html');
  expect(shown()).toEqual([7, 8]);
});

it('adds new drawings and removes deleted ones when the list is refreshed', () => {
  const listing = TestBed.inject(CommunityListing);
  api.getApiData.mockReturnValueOnce(prebuilt(0, 2, 3, 4));
  listing.open(hockey, undefined, vi.fn());
  api.getApiData.mockReturnValueOnce(prebuilt(0, 5, 6));
  listing.loadMore();
  // The first page now has 1 as a new drawing and lacks 3. Drawings 5 and 6 come from the second
  // page and have to stay.
  api.getApiData.mockReturnValue(prebuilt(0, 1, 2, 4));
  listing.refresh(0);
  expect(listing.sketches().map(({ content }) => content.customPracticeId)).toEqual([
    1, 2, 4, 5, 6,
  ]);
});

it('shows the first drawing of an empty list when that is refreshed', () => {
  const listing = TestBed.inject(CommunityListing);
  // A fresh page without drawings is a valid reply, so no live request follows.
  api.getApiData.mockReturnValueOnce(prebuilt(0));
  listing.open(hockey, undefined, vi.fn());
  expect(listing.isEmpty()).toBe(true);
  api.getApiData.mockReturnValue(prebuilt(0, 1));
  listing.refresh(0);
  expect(listing.sketches()).toHaveLength(1);
});

it('shows new stars on the card of a rated drawing, without changing the open viewer', () => {
  const listing = TestBed.inject(CommunityListing);
  api.getApiData.mockReturnValueOnce(prebuilt(0, 1, 2));
  listing.open(hockey, undefined, vi.fn());
  const opened = listing.sketches();
  ratedSketches.next({ customPracticeId: 2, rating: 4.5 });
  expect(listing.cards().map(({ content }) => content.rating)).toEqual([undefined, 4.5]);
  // The array itself must stay the same, since `CommunityViewer` sends new content to the open
  // viewer whenever `sketches` changes. The stars appear only in `cards`.
  expect(listing.sketches()).toBe(opened);
});

// The names match in different ways: "Football" is a sport name, "Soccer" a hyphenated name and
// "iceHockey" a folder. "Unknown" matches nothing and falls back to sport 10.
it.each([
  ['Football', 11],
  ['Soccer', 11],
  ['iceHockey', 12],
  ['Unknown', 10],
])('finds the sport that an address names "%s"', (name, sportCodeId) => {
  const sport = (id: number, sportName: string, sportNameHypenated: string, folder: string) => ({
    sportCodeId: id,
    sportName,
    sportNameHypenated,
    drillsDirectory: folder,
  });
  const all = [
    sport(10, 'Hockey', 'Hockey', 'Hockey'),
    sport(11, 'Football', 'Soccer', 'Football'),
    sport(12, 'Ice Hockey', 'Ice-Hockey', 'iceHockey'),
  ];
  const sports = {
    getAllSports: () => all,
    getSportDefByName: (wanted: string) => all.find((one) => one.sportName === wanted),
    getSportByFolderName: (wanted: string) => all.find((one) => one.drillsDirectory === wanted),
  };
  const found = communitySport(sports as unknown as SportDefinitionsService, name);
  expect(found?.sportCodeId).toBe(sportCodeId);
});

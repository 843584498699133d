/*
 * Tests how addresses become routes, sports, query parameters and profile inputs. The link tests
 * run UniversalLinksService against stubs for the API, the sports and the router, and read the
 * outcome from two spies shared by the whole file. The last two tables call profileInputs and
 * TolerantUrlSerializer directly.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { RouterService } from '../account/router.service';
import { SportChoiceService } from '../account/sport-choice.service';
import { ApiService } from '../core/api.service';
import { QueryParametersService } from '../core/query-parameters.service';
import { defaultSettings, SETTINGS } from '../core/settings';
import { SportDefinitionsService } from '../core/sports/sport-definitions.service';
import { profileInputs } from './param-modal.service';
import { TolerantUrlSerializer } from './tolerant-url-serializer';
import { UniversalLinksService } from './universal-links.service';

const ensureOpenRouting = vi.fn();
const setSport = vi.fn(async () => undefined);
const sports = [
  { drillsDirectory: 'Hockey', sportCodeId: 1001 },
  { drillsDirectory: 'Netball', sportCodeId: 1002 },
];

/**
 * A drawing's sport comes from its record, not from its link: s_1 has code 1002, which is Netball
 * in the list above. For other ids, the getKv stub gives null.
 */
const drawings: Record<string, object> = { s_1: { sportCodeId: 1002 } };

beforeEach(() => {
  // The spies outlive each test, so without this the calls of earlier rows would count in the
  // comparisons below.
  vi.clearAllMocks();
  // Compares whole path segments. A path with "Support" matches neither sport and gives undefined.
  const snifSport = async (path: string) =>
    sports.find(({ drillsDirectory }) => path.split('/').includes(drillsDirectory));
  TestBed.configureTestingModule({
    providers: [
      { provide: SETTINGS, useValue: defaultSettings('https://www.main.test') },
      {
        provide: SportDefinitionsService,
        useValue: { snifSport, getFolderById: () => 'Netball', didLoad: of(true) },
      },
      {
        provide: ApiService,
        useValue: { getKv: (_: string, { id }: { id: string }) => of(drawings[id] ?? null) },
      },
      { provide: RouterService, useValue: { ensureOpenRouting } },
      { provide: SportChoiceService, useValue: { setSport } },
    ],
  });
});

// Each row holds the link, the expected route and the expected sport code. For OCB.do?id=s_1, the
// record's code 1002 selects the sport and the route contains Netball. The id "gone" has no
// record, so the route gets "x" instead and no sport is selected.
it.each([
  ['https://www.main.test/kv/app/drills/Netball/a?x=1', '/app/drills/Netball/a', 1002],
  ['https://www.main.test/app/drills/Hockey/a', '/app/drills/Hockey/a', 1001],
  ['/app/answers/open/5', '/app/answers/open/5', undefined],
  ['https://www.main.test/kv/app/folders/7', '/app/folders/7', undefined],
  ['https://www.main.test/drills/answers/Hockey/a/b-1.jsp', '/app/answers/Hockey/a/b-1.jsp', 1001],
  [
    'https://www.main.test/drills/answers/Support/a/b.jsp',
    '/app/answers/Support/a/b.jsp',
    undefined,
  ],
  ['/drills/Netball/sessionPlans/a-7.jsp', '/app/plans/Netball/sessionPlans/a-7.jsp', 1002],
  ['/drills/Netball/passing/a-N7.jsp', '/app/drills/Netball/passing/a-N7.jsp', 1002],
  ['https://www.main.test/drills/OCB.do?id=s_1', '/app/community/Netball/s_1', 1002],
  ['https://www.main.test/drills/OCB.do?id=gone', '/app/community/x/gone', undefined],
  [
    'https://www.main.test/drills/EditSession.do?seId=12&open=true',
    '/app/home#sessions/x/x/12',
    undefined,
  ],
  ['https://www.main.test/about', undefined, undefined],
  [undefined, undefined, undefined],
])('a link to %s opens %s and selects the sport %s', async (url, route, sport) => {
  await TestBed.inject(UniversalLinksService).routeKvUrl(url);
  // Comparing the whole list of calls also rules out a second call. An undefined route or sport
  // means that its spy must not be called at all.
  expect(ensureOpenRouting.mock.calls).toEqual(route ? [[route]] : []);
  expect(setSport.mock.calls).toEqual(sport ? [[sport]] : []);
});

it('keeps the query parameters of the first address until a link has others', async () => {
  const parameters = TestBed.inject(QueryParametersService);
  // The expected parsed form: text stays encoded, an empty value becomes 0, "true" becomes a
  // boolean, and a name without "=" has the value undefined.
  const launch = [
    { name: 'answerTitle', value: 'Warm%20up' },
    { name: 'x', value: 0 },
    { name: 'old', value: true },
    { name: 'flag', value: undefined },
  ];
  parameters.setOpenParams('?answerTitle=Warm%20up&x=&old=true&flag');
  // Neither an empty query nor the link without one below may wipe the parameters set before.
  parameters.setOpenParams('');
  await TestBed.inject(UniversalLinksService).routeKvUrl('/app/drills/Hockey');
  expect(parameters.openQueryParams).toEqual(launch);
  await TestBed.inject(UniversalLinksService).routeKvUrl('/app/drills/Hockey?a=b');
  expect(parameters.openQueryParams).toEqual([{ name: 'a', value: 'b' }]);
});

const ann = { user: { userAccountId: 42, fullName: 'Ann' } };

// With id 43 and Ann's record of id 42, only the new id is passed on, so her name can't appear on
// another profile. NaN is what a missing id turns into, and the record then passes unchanged.
it.each([
  [42, ann, ann],
  [43, ann, { user: { userAccountId: 43 } }],
  [43, undefined, { user: { userAccountId: 43 } }],
  [NaN, ann, ann],
])('opens the profile of the user %s', (id, handedOver, inputs) => {
  expect(profileInputs(id, handedOver)).toEqual(inputs);
});

// A lone %E0 is incomplete UTF-8 and can't be decoded. In the path it leads to /invalid, but after
// ";jsessionid" it is dropped with the rest of the address. The prefix "kv" goes only as a whole
// segment, so /kv2020/a stays.
it.each([
  ['/app/home?a=1', '/app/home?a=1'],
  ['/app/home%E0', '/invalid'],
  ['/app/home;jsessionid=A%E0?a=%', '/app/home'],
  ['/kv/logged-out/reset?ui=1&e=2', '/logged-out/reset?ui=1&e=2'],
  ['/kv', '/'],
  ['/kv?profile=1', '/?profile=1'],
  ['/kv2020/a', '/kv2020/a'],
])('parses the address %s as %s', (address, read) => {
  const serializer = new TolerantUrlSerializer();
  expect(serializer.serialize(serializer.parse(address))).toBe(read);
});

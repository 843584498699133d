/*
 * Tests the sport list, the current sport and the drill categories together, with only the server
 * calls replaced. Each test gets fresh services whose list request stays open until the test sends
 * a reply, so it can act before and after loading.
 */
import { TestBed } from '@angular/core/testing';
import { type Observable, of, Subject, throwError } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { ApiService } from '../api.service';
import type { SportDefinition } from './sport-definition';
import { SportDefinitionsService } from './sport-definitions.service';
import { SportService } from './sport.service';

const sport = (id: number, name: string, more = '<liveSport>true</liveSport>') =>
  `<SportDefinition><SportCodeId>${id}</SportCodeId><PracticeSportName>${name}</PracticeSportName>
   <SubscriptionSportName>${name}</SubscriptionSportName><DrillsDirectory>${name}</DrillsDirectory>
   ${more}</SportDefinition>`;

/**
 * Of the two sports with id 1 the first stays, 'Gone' is dropped because it is not live, and
 * 'Support' stays by its name although it has no live flag.
 */
const list = `<SportDefinitions>
  ${sport(1011, 'Football', '<liveSport>true</liveSport><hasAIBot>false</hasAIBot>')}
  ${sport(1, 'Small Sided Games')}
  ${sport(1, 'Twice')}
  ${sport(2, 'Gone', '<liveSport>false</liveSport>')}
  ${sport(4278, 'Support', '')}
</SportDefinitions>`;

const entry = (name: string, userCategory: boolean) => ({ name, userCategory });
const categories = [
  {
    sportCodeId: 1,
    languages: [{ languageCode: 'en', sportCategories: [entry('a', true), entry('b', false)] }],
  },
];

let reply: Subject<{ body?: string }>;
const getKv = vi.fn((): Observable<typeof categories> => of(categories));
let sports: SportDefinitionsService;

beforeEach(() => {
  getKv.mockClear();
  reply = new Subject();
  const api = { getApiData: () => reply, getKv };
  TestBed.configureTestingModule({ providers: [{ provide: ApiService, useValue: api }] });
  sports = TestBed.inject(SportDefinitionsService);
});

it('offers the live sports and the help desk, each once', () => {
  reply.next({ body: list });
  expect(sports.getAllSports().map(({ sportName }) => sportName)).toEqual([
    'Football',
    'Small Sided Games',
    'Support',
  ]);
  // 'Soccer' is looked up as 'Football'. The list says false for the bot, but id 1011 is among the
  // sports that always have it.
  expect(sports.getSportByFolderName('Soccer')).toMatchObject({
    sportCodeId: 1011,
    hasAIBot: true,
  });
  // Only the first space becomes a hyphen, so the second one stays.
  expect(sports.getSportDefById(1)?.sportNameHypenated).toBe('Small-Sided Games');
  expect([sports.getSportName(99), sports.getFolderById(99)]).toEqual(['Sport', 'Sport']);
});

it('chooses a sport once the list has loaded, and reports only changes', async () => {
  const service = TestBed.inject(SportService);
  const current: (number | undefined)[] = [];
  service.currentSport.subscribe((one: Partial<SportDefinition>) => current.push(one.sportCodeId));
  service.nextCurrentSport(1);
  const sniffed = sports.snifSport('/app/drills/Football/a');
  expect(current).toEqual([undefined]);
  reply.next({ body: list });
  // The same id again emits nothing, while the unknown id 99 falls back to the first sport of the
  // list, 1011.
  service.nextCurrentSport(1);
  service.nextCurrentSport(99);
  expect(current).toEqual([undefined, 1, 1011]);
  expect((await sniffed)?.sportCodeId).toBe(1011);
});

// The unknown id 99 does not end the search: the name is tried next.
it.each([
  [{ sportCodeId: 99, sportName: 'Football' }, 1011],
  [{ sportFolder: 'Soccer' }, 1011],
  [{ sportFolder: 'Nowhere' }, undefined],
  [{}, undefined],
])('finds by %o the sport %s once the list has loaded', async (named, id) => {
  const found = sports.findSport(named);
  reply.next({ body: list });
  expect((await found)?.sportCodeId).toBe(id);
});

it('requests all categories once, again after a failure, and gives each form those of its sport', () => {
  const seen: unknown[] = [];
  // This fails during the first call, which clears the asking flag, so the second call sends a new
  // request.
  getKv.mockReturnValueOnce(throwError(() => 500));
  sports.getCategories(1, true, 'en').subscribe((value) => seen.push(value));
  sports.getCategories(2, false, 'en').subscribe((value) => seen.push(value));
  sports.getCategories(1, true, 'en');
  // The first form gets undefined, then its user category once the second call has loaded the
  // reply. Sport 2 has no entry and gets an empty list.
  expect(seen).toEqual([undefined, [entry('a', true)], []]);
  expect(getKv).toHaveBeenCalledTimes(2);
});

import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { ApiService, type ReadOptions } from '../core/api.service';
import { SportDefinitionsService } from '../core/sports/sport-definitions.service';
import { stripUnwantedHtml } from './folder-sports';
import { FolderSportsService } from './folder-sports.service';

const story = (text: string) => `[{"shortStory":"${text}","id":1}]`;

it.each([
  ['[{"id":1}]', [{ id: 1 }]],
  ['<html><body><content>no</content>[{"id":1}]</body></html>', [{ id: 1 }]],
  [`<div>${story('A "quick" start')}</div>`, [{ shortStory: 'A quick start', id: 1 }]],
  [`<div>${story('Two\r\nlines')}</div>`, [{ shortStory: 'Two lines', id: 1 }]],
  [`<div>${story('&lt;p&gt;Warm up&lt;/p&gt;')}</div>`, [{ shortStory: 'Warm up', id: 1 }]],
  ["<div>[{id: 1, name: 'x',}]</div>", [{ id: 1, name: 'x' }]],
  ['<p>The page could not be found</p>', []],
  ['', []],
])('finds the data in %s', (text, data) => {
  expect(stripUnwantedHtml(text)).toEqual(data);
});

afterEach(() => void vi.useRealTimers());

it.each([
  ['while it is fresh', 1, [7]],
  ['when it has expired', -1, [7, 8]],
])('shows the stored session of the week, %s', async (_, age, shown) => {
  vi.useFakeTimers();
  const stored = { body: '[7]', wasCached: 'cacheFirst', ttl: Date.now() + age };
  const getApiData = (_path: string, _query: object, { cacheFirst }: ReadOptions) =>
    of(cacheFirst ? stored : { body: '[8]' });
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: { getApiData } },
      { provide: SportDefinitionsService, useValue: {} },
    ],
  });
  const sport = { subscriptionSportName: 'Hockey', sportCodeId: 1001, drillsDirectory: 'Hockey' };
  const seen: unknown[] = [];
  TestBed.inject(FolderSportsService)
    .getSOW(sport)
    .subscribe((session) => session && seen.push(session));
  await vi.advanceTimersByTimeAsync(1000);
  expect(seen).toEqual(shown);
});

it('asks for the session of the week again after a failure, and does not report that there is none', async () => {
  vi.useFakeTimers();
  const replies = [{}, { body: '[7]' }];
  const getApiData = () => of(replies.shift());
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: { getApiData } },
      { provide: SportDefinitionsService, useValue: {} },
    ],
  });
  const sport = { subscriptionSportName: 'Hockey', sportCodeId: 1001, drillsDirectory: 'Hockey' };
  const seen: unknown[] = [];
  TestBed.inject(FolderSportsService)
    .getSOW(sport)
    .subscribe((session) => seen.push(session));
  await vi.advanceTimersByTimeAsync(5000);
  expect(seen).toEqual([undefined]);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(seen).toEqual([undefined, 7]);
});

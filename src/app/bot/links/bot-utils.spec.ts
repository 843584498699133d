import { TestBed } from '@angular/core/testing';
import { throwError } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { ApiService } from '../../core/api.service';
import { SETTINGS } from '../../core/settings';
import { BotSearchService } from '../tools/bot-search.service';
import { BotUtilsService } from './bot-utils.service';
import { VerifiedLinks } from './verified-links';

afterEach(() => void vi.useRealTimers());

it('repeats a failed check ever more rarely, without reporting errors, until the next message', async () => {
  vi.useFakeTimers();
  const getKv = vi.fn((..._call: unknown[]) => throwError(() => 500));
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: { getKv } },
      { provide: BotSearchService, useValue: {} },
      { provide: SETTINGS, useValue: { siteDomain: 'club.test' } },
      { provide: VerifiedLinks, useValue: { get: () => undefined } },
    ],
  });
  const links = TestBed.inject(BotUtilsService);
  const value = 'https://club.test/sketches/Hockey/openSketch/512';
  const say = () => links.checkLinks([{ type: 'text', text: { value, annotations: [] } }], 1001);
  const HOUR = 3_600_000;
  say();
  await vi.advanceTimersByTimeAsync(HOUR);
  expect(getKv).toHaveBeenCalledTimes(6);
  expect(getKv.mock.lastCall?.[2]).toMatchObject({ quiet: true });
  await vi.advanceTimersByTimeAsync(HOUR);
  expect(getKv).toHaveBeenCalledTimes(6);
  say();
  await vi.advanceTimersByTimeAsync(HOUR);
  expect(getKv).toHaveBeenCalledTimes(12);
});

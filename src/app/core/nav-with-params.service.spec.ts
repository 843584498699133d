import { PlatformLocation } from '@angular/common';
import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { AppPlatformLocation } from './app-platform-location';
import { NavWithParamsService } from './nav-with-params.service';

afterEach(() => history.replaceState(null, '', '/'));

it('puts a profile into the address of the shown page, and the time in front for the next one', () => {
  vi.useFakeTimers({ now: 5 });
  // The content viewer has put "/kv" before it.
  history.replaceState(null, '', '/kv/app/drills/second.jsp?a=1');
  TestBed.configureTestingModule({
    providers: [{ provide: PlatformLocation, useExisting: AppPlatformLocation }],
  });
  const service = TestBed.inject(NavWithParamsService);
  const changes: unknown[] = [];
  service.changed.subscribe((change) => changes.push(change));
  service.doNav({ profile: 2 });
  service.doNav({ profile: 3 });
  vi.useRealTimers();
  const page = '/app/drills/second.jsp';
  expect(changes).toEqual([
    { address: `${page}?profile=2`, before: `/kv${page}?a=1` },
    { address: `${page}?dt=5&profile=3`, before: `${page}?profile=2` },
  ]);
  expect(location.pathname + location.search).toBe(`${page}?dt=5&profile=3`);
});

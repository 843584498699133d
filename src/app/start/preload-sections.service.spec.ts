import { TestBed } from '@angular/core/testing';
import { lastValueFrom, of } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import { ITEM_SECTIONS } from '../item/sections';
import { VIEWER_SECTIONS } from '../viewer/sections';
import { PreloadSectionsService } from './preload-sections.service';

afterEach(() => vi.useRealTimers());

it.each([
  { who: 'somebody signed in', user: { userAccountId: 7 }, fetched: ['DRILL', 'clipboard', 'tab'] },
  { who: 'a guest', user: undefined, fetched: [] },
])('preloads for $who: $fetched', async ({ user, fetched }) => {
  // Loading the viewer's code takes real time.
  vi.useFakeTimers({ shouldAdvanceTime: true });
  const asked: string[] = [];
  const part = (name: string) => async () => {
    asked.push(name);
    return class {};
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: UserAccountService, useValue: { currentUser: () => ({ user }) } },
      { provide: VIEWER_SECTIONS, useValue: { slides: { DRILL: part('DRILL') }, openers: {} } },
      { provide: ITEM_SECTIONS, useValue: { takers: { clipboard: part('clipboard') } } },
    ],
  });
  const service = TestBed.inject(PreloadSectionsService);
  const load = () => {
    asked.push('tab');
    return of(undefined);
  };
  const loaded = lastValueFrom(service.preload({}, load));
  await vi.runAllTimersAsync();
  await loaded;
  expect(asked).toEqual(fetched);
});

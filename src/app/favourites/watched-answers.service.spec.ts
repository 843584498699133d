import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, of, throwError } from 'rxjs';
import { expect, it } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import { ApiService } from '../core/api.service';
import { WatchedAnswersService } from './watched-answers.service';

it('lists the question that was watched last first, and removes one only if the server says that it was deleted', () => {
  let statuses: Record<number, number> = {};
  const getKv = (_: string, { tId }: { tId: number }) =>
    tId in statuses
      ? throwError(() => ({ status: statuses[tId] }))
      : of({ threadId: tId, sportName: 'Hockey' });
  const account = {
    loggedInUser: new BehaviorSubject({ watchedThreads: [1, 2, 3] }),
    sportService: { currentSport: new BehaviorSubject({ sportCodeId: 1001, sportName: 'Hockey' }) },
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: { getKv } },
      { provide: UserAccountService, useValue: account },
    ],
  });
  const watched = TestBed.inject(WatchedAnswersService);
  let shown: number[] = [];
  statuses = { 3: 0 };
  watched.threads.subscribe((list) => (shown = list.map(({ threadId }) => threadId)));
  expect([shown, watched.hasFailed()]).toEqual([[2, 1], true]);
  statuses = {};
  watched.refresh();
  expect([shown, watched.hasFailed()]).toEqual([[3, 2, 1], false]);
  statuses = { 1: 0, 2: 404, 3: 503 };
  watched.refresh();
  expect([shown, watched.hasFailed()]).toEqual([[3, 1], false]);
});

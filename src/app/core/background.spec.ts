import { TestBed } from '@angular/core/testing';
import { NavigationEnd, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { TranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ApiService } from './api.service';
import { ConflictWithRecoveryService } from './conflict-with-recovery.service';
import { KeepAliveService } from './keep-alive.service';
import { PauseResumeService } from './pause-resume.service';

const MINUTE = 60_000;
const opened: string[] = [];
const router = { events: new Subject<unknown>(), url: '/' };
const open = async (path: string) => {
  opened.push(path);
  router.events.next(new NavigationEnd(1, path, path));
  return true;
};
const toast = { present: vi.fn(), dismiss: vi.fn(async () => true) };
const createToast = vi.fn(async () => toast);
const getKvText = vi.fn(() => new Subject());

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  opened.length = 0;
  TestBed.configureTestingModule({
    providers: [
      { provide: Router, useValue: router },
      { provide: NavController, useValue: { navigateRoot: open, navigateForward: open } },
      { provide: ToastController, useValue: { create: createToast } },
      { provide: TranslateService, useValue: { instant: (key: string) => key } },
      { provide: ApiService, useValue: { getKvText } },
    ],
  });
});
afterEach(() => vi.useRealTimers());

it('keeps the session alive every ten minutes, counted from the last start', async () => {
  const keepAlive = TestBed.inject(KeepAliveService);
  keepAlive.setUpTimeAjaxTimeOut();
  await vi.advanceTimersByTimeAsync(9 * MINUTE);
  keepAlive.setUpTimeAjaxTimeOut();
  await vi.advanceTimersByTimeAsync(29 * MINUTE);
  const numbers = getKvText.mock.calls.map((call: unknown[]) => call[1]);
  expect(numbers).toEqual([{ alive: 0 }, { alive: 1 }]);
});

it('shows one recovery toast at a time, and none for silent reports', async () => {
  const conflicts = TestBed.inject(ConflictWithRecoveryService);
  conflicts.wsReport({ responseBody: 'conflict with recovery' }, true);
  expect(createToast).not.toHaveBeenCalled();
  conflicts.wsReport({});
  conflicts.wsReport({});
  await vi.advanceTimersByTimeAsync(5000);
  expect(createToast).toHaveBeenCalledTimes(1);
  expect(toast.dismiss).toHaveBeenCalledTimes(1);
  conflicts.wsReport({});
  await vi.advanceTimersByTimeAsync(0);
  expect(createToast).toHaveBeenCalledTimes(2);
});

describe('the app returns from the background', () => {
  it.each([
    [29, []],
    [31, ['/app/skeleton', '/']],
  ])('after %s minutes it opens %j', async (minutes, expected) => {
    const phone = TestBed.inject(PauseResumeService);
    phone.notePause();
    await vi.advanceTimersByTimeAsync(minutes * MINUTE);
    void phone.checkNeedRefresh();
    await vi.advanceTimersByTimeAsync(0);
    expect(opened).toEqual(expected);
  });
});

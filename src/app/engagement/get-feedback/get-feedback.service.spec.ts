/*
 * Checks when the service opens the question about the app: not for a new member, and once for a
 * longer-standing one. The overlay is replaced by a mock that creates the real first step, whose
 * constructor notes that the question was seen. The mocked account reports no actions throughout,
 * so the silence on the last visit can't come from there.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../../account/user-account.service';
import { UserActionService } from '../../account/user-action.service';
import { AnalyticsService } from '../../core/analytics.service';
import { OverlayService } from '../../ui/modal/overlay.service';
import { PromptScheduler } from '../../ui/modal/prompt-scheduler.service';
import { GetFeedbackOneComponent } from './get-feedback-one.component';
import { GetFeedbackService } from './get-feedback.service';

const open = vi.fn(async () => void TestBed.createComponent(GetFeedbackOneComponent));
const recordUserAction = vi.fn();

beforeEach(() => {
  // The mocks are shared by the whole module, so their calls are cleared before a test counts
  // them.
  vi.clearAllMocks();
  const media = { matches: false, addEventListener: vi.fn(), removeEventListener: vi.fn() };
  vi.stubGlobal('matchMedia', () => media);
  vi.useFakeTimers();
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: AnalyticsService, useValue: {} },
      { provide: OverlayService, useValue: { open } },
      { provide: PromptScheduler, useValue: { askLater: (show: () => unknown) => show() } },
      { provide: UserAccountService, useValue: { currentUser: () => ({ user: {} }) } },
      { provide: UserActionService, useValue: { getActions: () => of({}), recordUserAction } },
    ],
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('asks users only once how they like the app, and new members not yet', async () => {
  const service = TestBed.inject(GetFeedbackService);
  const chooseSport = async (memberDays: number) => {
    const asked = service.comesToSport(memberDays);
    // The clock has to move before `asked` is awaited, because the fake timers don't advance on
    // their own.
    await vi.advanceTimersByTimeAsync(15_000);
    await asked;
    return open.mock.calls.length;
  };
  expect(await chooseSport(3)).toBe(0);
  expect(await chooseSport(40)).toBe(1);
  // The count is a running total, so a second 1 means that nothing more was opened.
  expect(await chooseSport(40)).toBe(1);
  expect(recordUserAction.mock.calls).toEqual([['seenUserFeedback']]);
});

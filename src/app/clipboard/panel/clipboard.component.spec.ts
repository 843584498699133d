import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { BehaviorSubject, of } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { UserActionService } from '../../account/user-action.service';
import { AlertService } from '../../core/alert.service';
import { AnalyticsService } from '../../core/analytics.service';
import { SETTINGS } from '../../core/settings';
import { ToastService } from '../../core/toast.service';
import { RightBarService } from '../../frame/right-bar.service';
import { PlanOptionsService } from '../../planner/options/plan-options.service';
import { PlannerUtilService } from '../../planner/planner-util.service';
import { RecentPlansService } from '../../planner/recent-plans.service';
import { PlanPrintingService } from '../../printing/plan-printing.service';
import { OverlayService } from '../../ui/modal/overlay.service';
import { ClipboardService } from '../clipboard.service';
import { ClipboardComponent } from './clipboard.component';

beforeEach(() => {
  vi.useFakeTimers();
  // The test page has no layout.
  HTMLElement.prototype.checkVisibility = () => true;
});
afterEach(() => vi.useRealTimers());

it.each([
  { isUsed: false, isBusy: false, times: 1 },
  { isUsed: true, isBusy: false, times: 0 },
  { isUsed: false, isBusy: true, times: 0 },
])(
  'opens the options by itself only 3 s after the panel has opened: %o',
  async ({ isUsed, isBusy, times }) => {
    const used = new BehaviorSubject<object | false>(isUsed && {});
    const choose = vi.fn(async () => undefined);
    const overlays = { isBusy: async () => isBusy };
    const clipboard = { getClipboard: () => of(), getClipSaving: () => of(), isUnread: () => of() };
    const others = [AlertService, AnalyticsService, ToastService, RightBarService];
    const useless = { logEvent: () => undefined };
    TestBed.configureTestingModule({
      providers: [
        { provide: ClipboardService, useValue: { ...clipboard, refresh: () => undefined } },
        {
          provide: UserActionService,
          useValue: { hasAction: () => used, recordUserAction: () => undefined },
        },
        { provide: PlanOptionsService, useValue: { choose } },
        { provide: OverlayService, useValue: overlays },
        { provide: SETTINGS, useValue: {} },
        ...[...others, PlannerUtilService, PlanPrintingService, RecentPlansService].map(
          (provide) => ({ provide, useValue: useless }),
        ),
        { provide: TranslateService, useValue: useless },
      ],
    });
    const template = '<button #optionsButton></button>';
    TestBed.overrideComponent(ClipboardComponent, { set: { template, imports: [] } });
    const panel = TestBed.createComponent(ClipboardComponent);
    panel.detectChanges();
    await vi.advanceTimersByTimeAsync(2900);
    expect(choose).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(200);
    expect(choose).toHaveBeenCalledTimes(times);
    // Every other action that the user does brings the answer again.
    overlays.isBusy = async () => false;
    used.next(isUsed && {});
    await vi.advanceTimersByTimeAsync(5000);
    expect(choose).toHaveBeenCalledTimes(times);
  },
);

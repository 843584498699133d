import { inject, Service } from '@angular/core';
import { LoadingOverlayService } from '../core/loading-overlay.service';
import { ToastService } from '../core/toast.service';
import { PlanRecordService, withAllFields } from '../plans/plan-record.service';
import type { PlanSummary } from '../plans/published-plan';
import { isDocument } from '../plans/summary/summary-rules';
import { PlanPrintingService } from '../printing/plan-printing.service';
import { PhoneViewerService } from './phone-viewer/phone-viewer.service';
import { PlannerUtilService } from './planner-util.service';

/**
 * Opens saved plans in the phone view or the editor, depending on the screen, and uploaded
 * documents as files.
 */
@Service()
export class OpenSessionService {
  private readonly phone = inject(PhoneViewerService);
  private readonly planner = inject(PlannerUtilService);
  private readonly printing = inject(PlanPrintingService);
  private readonly records = inject(PlanRecordService);
  private readonly toasts = inject(ToastService);
  private readonly waiting = inject(LoadingOverlayService);

  /**
   * Without the plan's record from a list, `known`, it is loaded first. The user may leave before
   * that, and then the plan doesn't open.
   */
  async open(planId: number, known?: PlanSummary): Promise<void> {
    // The phone view would show the plan without its unsaved changes.
    if (this.phone.isNeeded() && (await this.planner.isUnfinished(planId))) {
      return this.planner.restore();
    }
    const plan = known ?? (await this.waiting.duringUnlessLeft(() => this.records.find(planId)));
    if (plan === 'left') return;
    if (!plan) void this.toasts.presentToast('This plan did not load');
    else if (plan !== 'gone' && isDocument(plan)) await this.printing.openPDF(withAllFields(plan));
    else if (this.phone.isNeeded()) {
      // The record's title and picture show while the plan is loading.
      const shown =
        plan === 'gone' ? {} : { session: withAllFields({ ...plan, sessionEntityId: planId }) };
      await this.phone.open({ sessionEntityId: planId, ...shown });
    } else await this.planner.load(planId);
  }
}

/*
 * Opens the report dialog in an overlay and turns its result into a yes or no for the caller, with
 * a thank-you after a sent report.
 */
import { inject, Service } from '@angular/core';
import { AlertService } from '../../core/alert.service';
import { OverlayService } from '../../ui/modal/overlay.service';
import type { ReportedType } from './report';
import { ReportCommentComponent } from './report-comment.component';

@Service()
export class ReportService {
  private readonly overlays = inject(OverlayService);
  private readonly alerts = inject(AlertService);

  /** Opens the dialog and thanks the user afterwards. Resolves to true if a report was sent. */
  async report(type: ReportedType, data: object, thanks: string): Promise<boolean> {
    const { data: sent } = await this.overlays.open({
      component: ReportCommentComponent,
      componentProps: { type, data, showDuplicate: false },
      cssClass: 'inset-modal',
    });
    // The thanks are not awaited, so the caller gets its answer while the alert may still be open.
    // Closing without a result gives false and no alert.
    if (sent) void this.alerts.say(thanks, 'Thank you', 'Ok');
    return !!sent;
  }
}

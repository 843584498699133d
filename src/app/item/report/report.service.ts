import { inject, Service } from '@angular/core';
import { AlertService } from '../../core/alert.service';
import { oneAtATime } from '../../core/one-at-a-time';
import type { ReportedType } from './report';
import { OverlayService } from '../../ui/modal/overlay.service';

@Service()
export class ReportService {
  private readonly overlays = inject(OverlayService);
  private readonly alerts = inject(AlertService);

  /** Opens the dialog and thanks the user afterwards. Resolves to true if a report was sent. */
  readonly report = oneAtATime((type: ReportedType, data: object, thanks: string) =>
    this.ask(type, data, thanks),
  );

  private async ask(type: ReportedType, data: object, thanks: string): Promise<boolean> {
    const { ReportCommentComponent } = await import('./report-comment.component');
    const { data: sent } = await this.overlays.open({
      component: ReportCommentComponent,
      componentProps: { type, data, showDuplicate: false },
      cssClass: 'inset-modal',
    });
    if (sent) void this.alerts.say(thanks, 'Thank you', 'Ok');
    return !!sent;
  }
}

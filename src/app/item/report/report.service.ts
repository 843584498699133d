import { inject, Service } from '@angular/core';
import { AlertService } from '../../core/alert.service';
import { oneAtATime } from '../../core/one-at-a-time';
import type { ReportedType } from './report';
import { OverlayService } from '../../ui/modal/overlay.service';

/** Lets the user report a comment or a user-made item to the staff. */
@Service()
export class ReportService {
  private readonly overlays = inject(OverlayService);
  private readonly alerts = inject(AlertService);

  /** Whether a report went out; the user is thanked for it. */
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

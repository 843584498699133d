import { inject, Service } from '@angular/core';
import { PopoverController } from '@ionic/angular/popover-controller';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../../core/api.service';
import { LoadingOverlayService } from '../../../core/loading-overlay.service';
import { ToastService } from '../../../core/toast.service';
import { PlanPrintingService } from '../../../printing/plan-printing.service';
import type { PlanSummary } from '../../published-plan';
import type { StaffAction } from './session-admin-options.component';

/** What the page itself has to do after a staff tool. */
export type StaffWish = 'view' | 'editSummary' | 'makeThumbnail' | 'newThumbnail' | undefined;

const ALL_PICTURES = '/thumbnail/upload/sessions/*';

/** Tools for those who look after the library. */
@Service()
export class StaffToolsService {
  private readonly api = inject(ApiService);
  private readonly overlay = inject(LoadingOverlayService);
  private readonly popovers = inject(PopoverController);
  private readonly printing = inject(PlanPrintingService);
  private readonly toasts = inject(ToastService);

  async open(event: Event, session: PlanSummary): Promise<StaffWish> {
    const { SessionAdminOptionsComponent } = await import('./session-admin-options.component');
    const popover = await this.popovers.create({
      component: SessionAdminOptionsComponent,
      componentProps: { session },
      event,
      mode: 'ios',
      cssClass: 'sessionOptions',
      htmlAttributes: { 'aria-label': 'Staff tools' },
    });
    await popover.present();
    const { data } = await popover.onDidDismiss<StaffAction>();
    return data && this.run(data, session);
  }

  private async run(action: StaffAction, session: PlanSummary): Promise<StaffWish> {
    const { resourceLocation, sessionEntityId } = session;
    switch (action) {
      case 'view':
      case 'editSummary':
        return action;
      case 'regenerateThumb':
        return 'makeThumbnail';
      case 'republish':
        return this.republish(sessionEntityId);
      case 'preview':
        await this.printing.showPreview({ sessionEntityId });
        return undefined;
      case 'clearCloudFront':
        await this.clearCopies(ALL_PICTURES);
        return undefined;
      case 'newThumb':
        // The new picture has an address of its own; only documents keep theirs.
        if (resourceLocation)
          await this.clearCopies(`/thumbnail${resourceLocation.split('/i/')[0]}*`);
        return 'newThumbnail';
    }
  }

  private async republish(sessionEntityId: number): Promise<StaffWish> {
    const result = await this.printing.republish(sessionEntityId);
    if (!result) return undefined;
    const isDone = result === 'uploadSuccess';
    void this.toasts.presentToast(isDone ? 'Sucessfully uploaded' : 'Upload Error');
    return 'newThumbnail';
  }

  /** Has the delivery network fetch the pictures anew; false when it was not asked. */
  private async clearCopies(paths: string): Promise<boolean> {
    const query = { invalidationList: `${paths},` };
    const request = this.api.getKvText('adminapp/CloudFront/InvalidateCloudFrontObject.do', query);
    const reply = await this.overlay.during(() => firstValueFrom(request).catch(() => ''));
    return !!reply;
  }
}

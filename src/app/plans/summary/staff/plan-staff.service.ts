/*
 * Opens the staff menu for one plan and runs the tool picked there. Some tools finish here, such
 * as the preview or the clearing of stored pictures; the others end in a wish that goes back to
 * the plan's page, which holds the editor and the lists to refresh. An undefined wish leaves the
 * page as it is.
 */
import { inject, Service } from '@angular/core';
import { LoadingOverlayService } from '../../../core/loading-overlay.service';
import { ToastService } from '../../../core/toast.service';
import { SavedPlanService } from '../../../planner/saved-plan.service';
import { PlanPrintingService } from '../../../printing/plan-printing.service';
import { OverlayService } from '../../../ui/modal/overlay.service';
import type { PlanSummary } from '../../published-plan';
import type { StaffAction } from './session-admin-options.component';

/** What the plan's page has to do after a staff tool has finished. */
export type StaffWish = 'view' | 'editSummary' | 'makeThumbnail' | 'newThumbnail' | undefined;

const ALL_PICTURES = '/thumbnail/upload/sessions/*';

/** Tools for staff who maintain the library. */
@Service()
export class PlanStaffService {
  private readonly overlay = inject(LoadingOverlayService);
  private readonly overlays = inject(OverlayService);
  private readonly printing = inject(PlanPrintingService);
  private readonly saved = inject(SavedPlanService);
  private readonly toasts = inject(ToastService);

  /**
   * The menu's code is imported on the first call, since the import at the top brings in only a
   * type. If nothing was chosen, run is skipped.
   */
  async open(event: Event, session: PlanSummary): Promise<StaffWish> {
    const { SessionAdminOptionsComponent: menu } =
      await import('./session-admin-options.component');
    const action = await this.overlays.choose<StaffAction>(event, menu, { session }, 'Staff tools');
    return action && this.run(action, session);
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
        await this.printing.showPreview({ sessionEntityId }, session);
        return undefined;
      case 'clearCloudFront':
        await this.clear(ALL_PICTURES);
        return undefined;
      // The menu has already stored the picture by now, so only old copies are left to drop. A
      // location of '/a/b/i/c' gives the pattern '/thumbnail/a/b*'.
      case 'newThumb':
        // Only documents need this: their new picture has the same address as the old one.
        if (resourceLocation) await this.clear(`/thumbnail${resourceLocation.split('/i/')[0]}*`);
        return 'newThumbnail';
    }
  }

  private clear(pictures: string): Promise<void> {
    return this.overlay.during(() => this.saved.dropCopies(pictures));
  }

  private async republish(sessionEntityId: number): Promise<StaffWish> {
    const result = await this.printing.republish(sessionEntityId);
    // Without a result there is neither a toast nor a refresh. Any other result than
    // 'uploadSuccess' shows the error toast, yet still returns 'newThumbnail'.
    if (!result) return undefined;
    const isDone = result === 'uploadSuccess';
    void this.toasts.presentToast(isDone ? 'Sucessfully uploaded' : 'Upload Error');
    return 'newThumbnail';
  }
}

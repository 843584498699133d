import { inject, Service } from '@angular/core';
import { ToastService } from '../../core/toast.service';
import { FolderUtilsService } from '../../folders/folder-utils.service';
import type { SessionEntityBean } from '../../plan/session-plan';
import { PlanSharingService } from '../../plans/plan-sharing.service';
import { PlanPrintingService } from '../../printing/plan-printing.service';
import type { AnchorEvent } from '../../ui/modal/anchor';
import { OverlayService } from '../../ui/modal/overlay.service';
import type { PlanAction, PlanChoice } from './plan-choices';
import { PlannerFileMenuComponent } from './planner-file-menu.component';

/** Opens the menu of a plan, and carries out the actions that work the same in all views. */
@Service()
export class PlanOptionsService {
  private readonly folders = inject(FolderUtilsService);
  private readonly overlays = inject(OverlayService);
  private readonly printing = inject(PlanPrintingService);
  private readonly sharing = inject(PlanSharingService);
  private readonly toasts = inject(ToastService);

  /** Returns undefined if the user closes the menu. */
  async choose(anchor: AnchorEvent, choices: PlanChoice[]): Promise<PlanAction | undefined> {
    return this.overlays.choose(anchor, PlannerFileMenuComponent, { choices }, 'Plan menu');
  }

  /** Prints or shares the plan. */
  async run(action: PlanAction, plan: SessionEntityBean): Promise<void> {
    const actions: { [Key in PlanAction]?: () => unknown } = {
      printPreview: () => this.printing.showPreview({ sessionData: plan }, plan),
      regenThumb: async () => {
        const isStored = await this.printing.makePicture(plan);
        if (!isStored) void this.toasts.presentToast('The thumbnail could not be saved');
      },
      printPDF: () => this.printing.printPDF(plan),
      printPDFForceNew: () => this.printing.printPDF({ ...plan, publishedSessionUrl: '' }),
      share: () => this.sharing.share(plan),
      sharePlan: () => this.sharing.sharePlan(plan),
      web: () => this.sharing.publishWeb(plan),
      mail: () => this.sharing.mail(plan),
    };
    await actions[action]?.();
  }

  /** Asks whether to delete the plan. Resolves to true if it was deleted. */
  async delete(plan: SessionEntityBean): Promise<boolean> {
    return (await this.folders.deleteSession(plan)) === 'complete';
  }
}

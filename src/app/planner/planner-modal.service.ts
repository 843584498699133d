import { inject, Service } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { PlannerEditingService } from './editor/editing/planner-editing.service';
import type { PlanEnd, PlanInWork } from './plan-in-work';
import type { PlannerParent } from './planner-parent';

/** The only way into the plan editor. */
@Service()
export class PlannerModalService {
  private readonly modals = inject(ModalController);
  private readonly editing = inject(PlannerEditingService);

  /** Resolves when the editor has closed. */
  async open(work: PlanInWork, adminUser: boolean, parent: PlannerParent): Promise<PlanEnd> {
    const { plan, isOwner } = work;
    const { PlannerComponent } = await import('./editor/planner.component');
    const modal = await this.modals.create({
      component: PlannerComponent,
      componentProps: {
        ...{ sessionEntityBean: plan, templateName: plan.template, work },
        ...{ adminUser, isOwner, parent },
      },
      cssClass: 'plannerModal',
      htmlAttributes: { 'aria-label': plan.title || 'Session plan' },
      backdropDismiss: !plan.publishedPage,
      // Whichever way the editor closes, the text that is being typed belongs to the plan.
      canDismiss: async () => {
        this.editing.updateEditing();
        return true;
      },
    });
    await modal.present();
    return (await modal.onDidDismiss<PlanEnd>()).data ?? work.end;
  }

  /** For developers: the editor without a plan. */
  async yee(): Promise<void> {
    const { PlannerComponent } = await import('./editor/planner.component');
    const modal = await this.modals.create({ component: PlannerComponent });
    await modal.present();
    await modal.onDidDismiss();
  }
}

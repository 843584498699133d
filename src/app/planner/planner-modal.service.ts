import { inject, Service } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { PlannerEditingService } from './editor/editing/planner-editing.service';
import type { PlanEnd, OpenPlan } from './open-plan';
import type { PlannerParent } from './planner-parent';

/** Opens the plan editor. Nothing else does. */
@Service()
export class PlannerModalService {
  private readonly modals = inject(ModalController);
  private readonly editing = inject(PlannerEditingService);

  /** Resolves when the editor has closed. */
  async open(openPlan: OpenPlan, adminUser: boolean, parent: PlannerParent): Promise<PlanEnd> {
    const { plan } = openPlan;
    const { PlannerComponent } = await import('./editor/planner.component');
    const modal = await this.modals.create({
      component: PlannerComponent,
      componentProps: {
        sessionEntityBean: plan,
        templateName: plan.template,
        openPlan,
        adminUser,
        parent,
      },
      cssClass: 'plannerModal',
      htmlAttributes: { 'aria-label': plan.title || 'Session plan' },
      backdropDismiss: !plan.publishedPage,
      // However the editor is closed, the text being typed is added to the plan.
      canDismiss: async () => {
        this.editing.updateEditing();
        return true;
      },
    });
    await modal.present();
    return (await modal.onDidDismiss<PlanEnd>()).data ?? openPlan.end;
  }

  /** For developers: opens the editor without a plan. */
  async yee(): Promise<void> {
    const { PlannerComponent } = await import('./editor/planner.component');
    const modal = await this.modals.create({ component: PlannerComponent });
    await modal.present();
    await modal.onDidDismiss();
  }
}

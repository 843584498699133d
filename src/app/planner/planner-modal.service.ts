import { inject, Service } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { PlannerEditingService } from './editor/editing/planner-editing.service';
import type { PlannerParent } from './planner-parent';
import type { SessionEntityBean } from '../plan/session-plan';

/** The only way into the plan editor. */
@Service()
export class PlannerModalService {
  private readonly modals = inject(ModalController);
  private readonly editing = inject(PlannerEditingService);

  /** Resolves when the editor has closed: with the plan after a save, else without data. */
  async open(
    sessionEntityBean: SessionEntityBean,
    templateName: string,
    adminUser: boolean,
    isOwner: boolean,
    parent: PlannerParent,
  ): Promise<{ data?: SessionEntityBean; role?: string }> {
    const { PlannerComponent } = await import('./editor/planner.component');
    const modal = await this.modals.create({
      component: PlannerComponent,
      componentProps: { sessionEntityBean, templateName, adminUser, isOwner, parent },
      cssClass: 'plannerModal',
      htmlAttributes: { 'aria-label': sessionEntityBean.title || 'Session plan' },
      backdropDismiss: !sessionEntityBean.publishedPage,
      // Whichever way the editor closes, the text that is being typed belongs to the plan.
      canDismiss: async () => {
        this.editing.updateEditing();
        return true;
      },
    });
    await modal.present();
    return modal.onDidDismiss<SessionEntityBean>();
  }
}

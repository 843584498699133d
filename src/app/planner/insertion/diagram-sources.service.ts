import { inject, Service } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { FabService } from '../../ui/fab.service';
import type { DiagramSource } from './insert-diagram.component';

const TABS = { drills: 'drills', media: 'folders' };

/** Leads to the places where the user finds a diagram for a plan. */
@Service()
export class DiagramSourcesService {
  private readonly fab = inject(FabService);
  private readonly modals = inject(ModalController);
  private readonly nav = inject(NavController);

  /** Nothing when the user changed their mind. */
  async choose(): Promise<DiagramSource | undefined> {
    const { InsertDiagramComponent } = await import('./insert-diagram.component');
    const modal = await this.modals.create({
      component: InsertDiagramComponent,
      cssClass: 'addNewBlock',
    });
    await modal.present();
    return (await modal.onWillDismiss<DiagramSource>()).data;
  }

  async goTo(source: DiagramSource): Promise<void> {
    // It may have been open since the plan was begun by it.
    this.fab.setVisilibility('closeIfOpen');
    if (source === 'search') {
      await this.nav.navigateRoot('/app/search/');
      return;
    }
    const tab = TABS[source];
    if (this.fab.currentTab.value !== tab) this.fab.tabSetter.next(tab);
  }
}

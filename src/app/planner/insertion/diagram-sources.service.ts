import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { FabService } from '../../ui/fab.service';
import type { DiagramSource } from './insert-diagram.component';
import { OverlayService } from '../../ui/modal/overlay.service';

const TABS = { drills: 'drills', media: 'folders' };

/** Leads to the places where the user finds a diagram for a plan. */
@Service()
export class DiagramSourcesService {
  private readonly fab = inject(FabService);
  private readonly overlays = inject(OverlayService);
  private readonly nav = inject(NavController);

  /** Nothing when the user changed their mind. */
  async choose(): Promise<DiagramSource | undefined> {
    const { InsertDiagramComponent } = await import('./insert-diagram.component');
    const { data } = await this.overlays.open<DiagramSource>({
      component: InsertDiagramComponent,
      cssClass: 'addNewBlock',
    });
    return data;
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

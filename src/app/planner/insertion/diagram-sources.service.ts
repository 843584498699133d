import { inject, Service } from '@angular/core';
import { frontPage } from '../../core/focus/in-use';
import { renewPress, titleIn } from '../../core/focus/last-used-element';
import { focusWhenReady } from '../../core/focus/opened';
import { SearchLauncher } from '../../frame/tabs/search-box/search-launcher.service';
import { BackNavigationService } from '../../ui/back-navigation.service';
import { FabService } from '../../ui/fab.service';
import { OverlayService } from '../../ui/modal/overlay.service';
import { type DiagramSource, InsertDiagramComponent } from './insert-diagram.component';

const TABS = { drills: 'drills', media: 'folders' };

/** Lets the user choose where to look for a diagram, and opens that tab or the search. */
@Service()
export class DiagramSourcesService {
  private readonly fab = inject(FabService);
  private readonly overlays = inject(OverlayService);
  private readonly searches = inject(SearchLauncher);
  private readonly backNavigation = inject(BackNavigationService);

  /** Returns undefined if the user cancels. */
  async choose(): Promise<DiagramSource | undefined> {
    const { data } = await this.overlays.open<DiagramSource>({
      component: InsertDiagramComponent,
      cssClass: 'addNewBlock',
    });
    return data;
  }

  async goTo(source: DiagramSource): Promise<void> {
    // The floating menu may still be open from starting the plan.
    this.fab.setVisilibility('closeIfOpen');
    if (source === 'search') renewPress();
    // The plan may have been opened from a dialog, which would cover the tab.
    if (!(await this.backNavigation.closeOverlays())) return;
    if (source === 'search') return this.searches.search('');
    const tab = TABS[source];
    const page = frontPage();
    if (!this.fab.hasTabs() || this.fab.currentTab.value !== tab) {
      renewPress();
      this.fab.openTab(tab);
    } else if (page) focusWhenReady(() => titleIn(page));
  }
}

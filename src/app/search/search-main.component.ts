import { Component, computed, effect, inject, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { UserActionService } from '../account/user-action.service';
import { termInAddress } from '../frame/search-address';
import { SectionServices } from '../frame/sections';
import { injectRouteParams } from '../ui/route-params';
import { SplitViewComponent } from '../viewer/split-view/split-view.component';
import { SearchComponent } from './page/search.component';
import { SearchService } from './search.service';

/** The search tab: results, and beside them the open item. */
@Component({
  selector: 'app-search-main',
  imports: [SearchComponent, SplitViewComponent, TranslatePipe],
  template: `
    <app-split-view [column]="column" [heading]="'tabs.search' | translate" stack="rightSideNav">
      <app-search [searchTerm]="searchTerm()" />
    </app-split-view>
  `,
})
export class SearchMainComponent {
  protected readonly column = inject(SearchService);
  private readonly params = injectRouteParams<{ searchTerm?: string }>(() => SearchMainComponent);
  protected readonly searchTerm = computed(() => termInAddress(this.params().searchTerm));

  constructor() {
    const actions = inject(UserActionService);
    const sections = inject(SectionServices);
    effect(() => {
      this.searchTerm();
      untracked(() => actions.recordUserAction('usedSearch'));
      void sections.get('levelUp').then((levelUp) => levelUp?.getlevelUp());
    });
  }
}

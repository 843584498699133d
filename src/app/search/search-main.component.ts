import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SplitViewComponent } from '../viewer/split-view/split-view.component';
import { SearchComponent } from './page/search.component';
import { SearchService } from './search.service';

/** The search tab: what was found, and beside it what is open of that. */
@Component({
  selector: 'app-search-main',
  imports: [SearchComponent, SplitViewComponent, TranslatePipe],
  template: `
    <app-split-view [column]="column" [heading]="'tabs.search' | translate" stack="rightSideNav">
      <app-search />
    </app-split-view>
  `,
})
export class SearchMainComponent {
  protected readonly column = inject(SearchService);
}

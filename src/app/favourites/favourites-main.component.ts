/*
 * Puts the favourites list into a split view and decides when its data is refreshed: on every
 * entry but the first, and when whenReturned calls back while the page is visible. Both ways
 * update the marked items and the watched answers together.
 */
import { Component, ElementRef, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { whenReturned } from '../core/offline.service';
import { UserFavouritesService } from '../item/favourites/user-favourites.service';
import { SplitViewComponent } from '../viewer/split-view/split-view.component';
import { FavouritesComponent } from './favourites.component';
import { FavouritesService } from './favourites.service';
import { WatchedAnswersService } from './watched-answers.service';

/** The favourites tab: the items that the user has marked, and the open one beside them. */
@Component({
  selector: 'app-favourites-main',
  imports: [FavouritesComponent, SplitViewComponent, TranslatePipe],
  template: `
    <app-split-view
      [column]="column"
      [heading]="'tabs.favourites' | translate"
      stack="rightSideNavFave"
      [isOfSport]="true"
    >
      <app-favourites />
    </app-split-view>
  `,
})
export class FavouritesMainComponent {
  private readonly marked = inject(UserFavouritesService);
  private readonly watched = inject(WatchedAnswersService);
  protected readonly column = inject(FavouritesService);

  private isFirstVisit = true;

  constructor() {
    const host: HTMLElement = inject(ElementRef).nativeElement;
    whenReturned(() => {
      // The page can stay alive while it is hidden. It needs no refresh then, because the next
      // entry brings one.
      if (host.checkVisibility()) this.refresh();
    });
  }

  ionViewWillEnter(): void {
    // The first entry comes right after the page is created, when its parts subscribe to the data
    // anyway.
    if (!this.isFirstVisit) this.refresh();
    this.isFirstVisit = false;
  }

  private refresh(): void {
    this.marked.refresh();
    this.watched.refresh();
  }
}

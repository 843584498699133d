import { Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter } from 'rxjs';
import { AnalyticsService } from '../../core/analytics.service';
import { FabService } from '../../ui/fab.service';
import { IconComponent } from '../../ui/icon/icon.component';
import { AdvertService } from '../advert.service';
import { injectBoast, injectStores, injectStoreTrack } from '../store-links';
import { UserHistory } from '../user-history.service';

/** The banner above all pages that reminds of the phone app, now and then. */
@Component({
  selector: 'app-toolbar-top',
  imports: [IconComponent],
  templateUrl: './toolbar-top.component.html',
  styleUrl: './toolbar-top.component.scss',
})
export class ToolbarTopComponent {
  /** Nobody gets an app while the connection is lost. */
  readonly thinkWeOnline = input(true);

  private readonly advert = inject(AdvertService);
  private readonly analytics = inject(AnalyticsService);
  private readonly history = inject(UserHistory);
  protected readonly boast = injectBoast();
  protected readonly stores = injectStores();
  protected readonly appStoreTrack = injectStoreTrack();
  protected readonly show = signal(false);
  protected readonly isShown = computed(() => this.show() && this.thinkWeOnline());
  private isCounted = false;

  constructor() {
    const fab = inject(FabService);
    effect(() => {
      if (this.isShown() && !fab.isFanOpen()) untracked(() => this.count());
    });
    this.advert.showToolbar
      .pipe(filter(Boolean), takeUntilDestroyed())
      .subscribe(() => this.appear());
  }

  private appear(): void {
    // The wish is granted: nobody who listens later is to grant it again.
    this.advert.showToolbar.next(false);
    this.isCounted = false;
    this.show.set(true);
  }

  /** Once it can be seen; else it is due again. */
  private count(): void {
    if (this.isCounted) return;
    this.isCounted = true;
    this.history.note('shownAppAdvert');
    this.analytics.logEvent('shown_advert_toolbar');
  }

  protected close(): void {
    this.show.set(false);
  }

  protected seeMore(): void {
    this.close();
    this.analytics.logEvent('app_advert_see_more');
    void this.advert.openAdvert();
  }
}

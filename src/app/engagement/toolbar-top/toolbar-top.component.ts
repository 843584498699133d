import { Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter } from 'rxjs';
import { AnalyticsService } from '../../core/analytics.service';
import { FabService } from '../../ui/fab.service';
import { IconComponent } from '../../ui/icon/icon.component';
import { AdvertService } from '../advert.service';
import { injectBoast, injectStores, injectStoreTrack } from '../store-links';
import { UserHistory } from '../user-history.service';

/** The banner above all pages that advertises the phone app. */
@Component({
  selector: 'app-toolbar-top',
  imports: [IconComponent],
  templateUrl: './toolbar-top.component.html',
  styleUrl: './toolbar-top.component.scss',
})
export class ToolbarTopComponent {
  /** The banner is hidden while the device is offline. */
  readonly thinkWeOnline = input(true);

  private readonly advert = inject(AdvertService);
  private readonly analytics = inject(AnalyticsService);
  private readonly userHistory = inject(UserHistory);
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
    // Reset the request, so that a component created later doesn't show the banner again.
    this.advert.showToolbar.next(false);
    this.isCounted = false;
    this.show.set(true);
  }

  /** Counts the banner as shown once it is visible. Otherwise it will be shown another time. */
  private count(): void {
    if (this.isCounted) return;
    this.isCounted = true;
    this.userHistory.note('shownAppAdvert');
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

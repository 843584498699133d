import { Component, computed, inject, input, signal } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { injectSport } from '../../account/signed-in';
import { UserActionService } from '../../account/user-action.service';
import type { UserDetails } from '../../account/user-details';
import { AnalyticsService } from '../../core/analytics.service';
import { SETTINGS } from '../../core/settings';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectMedia } from '../../ui/screen-width';
import { appPicture } from '../app-picture';

/** Invites those who use the app in a browser to have it on their phone. */
@Component({
  selector: 'app-advert-for-app',
  imports: [IconComponent],
  templateUrl: './advert-for-app.component.html',
  styleUrl: './advert-for-app.component.scss',
})
export class AdvertForAppComponent {
  readonly isMobile = input(false);
  readonly currentUser = input<UserDetails>();

  private readonly actions = inject(UserActionService);
  private readonly analytics = inject(AnalyticsService);
  private readonly modals = inject(ModalController);
  protected readonly settings = inject(SETTINGS);
  private readonly sport = injectSport();
  protected readonly isWide = injectMedia('(width >= 768px)');
  protected readonly picture = computed(() => appPicture(this.sport()));
  protected readonly boast = computed(() => {
    const { drillsBoast = '' } = this.sport();
    return drillsBoast === 'Sample' ? '' : drillsBoast;
  });
  /** Leads a phone that reads it to the stores. */
  protected readonly code = signal('');
  protected readonly isOver = signal(false);

  constructor() {
    this.actions.recordUserAction('shownAppAdvert');
    void this.drawCode();
  }

  private async drawCode(): Promise<void> {
    const { appDownloads } = this.settings;
    if (!appDownloads) return;
    const { renderSVG } = await import('uqr');
    this.code.set(`data:image/svg+xml,${encodeURIComponent(renderSVG(appDownloads))}`);
  }

  protected appStoreTrack(store?: 'play'): void {
    this.analytics.logEvent(store ? 'app_advert_click_play_store' : 'app_advert_click_ios');
  }

  protected dontShow(): void {
    this.actions.recordUserAction('neverShowAppAdvert');
    this.isOver.set(true);
  }

  protected close(): void {
    void this.modals.dismiss();
  }
}

/*
 * Opening the dialog already counts as showing the advert: the constructor notes it in the user's
 * history, which advertPlan later reads to time the next banner. A QR code is then drawn in the
 * background and reaches the template through a signal. Refusing further adverts notes a second
 * action and sets `isOver`; that method doesn't close the dialog itself.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { injectSport } from '../../account/signed-in';
import type { UserDetails } from '../../account/user-details';
import { SETTINGS } from '../../core/settings';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { injectMedia } from '../../ui/screen-width';
import { appPicture } from '../app-picture';
import { injectBoast, injectStores, injectStoreTrack } from '../store-links';
import { UserHistory } from '../user-history.service';

/** Dialog for browser users that advertises the phone app. */
@Component({
  selector: 'app-advert-for-app',
  imports: [IconComponent],
  templateUrl: './advert-for-app.component.html',
  styleUrl: './advert-for-app.component.scss',
})
export class AdvertForAppComponent {
  readonly isMobile = input(false);
  readonly currentUser = input<UserDetails>();

  private readonly userHistory = inject(UserHistory);
  protected readonly close = injectClose();
  private readonly appDownloads = inject(SETTINGS).appDownloads;
  private readonly sport = injectSport();
  protected readonly isWide = injectMedia('(width >= 768px)');
  protected readonly picture = computed(() => appPicture(this.sport()));
  protected readonly boast = injectBoast();
  protected readonly stores = injectStores();
  protected readonly appStoreTrack = injectStoreTrack();
  /** QR code with the address of the app's download page. */
  protected readonly code = signal('');
  protected readonly isOver = signal(false);

  constructor() {
    this.userHistory.note('shownAppAdvert');
    // Not awaited, so the dialog doesn't wait for the code: `code` stays empty until the library
    // is loaded.
    void this.drawCode();
  }

  private async drawCode(): Promise<void> {
    // Without an address there is nothing to encode, and the QR library isn't loaded either.
    if (!this.appDownloads) return;
    const { renderSVG } = await import('uqr');
    // Percent-encoding is needed because a raw `#` in the SVG would end the data and start a
    // fragment.
    this.code.set(`data:image/svg+xml,${encodeURIComponent(renderSVG(this.appDownloads))}`);
  }

  protected dontShow(): void {
    // advertPlan checks this entry first and ignores its date, so it rules out dialogs and banners
    // alike.
    this.userHistory.note('neverShowAppAdvert');
    this.isOver.set(true);
  }
}

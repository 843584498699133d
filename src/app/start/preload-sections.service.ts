import { inject, Service } from '@angular/core';
import type { PreloadingStrategy, Route } from '@angular/router';
import { lastValueFrom, type Observable, of } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { waitForRetry } from '../core/load-when-wanted';
import { sleep, unhurried } from '../core/timing';
import { FRAME_SECTIONS } from '../frame/sections';
import { ITEM_SECTIONS } from '../item/sections';
import type { SlideKind } from '../viewer/content-item';
import { VIEWER_SECTIONS } from '../viewer/sections';
import { SlideTypes } from '../viewer/slides/slide-types.service';

/** Delay in ms that leaves the network to the first page. */
const PRELOAD_DELAY_MS = 3000;
/** Pause before parts that failed are requested again; ms. It doubles each time. */
const RETRY_DELAY_MS = 10_000;

type Load = () => Promise<unknown>;

/** Preloads all sections for signed-in users, because there is often no network on a pitch. */
@Service()
export class PreloadSectionsService implements PreloadingStrategy {
  private readonly account = inject(UserAccountService);
  private readonly slides = inject(SlideTypes);
  private readonly pages = inject(FRAME_SECTIONS).pages;
  /**
   * The parts that are not loaded yet, each with its route or its own function as the key. The first
   * are the viewer, the pages of all kinds of items, the clipboard, the plan editor, plans on phones,
   * the notifications and the choice of sport.
   */
  private readonly missing = new Map<unknown, Load>(
    [
      () => import('../viewer/virtual-content-swiper.component'),
      ...Object.keys(inject(VIEWER_SECTIONS).slides).map(
        (kind) => () => this.slides.load(kind as SlideKind),
      ),
      ...Object.values(inject(ITEM_SECTIONS).addTargets),
      this.pages.clipboard,
      this.pages.planEditor,
      this.pages.phonePlan,
      this.pages.notifications,
      this.pages.changeSport,
    ].flatMap((load) => (load ? [[load, load]] : [])),
  );
  private isLoading = false;

  /**
   * The router needn't wait for the result. It calls this again after each navigation, and for the
   * routes inside a section while that section loads.
   */
  preload(route: Route, load: () => Observable<unknown>): Observable<unknown> {
    const { connection } = navigator as { connection?: { saveData?: boolean } };
    const isWorthIt = !!this.account.currentUser().user?.userAccountId && !connection?.saveData;
    if (isWorthIt) {
      this.missing.set(route, () => lastValueFrom(load(), { defaultValue: undefined }));
      void this.loadMissing();
    }
    return of(undefined);
  }

  private async loadMissing(): Promise<void> {
    if (this.isLoading) return;
    this.isLoading = true;
    await sleep(PRELOAD_DELAY_MS);
    for (let delayMs = RETRY_DELAY_MS; ; delayMs *= 2) {
      await this.loadEach();
      if (!this.missing.size) break;
      await waitForRetry(delayMs);
    }
    this.isLoading = false;
  }

  /**
   * Loads one part after the other and only while the browser is idle, so that taps don't have to
   * wait.
   */
  private async loadEach(): Promise<void> {
    for (const [key, load] of this.missing) {
      await unhurried();
      await load().then(
        () => this.missing.delete(key),
        () => undefined,
      );
    }
  }
}

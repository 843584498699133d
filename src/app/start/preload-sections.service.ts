import { inject, Service } from '@angular/core';
import type { PreloadingStrategy, Route } from '@angular/router';
import { from, lastValueFrom, type Observable, of, switchMap, timer } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { unhurried } from '../core/pause';
import { FRAME_SECTIONS } from '../frame/sections';
import { ITEM_SECTIONS } from '../item/sections';
import type { SlideKind } from '../viewer/content-item';
import { VIEWER_SECTIONS } from '../viewer/sections';
import { SlideTypes } from '../viewer/slides/slide-types.service';

/** Delay in ms that leaves the network to the first page. */
const HEAD_START = 3000;

/** Preloads all sections for signed-in users, because there is often no network on a pitch. */
@Service()
export class PreloadSectionsService implements PreloadingStrategy {
  private readonly account = inject(UserAccountService);
  private readonly slides = inject(SlideTypes);
  private readonly pages = inject(FRAME_SECTIONS).pages;
  /** The viewer, the pages of all kinds of items, the clipboard, the plan editor and plans on phones. */
  private readonly parts: ((() => Promise<unknown>) | undefined)[] = [
    () => import('../viewer/virtual-content-swiper.component'),
    ...Object.keys(inject(VIEWER_SECTIONS).slides).map(
      (kind) => () => this.slides.load(kind as SlideKind),
    ),
    ...Object.values(inject(ITEM_SECTIONS).takers),
    ...[this.pages.clipboard, this.pages.planEditor, this.pages.phonePlan],
  ];
  private lastTurn: Promise<unknown> = Promise.resolve();

  preload(_route: Route, load: () => Observable<unknown>): Observable<unknown> {
    const { connection } = navigator as { connection?: { saveData?: boolean } };
    const isWorthIt = !!this.account.currentUser().user?.userAccountId && !connection?.saveData;
    if (!isWorthIt) return of(undefined);
    return timer(HEAD_START).pipe(
      switchMap(() => {
        for (const part of this.parts.splice(0)) if (part) void this.inTurn(() => from(part()));
        return this.inTurn(load);
      }),
    );
  }

  /**
   * Loads one part after the other and only while the browser is idle, so that taps don't have to
   * wait.
   */
  private inTurn(load: () => Observable<unknown>): Promise<unknown> {
    this.lastTurn = this.lastTurn
      .then(() => unhurried())
      .then(() => lastValueFrom(load(), { defaultValue: undefined }))
      .catch(() => undefined);
    return this.lastTurn;
  }
}

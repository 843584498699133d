import { DestroyRef, effect, inject, Injectable, type Signal, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { TranslateService } from '@ngx-translate/core';
import { filter, type Subscription } from 'rxjs';
import { ContentService } from '../../frame/content.service';
import { FabService } from '../../ui/fab.service';
import { FooterNavService } from '../../frame/footer-nav.service';

/**
 * What lies around the section on a phone: the header, which names the open drill's category and
 * beside such a name offers the way back, and the phone's own back button.
 */
@Injectable()
export class PhoneFrame {
  private readonly content = inject(ContentService);
  private readonly fab = inject(FabService);
  private readonly footer = inject(FooterNavService);
  private readonly platform = inject(Platform);

  private readonly sectionName: string = inject(TranslateService).instant('drill.title');
  /** False while another tab is in front. */
  private readonly isHere = signal(true);
  private backButton: Subscription | undefined;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.leave());
  }

  /** Keeps the header to the open drill's category; without one it shows the section's name. */
  follow(category: Signal<string | undefined>): void {
    effect(() => {
      if (this.isHere()) this.content.setHeading(category() ?? this.sectionName);
    });
    // The frame greets each tab with its name and no footer, whatever is open there.
    this.content.currentMobileHeading
      .pipe(
        filter((heading) => heading === this.sectionName),
        takeUntilDestroyed(),
      )
      .subscribe(() =>
        queueMicrotask(() => {
          const name = category();
          if (!this.isHere() || !name) return;
          this.content.setHeading(name);
          this.footer.setNavFooter(true);
        }),
      );
  }

  willEnter(): void {
    this.isHere.set(true);
  }

  /** `goUp` answers the back button; false when there is nothing to leave. */
  didEnter(isCategoryOpen: boolean, goUp: () => boolean): void {
    if (isCategoryOpen) this.fab.fabMessages.next('closeIfOpen');
    this.backButton?.unsubscribe();
    this.backButton = this.platform.backButton.subscribeWithPriority(10, (next) => {
      if (!goUp()) next();
    });
  }

  leave(): void {
    this.isHere.set(false);
    this.backButton?.unsubscribe();
  }
}

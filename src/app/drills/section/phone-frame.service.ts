import { DestroyRef, effect, inject, Injectable, type Signal, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { TranslateService } from '@ngx-translate/core';
import { filter, type Subscription } from 'rxjs';
import { ContentService } from '../../frame/content.service';
import { FabService } from '../../ui/fab.service';

/**
 * Controls the phone's header and its hardware "back" button for this section. The header shows the
 * open drill's category and then has a "back" button.
 */
@Injectable()
export class PhoneFrame {
  private readonly content = inject(ContentService);
  private readonly fab = inject(FabService);
  private readonly platform = inject(Platform);

  private readonly sectionName: string = inject(TranslateService).instant('drill.title');
  /** False while the user is on another tab. */
  private readonly isHere = signal(true);
  private backButton: Subscription | undefined;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.leave());
  }

  /** Shows the open drill's category in the header, or the section's name if no drill is open. */
  follow(category: Signal<string | undefined>): void {
    effect(() => {
      if (this.isHere()) this.content.setHeading(category() ?? this.sectionName);
    });
    // When the user returns to this tab, the frame resets the heading. An open drill restores it.
    this.content.currentMobileHeading
      .pipe(
        filter((heading) => heading === this.sectionName),
        takeUntilDestroyed(),
      )
      .subscribe(() =>
        queueMicrotask(() => {
          const name = category();
          if (this.isHere() && name) this.content.setHeading(name);
        }),
      );
  }

  willEnter(): void {
    this.isHere.set(true);
  }

  /** `goUp` handles the "back" button and returns false if there is nothing to close. */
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

/*
 * Shows the current sport and opens the chooser, on request or by itself. A sport without a code
 * is set to -1 as soon as it is published. Two seconds after creation, the visible indicator opens
 * the chooser if the sport is the one marked as to be replaced. Both ways lead through
 * sportOptions(), which opens nothing while a dialog is in use.
 */
import { Component, DestroyRef, type ElementRef, inject, input, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { injectSport } from '../../account/signed-in';
import { SportChoiceService } from '../../account/sport-choice.service';
import { TO_BE_REPLACED } from '../../account/sports/sport-lists';
import { UserAccountService } from '../../account/user-account.service';
import { dialogsInUse } from '../../core/ionic/layers';
import { IconComponent } from '../../ui/icon/icon.component';
import { anchorAt, isInSight } from '../../ui/modal/anchor';
import { OverlayService } from '../../ui/modal/overlay.service';
import { isNarrow } from '../../ui/screen-width';
import { FRAME_SECTIONS } from '../sections';

/** Shows the current sport and opens the sport chooser. */
@Component({
  selector: 'app-sport-indicator',
  imports: [IconComponent, TranslatePipe],
  templateUrl: './sport-indicator.component.html',
  styleUrl: './sport-indicator.component.scss',
})
export class SportIndicatorComponent {
  private readonly account = inject(UserAccountService);
  private readonly sportChoice = inject(SportChoiceService);
  private readonly overlays = inject(OverlayService);
  private readonly chooser = inject(FRAME_SECTIONS).pages.changeSport;
  /** Shows only the icon, for the header of phones. */
  readonly showMobile = input(false);

  protected readonly currentSport = injectSport();
  protected readonly isMobile = isNarrow();
  /**
   * Without a loader for the chooser, sportOptions() returns at once.
   */
  protected readonly canChoose = !!this.chooser;
  private readonly button = viewChild.required<ElementRef<HTMLElement>>('button');
  private isChoosing = false;

  constructor() {
    this.account.sportService.currentSport.pipe(takeUntilDestroyed()).subscribe((sport) => {
      // This also covers a code of 0 or an empty one. The value -1 counts as a code, so it does
      // not lead here again.
      if (!sport.sportCodeId) void this.sportChoice.setSport(-1);
    });
    const timer = setTimeout(() => {
      // Hidden pages have this component, too, but only the visible one may ask.
      const isShown = isInSight(anchorAt(this.button().nativeElement));
      if (isShown && this.currentSport().sportCodeId === TO_BE_REPLACED) void this.sportOptions();
    }, 2000);
    // The callback reads the button of this view, so it must not run after the view is gone.
    inject(DestroyRef).onDestroy(() => clearTimeout(timer));
  }

  protected async sportOptions(): Promise<void> {
    if (!this.chooser || this.isChoosing) return;
    // Set before the first await, so that a second call while the chooser is loading doesn't open
    // another one.
    this.isChoosing = true;
    try {
      if (dialogsInUse().length) return;
      const cssClass = ['changeSportPop', 'is2014'];
      await this.overlays.open({ component: await this.chooser(), cssClass });
    } finally {
      // Runs after the early return and after a failed load as well; otherwise the chooser could
      // not be opened again.
      this.isChoosing = false;
    }
  }
}

import { Component, type ElementRef, inject, input, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavController } from '@ionic/angular/nav-controller';
import { type Observable, switchMap, timer } from 'rxjs';
import { injectUser } from '../../../account/signed-in';
import { UserAccountService } from '../../../account/user-account.service';
import type { Sport } from '../../../core/sports/sport-definition';
import { IconComponent } from '../../../ui/icon/icon.component';
import { OverlayService } from '../../../ui/modal/overlay.service';
import { WIDE } from '../../../ui/screen-width';
import { AssistantLauncher } from '../../assistant/assistant-launcher.service';
import { ClipboardBadge } from '../../header/clipboard-badge';
import { ProfileMenuButtonComponent } from '../../header/profile-menu-button.component';
import { SportIndicatorComponent } from '../../header/sport-indicator.component';
import { TapCounter } from '../../header/tap-counter';
import { RightBarService } from '../../right-bar.service';
import { SectionServices } from '../../sections';
import { SearchBoxComponent } from '../search-box/search-box.component';

/** The bar above the sections on wide windows. */
@Component({
  selector: 'app-top-bar',
  imports: [IconComponent, ProfileMenuButtonComponent, SearchBoxComponent, SportIndicatorComponent],
  templateUrl: './top-bar.component.html',
  styleUrl: './top-bar.component.scss',
})
export class TopBarComponent {
  private readonly nav = inject(NavController);
  private readonly rightBar = inject(RightBarService);
  private readonly overlays = inject(OverlayService);
  private readonly sections = inject(SectionServices);
  protected readonly assistant = inject(AssistantLauncher);
  protected readonly clipboard = inject(ClipboardBadge);
  protected readonly loggedInUser = injectUser();
  private readonly assistantButton = viewChild<ElementRef<HTMLElement>>('assistantButton');
  readonly clipboardOpen = input(false);

  private readonly taps = new TapCounter(
    7,
    3000,
    () => void this.nav.navigateForward('/not-logged-in'),
  );

  constructor() {
    inject(UserAccountService)
      .sportService.currentSport.pipe(
        switchMap((sport) => this.isIntroDue(sport)),
        takeUntilDestroyed(),
      )
      .subscribe((isDue) => {
        if (isDue && innerWidth > WIDE)
          void this.assistant.showBotIntro(this.assistantButton()?.nativeElement);
      });
  }

  /** Emits whether the assistant's introduction is due, once nothing covers the page. */
  private isIntroDue(sport: Sport): Observable<boolean> {
    return timer(2000).pipe(
      switchMap(() => this.overlays.whenFree()),
      switchMap(() => this.assistant.isIntroDue(sport)),
    );
  }

  protected createPlan(): void {
    void this.sections.get('create').then((create) => create?.createPlan());
  }

  protected createOptions(): void {
    void this.sections.get('create').then((create) => create?.createOptions());
  }

  protected adminMenuCount(): void {
    this.taps.tap();
  }

  protected toggleClipboard(): void {
    this.rightBar.updateRightBar('clipboard');
  }
}

import { Component, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavController } from '@ionic/angular/nav-controller';
import { map, switchMap, timer } from 'rxjs';
import { UserAccountService } from '../../../account/user-account.service';
import { AssistantLauncher } from '../../assistant/assistant-launcher.service';
import { CreateService } from '../../create.service';
import { ClipboardBadge } from '../../header/clipboard-badge';
import { ProfileMenuButtonComponent } from '../../header/profile-menu-button.component';
import { SportIndicatorComponent } from '../../header/sport-indicator.component';
import { TapCounter } from '../../header/tap-counter';
import { WIDE } from '../../limits';
import { RightBarService } from '../../right-bar.service';
import type { Sport } from '../../sections';
import { injectUser } from '../../signed-in';
import { SearchBoxComponent } from '../search-box/search-box.component';

/** The bar above the sections on wide windows. */
@Component({
  selector: 'app-top-bar',
  imports: [ProfileMenuButtonComponent, SearchBoxComponent, SportIndicatorComponent],
  templateUrl: './top-bar.component.html',
  styleUrl: './top-bar.component.scss',
})
export class TopBarComponent {
  private readonly nav = inject(NavController);
  private readonly rightBar = inject(RightBarService);
  protected readonly assistant = inject(AssistantLauncher);
  protected readonly create = inject(CreateService);
  protected readonly clipboard = inject(ClipboardBadge);
  protected readonly loggedInUser = injectUser();
  readonly clipboardOpen = input(false);

  private readonly taps = new TapCounter(
    7,
    3000,
    () => void this.nav.navigateForward('/not-logged-in'),
  );

  constructor() {
    inject(UserAccountService)
      .sportService.currentSport.pipe(
        switchMap((sport) => timer(2000).pipe(map(() => sport))),
        takeUntilDestroyed(),
      )
      .subscribe((sport) => void this.introduceAssistant(sport));
  }

  private async introduceAssistant(sport: Sport): Promise<void> {
    if (innerWidth > WIDE && (await this.assistant.isIntroDue(sport))) {
      this.assistant.showBotIntro();
    }
  }

  protected adminMenuCount(): void {
    this.taps.tap();
  }

  protected toggleClipboard(): void {
    this.rightBar.updateRightBar('clipboard');
  }
}

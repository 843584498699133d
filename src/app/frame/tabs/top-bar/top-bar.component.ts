import { Component, inject, input } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { AssistantLauncher } from '../../assistant/assistant-launcher.service';
import { CreateService } from '../../create.service';
import { ClipboardBadge } from '../../header/clipboard-badge';
import { ProfileMenuButtonComponent } from '../../header/profile-menu-button.component';
import { SportIndicatorComponent } from '../../header/sport-indicator.component';
import { TapCounter } from '../../header/tap-counter';
import { RightBarService } from '../../right-bar.service';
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

  protected adminMenuCount(): void {
    this.taps.tap();
  }

  protected toggleClipboard(): void {
    this.rightBar.updateRightBar('clipboard');
  }
}

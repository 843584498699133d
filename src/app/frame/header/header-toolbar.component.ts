import { Component, inject, input, linkedSignal, output, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavController } from '@ionic/angular/nav-controller';
import { map } from 'rxjs';
import { injectUser } from '../../account/signed-in';
import { isDebugDevice } from '../../core/device/debug-build';
import { vibrate } from '../../core/device/haptics';
import { afterNextPaint } from '../../core/timing';
import { BackNavigationService } from '../../ui/back-navigation.service';
import { FabService } from '../../ui/fab.service';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { ContentService } from '../content.service';
import { RightBarService } from '../right-bar.service';
import { ClipboardBadge } from './clipboard-badge';
import { ProfileMenuButtonComponent } from './profile-menu-button.component';
import { SportIndicatorComponent } from './sport-indicator.component';
import { TapCounter } from './tap-counter';

/** Number of taps on the logo that open the developers' page, and the time for them in ms. */
const WANTED_TAPS = 7;
const TAPS_WITHIN_MS = 5000;

/** Header of pages in narrow windows; wide ones have the top bar instead. */
@Component({
  selector: 'app-header-toolbar',
  imports: [IconComponent, ProfileMenuButtonComponent, SportIndicatorComponent],
  templateUrl: './header-toolbar.component.html',
  styleUrl: './header-toolbar.component.scss',
})
export class HeaderToolbarComponent {
  /** Shown until the frame publishes another heading; "_blank" shows nothing. */
  readonly title = input<string>();
  /** Has no effect; kept for callers that set it. */
  readonly skeleton = input(false);
  readonly showClose = input(false);
  /**
   * "inModalNav" goes back in the stack around the header. Any other text is the address to go to
   * if there is no previous page.
   */
  readonly showBackType = input<string>();

  /**
   * Emits when the user leaves something that is open in the section. The button is only shown on
   * pages with the class "categoryOpen".
   */
  readonly back = output<void>();

  protected readonly closeModal = injectClose();
  private readonly rightBar = inject(RightBarService);
  private readonly fab = inject(FabService);
  private readonly backNavigation = inject(BackNavigationService);
  private readonly nav = inject(NavController);
  private readonly outlet = inject(IonRouterOutlet, { optional: true });
  protected readonly clipboard = inject(ClipboardBadge);
  protected readonly loggedInUser = injectUser();

  private readonly heading = toSignal(
    inject(ContentService).currentMobileHeading.pipe(map((text) => ({ text }))),
    { requireSync: true },
  );
  /** The frame's heading or the `title`, whichever changed last. */
  protected readonly shownTitle = linkedSignal<Titles, string>({
    source: () => ({ heading: this.heading(), title: this.title() }),
    computation: ({ heading, title }, before) => {
      if (!before) return heading.text || (title ?? '');
      return (before.source.heading === heading ? title : heading.text) ?? '';
    },
  });
  protected readonly notInCat = () => this.heading().text === 'Drills';

  private readonly taps = new TapCounter(
    WANTED_TAPS,
    TAPS_WITHIN_MS,
    () => void this.nav.navigateForward('/not-logged-in'),
  );
  private readonly debugApp = signal(false);
  protected readonly isOpening = signal(false);

  constructor() {
    void isDebugDevice().then((debug) => this.debugApp.set(debug));
  }

  protected goBackInStack(event: Event): void {
    void (event.target as HTMLElement).closest('ion-nav')?.pop();
  }

  protected async goBackInHistory(): Promise<void> {
    if (!(await this.outlet?.pop())) await this.nav.navigateBack(this.showBackType() ?? '');
  }

  /** Shows the press before it opens the panel, because that takes a phone a moment. */
  protected async onSearch(): Promise<void> {
    this.isOpening.set(true);
    await afterNextPaint();
    this.isOpening.set(false);
    await this.openPanel('search');
  }

  protected toggleClipboard(): void {
    void this.openPanel('clipboard');
  }

  /** Only pages with tabs have the panel. */
  private async openPanel(panel: 'search' | 'clipboard'): Promise<void> {
    if (!this.fab.hasTabs() && !(await this.backNavigation.leaveFor('/app/home', 'root'))) return;
    this.rightBar.updateRightBar(panel);
  }

  protected adminMenuCount(): void {
    if (this.taps.tap() === WANTED_TAPS && this.debugApp()) void vibrate();
  }
}

interface Titles {
  heading: { text: string };
  title: string | undefined;
}

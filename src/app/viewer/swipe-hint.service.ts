import { inject, Service } from '@angular/core';
import { LoadingController } from '@ionic/angular/loading-controller';
import { Platform } from '@ionic/angular/platform';
import { filter, firstValueFrom } from 'rxjs';
import { UserActionService } from '../account/user-action.service';
import { GeneralUtilsService } from '../core/general-utils.service';
import { sleep } from '../core/timing';
import { OverlayService } from '../ui/modal/overlay.service';

const PAUSE_MS = 6 * 60_000;
const DELAY_MS = 1000;
const SHOWN_MS = 1500;

/** Shows a moving hand as a hint that content can be swiped, until the user has swiped once. */
@Service()
export class SwipeHintService {
  private readonly overlays = inject(LoadingController);
  private readonly layers = inject(OverlayService);
  private readonly platform = inject(Platform);
  private readonly userActions = inject(UserActionService);
  private readonly general = inject(GeneralUtilsService);

  /** Shows the hint once no dialog is open, unless the user has left the page by then. */
  async show(element: HTMLElement): Promise<void> {
    if (!this.isDue() || this.platform.is('desktop')) return;
    if (await this.hasSwiped()) return;
    await sleep(DELAY_MS);
    await this.layers.whenFree();
    if (!element.isConnected || element.closest('.ion-page-hidden')) return;
    // Check again, because another viewer may have shown the hint meanwhile.
    if (!this.isDue() || (await this.hasSwiped())) return;
    const overlay = await this.overlays.create({
      spinner: null,
      showBackdrop: false,
      backdropDismiss: true,
      translucent: true,
      duration: SHOWN_MS,
      keyboardClose: false,
      // The class "glimpse" makes Back leave the page instead of closing the hint.
      cssClass: ['swipePrompt', 'shakeX', 'glimpse'],
      htmlAttributes: { 'aria-label': 'Swipe sideways for more' },
    });
    await overlay.present();
    this.general.lastSwipeGestureReminder = Date.now();
    // A tap anywhere closes the hint.
    const leave = () => void overlay.dismiss();
    document.addEventListener('pointerdown', leave, { capture: true, once: true });
    await overlay.onDidDismiss();
    document.removeEventListener('pointerdown', leave, { capture: true });
    this.general.lastSwipeGestureReminder = Date.now();
  }

  private hasSwiped(): Promise<unknown> {
    const action = this.userActions.hasAction('slideContent');
    return firstValueFrom(action.pipe(filter((known) => known !== undefined)));
  }

  private isDue(): boolean {
    return Date.now() - this.general.lastSwipeGestureReminder > PAUSE_MS;
  }
}

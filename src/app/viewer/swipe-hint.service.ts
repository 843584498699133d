import { inject, Service } from '@angular/core';
import { LoadingController } from '@ionic/angular/loading-controller';
import { Platform } from '@ionic/angular/platform';
import { filter, firstValueFrom } from 'rxjs';
import { UserActionService } from '../account/user-action.service';
import { GeneralUtilsService } from '../core/general-utils.service';
import { pause } from '../core/pause';
import { OverlayService } from '../ui/modal/overlay.service';

const PAUSE_MS = 6 * 60_000;
const DELAY_MS = 1000;
const SHOWN_MS = 1500;

/** Shows who has never swiped that content can be swiped: a hand over the page, now and then. */
@Service()
export class SwipeHintService {
  private readonly overlays = inject(LoadingController);
  private readonly layers = inject(OverlayService);
  private readonly platform = inject(Platform);
  private readonly userActions = inject(UserActionService);
  private readonly general = inject(GeneralUtilsService);

  /** What can be swiped may be left while something lies over it. */
  async show(place: HTMLElement): Promise<void> {
    if (!this.isDue() || this.platform.is('desktop')) return;
    if (await this.hasSwiped()) return;
    await pause(DELAY_MS);
    await this.layers.whenFree();
    if (!place.isConnected || place.closest('.ion-page-hidden')) return;
    // Another viewer, or the same one built anew, may have shown it meanwhile.
    if (!this.isDue() || (await this.hasSwiped())) return;
    const overlay = await this.overlays.create({
      spinner: null,
      showBackdrop: false,
      backdropDismiss: true,
      translucent: true,
      duration: SHOWN_MS,
      keyboardClose: false,
      // A step back leads out of the page, and not out of the hint.
      cssClass: ['swipePrompt', 'shakeX', 'glimpse'],
      htmlAttributes: { 'aria-label': 'Swipe sideways for more' },
    });
    await overlay.present();
    this.general.lastSwipeGestureReminder = Date.now();
    // Whoever goes on meanwhile wants to see what comes.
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

import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import type { Observable } from 'rxjs';
import { PushNotificationService } from '../notifications/push-notification.service';
import { OverlayService } from '../ui/modal/overlay.service';
import { PromptScheduler } from '../ui/modal/prompt-scheduler.service';
import { OnboardingProgressService } from './onboarding-progress.service';
import { hasSlides } from './onboarding-slides/onboarding-progress';
import { UserHistory } from './user-history.service';

const MODAL = 'onboardingModal';
/** The dialog for choosing a sport. The slides may open over it. */
const SPORT_CHOICE = 'changeSportPop';
/** Dialogs that new users see first: about their sports and about notifications. */
const FIRST_QUESTIONS = [SPORT_CHOICE, 'editMySportsModal', 'push-explained'];

/** How long to wait before checking again whether a dialog is open, in ms. */
const AGAIN = 500;

/** Decides when to show the onboarding slides. */
@Service()
export class OnboardingSlidesService {
  private readonly prompts = inject(PromptScheduler);
  private readonly userHistory = inject(UserHistory);
  private readonly modals = inject(ModalController);
  private readonly overlays = inject(OverlayService);
  private readonly progress = inject(OnboardingProgressService);
  private readonly router = inject(Router);
  private fromPush = false;
  private isWaiting = false;

  constructor() {
    inject(PushNotificationService).arrivals.subscribe(() => void this.fromPushNot());
  }

  /**
   * Call this when the user has chosen a sport. Does nothing if a dialog is open, unless it is one
   * of a new user's first questions. In that case the slides follow.
   */
  async comesTo(sportCodeId: number | undefined): Promise<void> {
    const top = await this.modals.getTop();
    const isAsked = FIRST_QUESTIONS.some((name) => top?.classList.contains(name));
    if (!top || isAsked) await this.checkLoadModal(sportCodeId);
  }

  /**
   * Opens the slides for new users. Users who have already started them can continue on the home
   * page.
   */
  async checkLoadModal(sportCodeId: number | undefined): Promise<void> {
    if (!hasSlides(sportCodeId)) return;
    const found = await this.progress.readAttribute();
    // Users who followed a link or a notification should see what they came for.
    if (!found || this.router.url.includes('?e=') || this.fromPush) return;
    if (found === 'none found') await this.introduce();
    else if (found.value !== 'end') this.progress.card.next('show');
  }

  /** Waits until all other dialogs are closed, because new users are welcomed only once. */
  private async introduce(): Promise<void> {
    if (this.isWaiting) return;
    this.isWaiting = true;
    const mayGoOn = async () => (await this.userHistory.waitWhileSignedIn(AGAIN)) && !this.fromPush;
    await this.prompts.showFirst(() => this.showSlides(), SPORT_CHOICE, mayGoOn);
    this.isWaiting = false;
  }

  checkLoadNewsfeed(sportCodeId: number | undefined): Observable<'show' | 'hide' | undefined> {
    if (!hasSlides(sportCodeId)) this.progress.card.next('hide');
    return this.progress.card.asObservable();
  }

  async showSlides(fromNewsfeed = false): Promise<void> {
    if ((await this.modals.getTop())?.classList.contains(MODAL)) return;
    const { OnboardingSlidesComponent } =
      await import('./onboarding-slides/onboarding-slides.component');
    await this.overlays.open({
      component: OnboardingSlidesComponent,
      componentProps: { fromNewsfeed },
      cssClass: MODAL,
      backdropDismiss: false,
    });
  }

  /** Closes the slides after a tap on a push notification, so that the user sees its content. */
  async fromPushNot(): Promise<void> {
    this.fromPush = true;
    const top = await this.modals.getTop();
    if (top?.classList.contains(MODAL)) await top.dismiss();
  }
}

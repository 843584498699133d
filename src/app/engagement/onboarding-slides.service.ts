import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { BehaviorSubject, filter, firstValueFrom, type Observable, take, takeUntil } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { type UserAttribute, UserAttributesService } from '../account/user-attributes.service';
import { isNativeApp } from '../core/device/platform';
import { SETTINGS } from '../core/settings';
import type { Sport } from '../core/sports/sport-definition';
import { PushNotificationService } from '../notifications/push-notification.service';
import { OverlayService } from '../ui/modal/overlay.service';
import { FIXED_SLIDES, hasSlides, PROGRESS } from './onboarding-slides/onboarding-progress';
import {
  type OnboardingSlide,
  type PictureSports,
  pictureSports,
  slidesOf,
} from './onboarding-slides/slide-list';

const MODAL = 'onboardingModal';
const FIRST_PICTURES: PictureSports = { plan: 'Hockey', mail: 'Hockey' };

/** Decides when the slides for new users open, and keeps how far the user came. */
@Service()
export class OnboardingSlidesService {
  private readonly account = inject(UserAccountService);
  private readonly attributes = inject(UserAttributesService);
  private readonly modals = inject(ModalController);
  private readonly overlays = inject(OverlayService);
  private readonly router = inject(Router);
  private readonly site = inject(SETTINGS).publicSite;

  private onboardingSlides: OnboardingSlide[] = [];
  private onboardingProgessSlide = 1;
  private onboardingAttribute: UserAttribute | undefined;
  private fromPush = false;
  private pictures = FIRST_PICTURES;
  private readonly progress = new BehaviorSubject<UserAttribute | number | undefined>(undefined);
  private readonly card = new BehaviorSubject<'show' | 'hide' | undefined>(undefined);

  constructor() {
    inject(PushNotificationService).arrivals.subscribe(() => void this.fromPushNot());
    this.account.signingOut.subscribe(() => {
      this.onboardingProgessSlide = 1;
      this.onboardingAttribute = undefined;
      this.progress.next(undefined);
      this.card.next(undefined);
    });
  }

  /** Somebody comes to a sport: nothing opens over a dialog but over the choice of the sport. */
  async comesTo(sportCodeId: number | undefined): Promise<void> {
    const top = await this.modals.getTop();
    // Who chooses their first sports is introduced to them afterwards.
    if (top?.classList.contains('editMySportsModal')) await top.onDidDismiss();
    else if (top && !top.classList.contains('changeSportPop')) return;
    await this.checkLoadModal(sportCodeId);
  }

  /** Opens the slides for somebody new; who has begun them finds them on the home page. */
  async checkLoadModal(sportCodeId: number | undefined): Promise<void> {
    if (!hasSlides(sportCodeId)) return;
    const found = await this.readAttribute();
    // Whoever came for one thing gets that first.
    if (!found || this.router.url.includes('?e=') || this.fromPush) return;
    if (found === 'none found') await this.showSlides();
    else if (found.value !== 'end') this.card.next('show');
  }

  checkLoadNewsfeed(sportCodeId: number | undefined): Observable<'show' | 'hide' | undefined> {
    if (!hasSlides(sportCodeId)) this.card.next('hide');
    return this.card.asObservable();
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

  /** Who answers a message wants to see that, and not the slides. */
  async fromPushNot(): Promise<void> {
    this.fromPush = true;
    const top = await this.modals.getTop();
    if (top?.classList.contains(MODAL)) await top.dismiss();
  }

  setDisplaySportName(sport: Sport): OnboardingSlide[] {
    this.pictures = pictureSports(sport, this.pictures);
    this.onboardingSlides = slidesOf(sport, this.pictures, this.site, isNativeApp());
    return this.onboardingSlides;
  }

  /** How far the user came: as the server tells it, or a position after the slides have closed. */
  getOnboardingUserAttribute(): Observable<UserAttribute | number | undefined> {
    void this.readAttribute().then((found) => {
      if (!found || found === 'none found') return;
      this.onboardingProgessSlide = Number(found.value);
      this.progress.next(found);
    });
    return this.progress.asObservable();
  }

  getOnboardingProgressSlide(): number {
    return this.onboardingProgessSlide;
  }

  setOnboardingProgressSlide(position: number): void {
    this.onboardingProgessSlide = position;
  }

  /** Keeps the slide at which the user has left. */
  updateUserAttribute(position: number): void {
    this.progress.next(position);
    const isEnd = position === this.onboardingSlides.length + FIXED_SLIDES;
    if (isEnd) this.card.next('hide');
    this.attributes
      .setAttribute(
        PROGRESS,
        isEnd ? 'end' : String(position),
        this.onboardingAttribute?.attributeId,
      )
      .pipe(filter(Boolean), take(1), takeUntil(this.account.signingOut))
      .subscribe(({ attribute }) => {
        this.onboardingAttribute = attribute;
        this.onboardingProgessSlide = Number(attribute.value);
        if (attribute.value !== 'end') this.card.next('show');
      });
  }

  /** Nothing for nobody, and while the server does not answer. */
  private async readAttribute(): Promise<UserAttribute | 'none found' | undefined> {
    const answer = this.attributes.hasKvAttribute(PROGRESS);
    if (!answer) return undefined;
    const known = answer.pipe(filter(Boolean), takeUntil(this.account.signingOut));
    const found = await firstValueFrom(known, { defaultValue: undefined });
    if (!found || found === 'none found') return found;
    [this.onboardingAttribute] = found;
    return found[0];
  }
}

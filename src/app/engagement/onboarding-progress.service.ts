import { inject, Service } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { BehaviorSubject, filter, firstValueFrom, type Observable, take } from 'rxjs';
import { type UserAttribute, UserAttributesService } from '../account/user-attributes.service';
import { isNativeApp } from '../core/device/platform';
import { SETTINGS } from '../core/settings';
import type { Sport } from '../core/sports/sport-definition';
import {
  FIXED_SLIDES,
  PROGRESS,
  type StoredProgress,
} from './onboarding-slides/onboarding-progress';
import {
  type OnboardingSlide,
  type PictureSports,
  pictureSports,
  slidesOf,
} from './onboarding-slides/slide-list';

const FIRST_PICTURES: PictureSports = { plan: 'Hockey', mail: 'Hockey' };

/** Saves how far a new user has come in the onboarding slides. */
@Service()
export class OnboardingProgressService {
  private readonly attributes = inject(UserAttributesService);
  private readonly site = inject(SETTINGS).publicSite;
  private readonly translations = inject(TranslateService);

  private onboardingSlides: OnboardingSlide[] = [];
  private onboardingProgessSlide = 1;
  private onboardingAttribute: UserAttribute | undefined;
  /** Progress that the server hasn't confirmed yet. It is newer than what the server returns. */
  private unsaved: string | undefined;
  private pictures = FIRST_PICTURES;
  private readonly progress = new BehaviorSubject<StoredProgress | number | undefined>(undefined);
  /** Whether the home page offers to continue the slides. */
  readonly card = new BehaviorSubject<'show' | 'hide' | undefined>(undefined);

  setDisplaySportName(sport: Sport): OnboardingSlide[] {
    this.pictures = pictureSports(sport, this.pictures);
    const label = this.translations.instant(`sports.${sport.subscriptionSportName}`);
    this.onboardingSlides = slidesOf(sport, label, this.pictures, this.site, isNativeApp());
    return this.onboardingSlides;
  }

  /** Emits the user's progress: first as stored on the server, later as the position of a slide. */
  getOnboardingUserAttribute(): Observable<StoredProgress | number | undefined> {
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

  /** Saves the position at which the user has closed the slides. */
  updateUserAttribute(position: number): void {
    this.progress.next(position);
    const isEnd = position === this.onboardingSlides.length + FIXED_SLIDES;
    if (isEnd) this.card.next('hide');
    this.save(isEnd ? 'end' : String(position));
  }

  private save(value: string): void {
    this.unsaved = value;
    this.attributes
      .setAttribute(PROGRESS, value, this.onboardingAttribute?.attributeId)
      .pipe(filter(Boolean), take(1))
      .subscribe(({ attribute }) => {
        if (this.unsaved === value) this.unsaved = undefined;
        this.onboardingAttribute = attribute;
        this.onboardingProgessSlide = Number(attribute.value);
        if (attribute.value !== 'end') this.card.next('show');
      });
  }

  /**
   * Resolves to the stored progress, or to undefined if no user is signed in. Doesn't resolve until
   * the server answers.
   */
  async readAttribute(): Promise<StoredProgress | 'none found' | undefined> {
    const answer = this.attributes.hasKvAttribute(PROGRESS);
    if (!answer) return undefined;
    const found = await firstValueFrom(answer.pipe(filter(Boolean)));
    if (found !== 'none found') [this.onboardingAttribute] = found;
    const { unsaved: value } = this;
    if (!value) return found === 'none found' ? found : found[0];
    this.save(value);
    return { value };
  }
}

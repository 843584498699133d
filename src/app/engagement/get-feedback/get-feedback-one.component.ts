import { Component, ElementRef, inject, signal } from '@angular/core';
import { UserActionService } from '../../account/user-action.service';
import { AnalyticsService } from '../../core/analytics.service';
import { isAndroidApp, isNativeApp } from '../../core/device/platform';
import { SETTINGS } from '../../core/settings';
import type { IconName } from '../../ui/icon/icon-name';
import { IconComponent } from '../../ui/icon/icon.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { injectMedia } from '../../ui/screen-width';
import { UserHistory } from '../user-history.service';
import { GetFeedbackTwoComponent } from './get-feedback-two.component';

const FACES: [rating: number, icon: IconName, name: string][] = [
  [1, 'far-angry', 'Angry, 1 of 5'],
  [2, 'far-frown', 'Unhappy, 2 of 5'],
  [3, 'far-meh', 'Neither, 3 of 5'],
  [4, 'far-smile', 'Happy, 4 of 5'],
  [5, 'far-laugh', 'Delighted, 5 of 5'],
];

/**
 * First step: the user chooses one of five faces. Happy users of the phone app are also asked for a
 * rating in the store.
 */
@Component({
  selector: 'app-get-feedback-one',
  imports: [IconComponent, ModalBarComponent],
  templateUrl: './get-feedback-one.component.html',
  styleUrl: './get-feedback.scss',
})
export class GetFeedbackOneComponent {
  private readonly actions = inject(UserActionService);
  private readonly analytics = inject(AnalyticsService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly settings = inject(SETTINGS);
  protected readonly close = injectClose();
  protected readonly isNarrow = injectMedia('(width < 768px)');
  protected readonly faces = FACES;

  protected readonly getAppStoreRating = signal(false);
  protected readonly storeLink = signal('');
  private rating = 0;

  constructor() {
    inject(UserHistory).note('seenUserFeedback');
  }

  protected rate(rating: number): void {
    this.rating = rating;
    this.analytics.logEvent(`feedback_rating_${rating}`);
    this.actions.recordUserAction('givenUserFeedbackRating');
    if (!isNativeApp() || rating <= 3) return this.goOn();
    const { androidStorePage, iosStorePage } = this.settings;
    this.storeLink.set(isAndroidApp() ? androidStorePage : iosStorePage);
    this.getAppStoreRating.set(true);
  }

  /** Opens the second step, also after a tap on the link to the store. */
  protected goOn(): void {
    const { rating } = this;
    // Replaces the first step, so that Back doesn't return to it after the rating.
    void this.host.closest('ion-nav')?.setRoot(GetFeedbackTwoComponent, { rating });
  }
}

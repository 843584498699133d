/*
 * Takes a star rating for one plan, saves it at once, and sends a comment on the plan. Hovering
 * only moves the indicator until a star is chosen; rateMe then sends the rating, and ratedSession
 * turns true once the server has confirmed it. The comment goes through a draft bound to the
 * plan's id, and after it is saved slideNext tells the parent to move on. Both saves turn a
 * failure into text through errorOf and share one errorMessage, which is cleared before each new
 * call.
 */
import { Component, computed, DestroyRef, inject, input, output, signal } from '@angular/core';
import { form, FormField } from '@angular/forms/signals';
import { bindDraft } from '../../account/text-drafts.service';
import { UserAccountService } from '../../account/user-account.service';
import { isPupil } from '../../account/user-record';
import { AnalyticsService } from '../../core/analytics.service';
import { notSaved } from '../../core/http/send-and-confirm';
import { ToastService } from '../../core/toast.service';
import { SessionThumbComponent } from '../../ui/cards/session-thumb.component';
import { BusyTextComponent } from '../../ui/fields/busy-text.component';
import { TextBoxComponent } from '../../ui/fields/text-box.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { askBeforeLoss } from '../../ui/modal/own-overlay';
import { CleanTextPipe } from '../../ui/pipes/clean-text.pipe';
import { injectMedia } from '../../ui/screen-width';
import { STARS } from '../../ui/stars';
import { textLength } from '../../ui/text-length';
import { type RatedSession, storyStart } from './rated-session';
import { RatingCalls } from './rating-calls.service';

/** Card to rate a plan with stars and then add a comment. */
@Component({
  selector: 'app-session-rate-card',
  imports: [
    CleanTextPipe,
    FormField,
    IconComponent,
    BusyTextComponent,
    SessionThumbComponent,
    TextBoxComponent,
  ],
  templateUrl: './session-rate-card.component.html',
  styleUrl: './session-rate-card.component.scss',
})
export class SessionRateCardComponent {
  readonly session = input.required<RatedSession>();
  readonly slideNext = output<void>();

  private readonly analytics = inject(AnalyticsService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly toasts = inject(ToastService);
  private readonly ratings = inject(RatingCalls);
  private readonly isWide = injectMedia('(width >= 768px)');
  /** Pupils don't comment on plans, because all coaches would read that. */
  protected readonly isPupil = isPupil(inject(UserAccountService).currentUser());
  protected readonly stars = STARS;
  /**
   * The limit is 120 characters from a width of 768px on, and 40 below it.
   */
  protected readonly story = computed(() =>
    storyStart(this.session().shortStory, this.isWide() ? 120 : 40),
  );

  /**
   * 0 means that no star has been chosen. This is set before the server answers, so a value here
   * doesn't mean that the rating is saved; ratedSession tells that.
   */
  protected readonly newRating = signal(0);
  protected readonly ratingIndicator = signal(0);
  protected readonly ratedSession = signal(false);
  protected readonly addingComment = signal(false);
  protected readonly commentedSession = signal(false);
  /** Error message after a failed save. */
  protected readonly errorMessage = signal('');
  protected readonly form = form(signal({ commentText: '' }), (fields) =>
    textLength(fields.commentText, 'Comment', 4, 200),
  );
  /**
   * The name is given as a function, because a required input can't be read yet while the fields
   * are being initialised.
   */
  private readonly draft = bindDraft(
    this.form.commentText().value,
    () => `comment on rated plan ${this.session().sessionEntityId}`,
  );

  constructor() {
    askBeforeLoss(() => !this.commentedSession() && !!this.form.commentText().value(), 'sent');
  }

  protected mouseOver(star: number): void {
    if (!this.newRating()) this.ratingIndicator.set(star);
  }

  protected mouseLeave(star: number): void {
    // Entering the next star may be reported before leaving this one. If the pointer goes from 3
    // to 4 and the indicator is already 4, leaving 3 must not clear it.
    if (!this.newRating() && this.ratingIndicator() === star) this.ratingIndicator.set(0);
  }

  protected async rateMe(star: number): Promise<void> {
    this.newRating.set(star);
    this.ratingIndicator.set(star);
    this.errorMessage.set('');
    const saving = this.ratings.rate(this.session().sessionEntityId, star);
    // If 3 is pressed and then 5 before the first reply, the call for 3 finds newRating at 5 and
    // stops, even if it failed. If the same star is pressed twice, ratedSession stops the second
    // call, so the event is logged once.
    const errorMessage = await this.errorOf(saving, 'rating');
    // The user has chosen another rating in the meantime, which is saved by its own call.
    if (star !== this.newRating() || this.ratedSession()) return;
    if (errorMessage) {
      // The card may be gone when the reply comes, and its own message would then be seen by
      // nobody.
      if (this.destroyRef.destroyed) void this.toasts.presentToast(errorMessage);
      return this.errorMessage.set(errorMessage);
    }
    this.ratedSession.set(true);
    this.analytics.logEvent('rated_session');
  }

  /** Resolves to an error message, or to an empty string once the change is saved. */
  private errorOf(saving: Promise<unknown>, what: string): Promise<string> {
    // Turning the rejection into a value lets both callers go on after the await without a try
    // block, and reset their state in one place.
    return saving.then(
      () => '',
      (error) => notSaved(error, what),
    );
  }

  protected async addComment(event: Event): Promise<void> {
    event.preventDefault();
    // A second press while the first comment is on its way would send it twice.
    if (this.addingComment() || this.form().invalid()) return;
    this.addingComment.set(true);
    this.errorMessage.set('');
    const saving = this.draft.send((text) =>
      this.ratings.comment(this.session().sessionEntityId, text),
    );
    const errorMessage = await this.errorOf(saving, 'comment');
    this.addingComment.set(false);
    if (errorMessage) return this.errorMessage.set(errorMessage);
    this.slideNext.emit();
    this.commentedSession.set(true);
    this.analytics.logEvent('commented_session');
  }
}

/*
 * Sends the rating from the first step together with an optional comment, as one line of text.
 * There are two ways to `send`: the form's button, which puts the comment into `message` first,
 * and the destruction of the component, which sends whatever `message` holds then. `sentFeedback`,
 * `isSending` and `isGone` tie the two together, so that a rating isn't lost when the dialog
 * closes early and isn't repeated once it may have arrived.
 */
import { Component, computed, DestroyRef, inject, input, signal } from '@angular/core';
import { form, FormField, required } from '@angular/forms/signals';
import { injectSport } from '../../account/signed-in';
import { UserAccountService } from '../../account/user-account.service';
import { UserActionService } from '../../account/user-action.service';
import {
  FeedbackService,
  MAY_HAVE_ARRIVED,
  NOT_SENT,
} from '../../core/diagnostics/feedback.service';
import { ToastService } from '../../core/toast.service';
import { BusyTextComponent } from '../../ui/fields/busy-text.component';
import { TextBoxComponent } from '../../ui/fields/text-box.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { askBeforeLoss, injectClose } from '../../ui/modal/own-overlay';
import { longest } from '../../ui/text-length';

const MOST = 2000;

/**
 * Second step: asks for a comment. If the user closes the dialog without one, only the rating is
 * sent.
 */
@Component({
  selector: 'app-get-feedback-two',
  imports: [FormField, BusyTextComponent, ModalBarComponent, TextBoxComponent],
  templateUrl: './get-feedback-two.component.html',
  styleUrl: './get-feedback.scss',
})
export class GetFeedbackTwoComponent {
  readonly rating = input(0);

  private readonly actions = inject(UserActionService);
  private readonly feedback = inject(FeedbackService);
  private readonly toasts = inject(ToastService);
  /** Kept from the start, because another user may be signed in when the dialog closes. */
  private readonly user = inject(UserAccountService).currentUser();
  private readonly sport = injectSport();
  protected readonly close = injectClose<'sent'>();

  protected readonly showGood = computed(() => this.rating() > 3);
  protected readonly form = form(signal({ commentText: '' }), ({ commentText }) => {
    required(commentText);
    longest(commentText, 'Feedback', MOST);
  });
  protected readonly isSending = signal(false);
  protected readonly errorMessage = signal('');
  /**
   * False means that nothing has been delivered, true that the feedback has arrived, and
   * `undefined` that it may have.
   */
  private sentFeedback: boolean | undefined = false;
  /** Set only when the user taps "send", so that an unsent comment is never transmitted. */
  private message = 'no message';

  private isGone = false;

  constructor() {
    askBeforeLoss(() => !!this.form.commentText().value(), 'sent');
    // Sends the rating however the dialog is closed, unless feedback is already being sent.
    inject(DestroyRef).onDestroy(() => {
      this.isGone = true;
      // After a failed attempt, `message` still holds the comment, so closing the dialog tries
      // again with it. After `undefined` nothing is sent, since the feedback could arrive twice.
      if (this.sentFeedback === false && !this.isSending()) void this.send();
    });
  }

  protected async sendFeedback(event: Event): Promise<void> {
    event.preventDefault();
    if (this.isSending() || this.form().invalid()) return;
    this.message = this.form().value().commentText;
    this.isSending.set(true);
    this.errorMessage.set('');
    this.sentFeedback = await this.send();
    this.isSending.set(false);
    if (!this.sentFeedback) {
      const mayHaveArrived = this.sentFeedback === undefined;
      // If the dialog was closed during the attempt, the destroy callback held back because of
      // `isSending`. The second try is therefore made here, and its result is ignored.
      if (this.isGone && !mayHaveArrived) void this.send();
      return this.errorMessage.set(mayHaveArrived ? MAY_HAVE_ARRIVED : NOT_SENT);
    }
    this.actions.recordUserAction('givenUserFeedbackText');
    // `isSending` is already false here, so it is `sentFeedback` being true that keeps the closing
    // dialog from sending again.
    await this.close('sent');
    await this.toasts.presentSuccess('Thanks for your feedback!');
  }

  private send(): Promise<boolean | undefined> {
    const { sportName } = this.sport();
    // A user who rates 4 and closes the dialog without sending gives `rating: 4`, the sport, and
    // `message: no message`.
    const text = `rating: ${this.rating()}| sport: ${sportName}| message: ${this.message}`;
    return this.feedback.sendFeedback('Feedback From Popup', text, this.user);
  }
}

/*
 * Collects a comment, and for `backToOld` also ticked reasons, and sends them as one letter.
 * `sendFeedback` gets subject and text from `letterOf`, waits for the answer of the feedback
 * service, and then either goes on to `thank` or sets an error message and leaves the form open.
 * `thank` closes the dialog and, for `backToOld`, moves the browser to the previous web app.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { form, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { UserAccountService } from '../../account/user-account.service';
import { UserActionService } from '../../account/user-action.service';
import {
  FeedbackService,
  MAY_HAVE_ARRIVED,
  NOT_SENT,
} from '../../core/diagnostics/feedback.service';
import { SETTINGS } from '../../core/settings';
import { sleep } from '../../core/timing';
import { ToastService } from '../../core/toast.service';
import { BusyTextComponent } from '../../ui/fields/busy-text.component';
import { TextBoxComponent } from '../../ui/fields/text-box.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { askBeforeLoss, injectClose } from '../../ui/modal/own-overlay';
import { textLength } from '../../ui/text-length';
import { type FeedbackKind, letterOf, type Reason, REASONS } from './letter';

/** Time to read the thanks before the page changes, in ms. */
const FAREWELL = 1000;

const TEXTS = {
  normal: {
    title: 'feedback.normalTitle',
    text: 'feedback.normalText',
    send: 'feedback.normalSend',
  },
  backToOld: { title: 'feedback.backTitle', text: 'feedback.backText', send: 'feedback.backSend' },
};

/**
 * Form to send feedback to the developers, or the reasons for going back to the previous version.
 */
@Component({
  selector: 'app-feedback-modal',
  imports: [FormField, BusyTextComponent, ModalBarComponent, TextBoxComponent, TranslatePipe],
  templateUrl: './feedback-modal.component.html',
  styleUrl: './feedback-modal.component.scss',
})
export class FeedbackModalComponent {
  readonly type = input<FeedbackKind>('normal');

  private readonly actions = inject(UserActionService);
  private readonly feedback = inject(FeedbackService);
  private readonly toasts = inject(ToastService);
  private readonly user = inject(UserAccountService).currentUser();
  protected readonly close = injectClose<'sent'>();
  protected readonly previousWebApp = inject(SETTINGS).previousWebApp;

  protected readonly texts = computed(() => TEXTS[this.type()]);
  protected readonly isLeaving = computed(() => this.type() === 'backToOld');
  /**
   * Makes new objects from the shared texts, so the ticks belong to this form and a new form
   * starts without them.
   */
  protected readonly feedbackOptions = signal<Reason[]>(
    REASONS.map((text) => ({ text, isTicked: false })),
  );
  protected readonly form = form(signal({ commentText: '' }), (fields) =>
    textLength(fields.commentText, 'Feedback', 11, 2000),
  );
  protected readonly isSending = signal(false);
  protected readonly errorMessage = signal('');

  constructor() {
    askBeforeLoss(() => !!this.form.commentText().value(), 'sent');
  }

  protected tick(reason: Reason): void {
    // Puts a flipped copy in a new array instead of changing the object, so that the signal
    // notices the change. The match is by identity: a `reason` object from before an earlier tick
    // of the same entry matches nothing.
    this.feedbackOptions.update((all) =>
      all.map((one) => (one === reason ? { ...one, isTicked: !one.isTicked } : one)),
    );
  }

  /** Sends the feedback. The text stays in the form until the server has received it. */
  protected async sendFeedback(event: Event): Promise<void> {
    // Without this, the browser would submit the form itself and load a page.
    event.preventDefault();
    // While a letter is under way, a second tap does nothing, so the same text isn't sent twice.
    if (this.isSending() || this.form().invalid()) return;
    this.isSending.set(true);
    this.errorMessage.set('');
    const comment = this.form().value().commentText;
    const { subject, text } = letterOf(this.type(), comment, this.feedbackOptions());
    const hasArrived = await this.feedback.sendFeedback(subject, text, this.user);
    this.isSending.set(false);
    // The answer has three values: true leads to the thanks, `undefined` means that the letter may
    // have arrived, and false that it wasn't sent.
    if (hasArrived) await this.thank();
    else this.errorMessage.set(hasArrived === undefined ? MAY_HAVE_ARRIVED : NOT_SENT);
  }

  private async thank(): Promise<void> {
    await this.close('sent');
    this.actions.recordUserAction('prevVersionFeedback');
    await this.toasts.presentSuccess('Thank you for your feedback!');
    if (!this.isLeaving()) return;
    await sleep(FAREWELL);
    // Replaces the whole page, so this has to stay the last step, after the action is recorded and
    // the thanks are shown.
    location.assign(this.previousWebApp);
  }
}

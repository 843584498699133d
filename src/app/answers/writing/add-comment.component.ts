/*
 * Takes a comment or reply from the text box to the server while keeping what the user typed. The
 * inputs decide the kind and the target, and from the target comes the key under which the draft
 * is stored. On submit, `send` locks the form, posts through `ForumPostsService`, and clears the
 * draft and the field only where they still hold the posted text. A failure leaves both untouched
 * and shows an alert.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { form, FormField } from '@angular/forms/signals';
import { bindDraft, TextDraftsService } from '../../account/text-drafts.service';
import { UserAccountService } from '../../account/user-account.service';
import { AlertService } from '../../core/alert.service';
import { isUnconfirmed } from '../../core/http/send-and-confirm';
import { ToastService } from '../../core/toast.service';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { SendButtonComponent } from '../../ui/fields/send-button.component';
import { TextBoxComponent } from '../../ui/fields/text-box.component';
import { textLength } from '../../ui/text-length';
import type { ForumMessageComment } from '../answer-thread';
import { type CommentTarget, ForumPostsService, fieldKeyOf } from './forum-posts.service';

/** Editor for a comment on an answer, or with a `rootCommentId` for a reply to a comment. */
@Component({
  selector: 'app-add-comment',
  imports: [FormField, ProfileThumbComponent, SendButtonComponent, TextBoxComponent],
  template: `
    <app-profile-thumb [user]="user" />
    <form novalidate [attr.inert]="busy() ? '' : null" (submit)="send($event)">
      <app-text-box
        [label]="'Your ' + kind().toLowerCase() + ' to ' + to()"
        [hint]="'Write a ' + kind().toLowerCase() + '...'"
        [formField]="form.text"
      >
        @if (form().dirty() || form.text().value()) {
          <app-send-button
            [label]="'Post the ' + kind().toLowerCase()"
            busyLabel="Posting"
            [busy]="busy()"
            [disabled]="form().invalid()"
          />
        }
      </app-text-box>
    </form>
  `,
  styles: `
    :host {
      display: flex;
      align-items: flex-start;
      gap: var(--space-2);
    }

    form {
      min-width: 0;
      flex: 1;
    }
  `,
})
export class AddCommentComponent {
  private readonly alerts = inject(AlertService);
  private readonly textDrafts = inject(TextDraftsService);
  private readonly posts = inject(ForumPostsService);
  private readonly toasts = inject(ToastService);

  readonly threadId = input.required<number>();
  readonly forumMessageId = input.required<number>();
  readonly rootCommentId = input<number>();
  /** Name of the person to whom the user replies. */
  readonly to = input.required<string>();
  /** The existing comments, or replies. */
  readonly others = input<readonly ForumMessageComment[]>([]);

  protected readonly user = inject(UserAccountService).currentUser().user;
  protected readonly busy = signal(false);
  /**
   * A missing or zero `rootCommentId` means a comment. The labels, the success toast and the
   * failure heading take their wording from here.
   */
  protected readonly kind = computed(() => (this.rootCommentId() ? 'Reply' : 'Comment'));
  private readonly target = computed((): CommentTarget => ({
    forumMessageId: this.forumMessageId(),
    rootCommentId: this.rootCommentId(),
  }));
  /**
   * For `rootCommentId` 30 this gives "words of reply to comment 30", without one and for message
   * 4 "words of comment on message 4". The prefix keeps it apart from the key used while posting.
   */
  private readonly name = computed(() => fieldKeyOf(this.target()));
  protected readonly form = form(signal({ text: '' }), ({ text }) =>
    textLength(text, this.kind, 4, 200),
  );

  constructor() {
    // Hands over the signals unread, because the key depends on a required input, which throws if
    // read during construction.
    bindDraft(this.form.text().value, this.name);
  }

  protected async send(event: Event): Promise<void> {
    event.preventDefault();
    // Covers a second submit event while the first post is still running.
    if (this.busy() || this.form().invalid()) return;
    this.busy.set(true);
    // Taken once, so that the later comparisons use exactly what was sent.
    const text = this.form.text().value();
    try {
      await this.posts.comment(this.threadId(), this.target(), this.others(), text);
      // The user may have reopened the conversation meanwhile, and written more.
      if (this.textDrafts.read(this.name()) === text) this.textDrafts.forget(this.name());
      // The reset also clears the dirty state, so the send button disappears along with the text.
      if (this.form.text().value() === text) this.form().reset({ text: '' });
      void this.toasts.presentSuccess(`Your ${this.kind().toLowerCase()} has beed posted!`);
    } catch (error) {
      const errorMessage = await this.posts.errorMessageAt(this.threadId(), error);
      const heading = isUnconfirmed(error) ? 'Not Confirmed' : `${this.kind()} Failed`;
      await this.alerts.say(errorMessage, heading);
    } finally {
      // Runs after the wait for the alert as well, so the form stays inert until then.
      this.busy.set(false);
    }
  }
}

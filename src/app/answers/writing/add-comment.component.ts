import { Component, computed, inject, input, signal } from '@angular/core';
import { form, FormField } from '@angular/forms/signals';
import { keepWords, KeptWordsService } from '../../account/kept-words.service';
import { UserAccountService } from '../../account/user-account.service';
import { AlertService } from '../../core/alert.service';
import { isUnsure } from '../../core/http/send-and-confirm';
import { ToastService } from '../../core/toast.service';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { SendButtonComponent } from '../../ui/fields/send-button.component';
import { TextBoxComponent } from '../../ui/fields/text-box.component';
import { textLength } from '../../ui/text-length';
import type { ForumMessageComment } from '../answer-thread';
import { type CommentPlace, ForumPostsService, fieldOf } from './forum-posts.service';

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
  private readonly kept = inject(KeptWordsService);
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
  protected readonly kind = computed(() => (this.rootCommentId() ? 'Reply' : 'Comment'));
  private readonly place = computed((): CommentPlace => ({
    forumMessageId: this.forumMessageId(),
    rootCommentId: this.rootCommentId(),
  }));
  private readonly name = computed(() => fieldOf(this.place()));
  protected readonly form = form(signal({ text: '' }), ({ text }) =>
    textLength(text, this.kind, 4, 200),
  );

  constructor() {
    keepWords(this.form.text().value, this.name);
  }

  protected async send(event: Event): Promise<void> {
    event.preventDefault();
    if (this.busy() || this.form().invalid()) return;
    this.busy.set(true);
    const text = this.form.text().value();
    try {
      await this.posts.comment(this.threadId(), this.place(), this.others(), text);
      // The user may have reopened the conversation meanwhile, and written more.
      if (this.kept.read(this.name()) === text) this.kept.forget(this.name());
      if (this.form.text().value() === text) this.form().reset({ text: '' });
      void this.toasts.presentSuccess(`Your ${this.kind().toLowerCase()} has beed posted!`);
    } catch (error) {
      const trouble = await this.posts.troubleAt(this.threadId(), error);
      await this.alerts.say(trouble, isUnsure(error) ? 'Not Confirmed' : `${this.kind()} Failed`);
    } finally {
      this.busy.set(false);
    }
  }
}

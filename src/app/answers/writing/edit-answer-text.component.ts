import {
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { TextDraftsService } from '../../account/text-drafts.service';
import { ApiService } from '../../core/api.service';
import { hasValues } from '../../core/compare';
import { sendAndConfirm, failureMessage } from '../../core/http/send-and-confirm';
import { ToastService } from '../../core/toast.service';
import { closeOnBack } from '../../ui/open-parts';
import { RichTextComponent } from '../../ui/rich-text/rich-text.component';
import type { AnswerThread, ForumMessage } from '../answer-thread';
import { ForumPostsService } from './forum-posts.service';
import { copiesOf } from './options/thread-item';
import { namesOf } from './thread-names';

/** What the device stores of an unsaved edit: the new text, and the one that it replaces. */
interface StoredEdit {
  from: string;
  text: string;
}

/** Lets staff edit the text of a question or an answer, as HTML or as formatted text. */
@Component({
  selector: 'app-edit-answer-text',
  imports: [RichTextComponent],
  // Selecting text must not swipe to another item.
  host: { class: 'no-swiper-here' },
  template: `
    <button type="button" class="toggle" [attr.aria-pressed]="editHTML()" (click)="toggleHTML()">
      Toggle HTML
    </button>
    @if (editHTML()) {
      <app-rich-text label="Text" [full]="true" [text]="editText()" [autofocus]="true" />
    } @else {
      <textarea
        #source
        aria-label="Text as HTML"
        spellcheck="false"
        [value]="editText()"
        (input)="editText.set(source.value)"
      ></textarea>
    }
    <footer>
      <button type="button" class="wide-button" (click)="cancel()">Cancel</button>
      <button type="button" class="wide-button main" [disabled]="busy()" (click)="save()">
        Save
      </button>
    </footer>
  `,
  styleUrl: './edit-answer-text.component.scss',
})
export class EditAnswerTextComponent {
  private readonly api = inject(ApiService);
  private readonly textDrafts = inject(TextDraftsService);
  private readonly posts = inject(ForumPostsService);
  private readonly toasts = inject(ToastService);

  readonly thread = input.required<AnswerThread>();
  /** The answer to edit; absent for the question. */
  readonly message = input<ForumMessage>();
  /** Emits whether the text was changed. */
  readonly closed = output<boolean>();

  private readonly target = computed(() => this.message() ?? this.thread().question);
  /** The text that is being replaced. */
  private readonly before = computed(() => this.target()?.message ?? '');
  private readonly draftKey = computed(() => `edit of ${this.target()?.forumMessageId}`);
  protected readonly editText = linkedSignal(() => this.stored(this.before()));
  /** The formatted editor starts with this text if the HTML field is empty. */
  private readonly formatted = linkedSignal(() => this.before());
  protected readonly editHTML = signal(false);
  protected readonly busy = signal(false);
  private readonly richText = viewChild(RichTextComponent);

  constructor() {
    // Unlike the "Cancel" button, leaving may be a mistake, so the text stays stored.
    closeOnBack(
      () => true,
      () => this.close(false),
    );
    effect(() => {
      const edit: StoredEdit = { from: this.before(), text: this.written() };
      const draftKey = this.draftKey();
      untracked(() => this.textDrafts.keepFields(draftKey, edit.text === edit.from ? {} : edit));
    });
  }

  /** Returns the stored text, unless somebody has changed the message since. */
  private stored(before: string): string {
    const edit = untracked(() => this.textDrafts.readFields<StoredEdit>(this.draftKey()));
    return edit?.from === before ? edit.text : before;
  }

  protected toggleHTML(): void {
    const text = this.written();
    if (text || this.editHTML()) this.formatted.set(text);
    this.editText.set(this.formatted());
    this.editHTML.update((isRich) => !isRich);
  }

  private written(): string {
    return this.richText()?.markup() ?? this.editText();
  }

  protected cancel(): void {
    this.textDrafts.forget(this.draftKey());
    this.close(false);
  }

  protected async save(): Promise<void> {
    const target = this.target();
    if (!target || this.busy()) return;
    const text = this.written();
    const form = { messageId: target.forumMessageId, fmMessage: text, ...namesOf(this.thread()) };
    this.busy.set(true);
    const request = this.api.formPost('drills/UpdateAnswer.do', form, { ttl: 0 });
    try {
      await sendAndConfirm(request, {
        find: async () => {
          const { messages = [], question } = await this.posts.read(this.thread().threadId);
          const now = [question, ...messages].find(
            (one) => one?.forumMessageId === target.forumMessageId,
          );
          // The server may reformat the HTML, so any text but the old one counts as saved.
          return (
            !!now &&
            (hasValues(now, { message: text }) || !hasValues(now, { message: target.message }))
          );
        },
      });
    } catch (error) {
      const message = failureMessage(error, 'Error saving changes', 'your changes were saved');
      void this.toasts.presentToast(message);
      return;
    } finally {
      this.busy.set(false);
    }
    this.textDrafts.forget(this.draftKey());
    for (const one of copiesOf(this.thread(), target)) one.message = text;
    this.close(true);
  }

  private close(isChanged: boolean): void {
    const target = this.target();
    if (target) target.editing = false;
    this.closed.emit(isChanged);
  }
}

/*
 * Lets the user write an answer, attach an item and post both. The signal answerText is the
 * centre: typing fills it from the editor, the stored draft is bound to it, and changes from
 * elsewhere are written back into the editor. The attached item isn't held here but read from the
 * myAnswer input, and changes to it go to AddAnswerService. Posting takes the text and item as
 * they are at that moment, and afterwards drops the stored text only if it is still the one that
 * was sent.
 */
import {
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TextDraftsService, bindDraft } from '../../../account/text-drafts.service';
import { UserAccountService } from '../../../account/user-account.service';
import { AlertService } from '../../../core/alert.service';
import { isUnconfirmed } from '../../../core/http/send-and-confirm';
import { announce } from '../../../ui/announce';
import { SendButtonComponent } from '../../../ui/fields/send-button.component';
import { IconComponent } from '../../../ui/icon/icon.component';
import { hideFloatingMenu } from '../../../ui/menu-place';
import { RichTextComponent } from '../../../ui/rich-text/rich-text.component';
import { AddAnswerService } from '../../add-answer.service';
import type { AnswerThread } from '../../answer-thread';
import { AttachedItemComponent } from '../../ask-question/attached-item.component';
import type { AnswerDraft } from '../../drafts';
import { AttachmentMenuService } from '../attachment-menu.service';
import { ForumPostsService } from '../forum-posts.service';
import { attachPickedFile } from '../picked-file.service';
import { PostedService } from '../posted.service';
import { PublicPageService } from '../public-page.service';
import { draftAddress } from '../thread-names';
import { answerError, seenLength } from './answer-length';

/** Pause in ms before the length is read out. */
const READ_OUT_DELAY_MS = 1500;

/** Editor for an answer, with at most one item attached. */
@Component({
  selector: 'app-add-answer',
  imports: [
    AttachedItemComponent,
    IconComponent,
    IonSpinner,
    RichTextComponent,
    SendButtonComponent,
  ],
  templateUrl: './add-answer.component.html',
  styleUrl: './add-answer.component.scss',
})
export class AddAnswerComponent {
  private readonly alerts = inject(AlertService);
  private readonly attachments = inject(AttachmentMenuService);
  private readonly drafts = inject(AddAnswerService);
  private readonly page = inject(PublicPageService);
  private readonly posts = inject(ForumPostsService);
  private readonly posted = inject(PostedService);
  private readonly textDrafts = inject(TextDraftsService);

  readonly answer = input.required<AnswerThread>();
  readonly myAnswer = input<AnswerDraft>({});
  /** Whether to focus the editor, because the user has just opened it. */
  readonly autofocus = input(false);
  /** Emits when the answer was posted. */
  readonly answerEmit = output<true>();

  /** HTML; the length limits count it with its tags. */
  protected readonly answerText = signal('');
  /**
   * One draft for each question: thread 7 uses "words of answer to thread 7". Drafts stored under
   * another wording would no longer be found.
   */
  private readonly draftKey = computed(() => `words of answer to thread ${this.answer().threadId}`);
  /** The initial text. */
  protected readonly start = computed(() =>
    untracked(() => this.textDrafts.read(this.draftKey()) ?? ''),
  );
  protected readonly isStaff = !!inject(UserAccountService).currentUser().user?.adminAccess;
  /**
   * Stays false until the first input, so that an untouched editor doesn't show an error.
   */
  protected readonly isUsed = signal(false);
  protected readonly loading = signal(false);
  /**
   * Undefined means that the text may be posted.
   */
  protected readonly errorMessage = computed(() => answerError(this.answerText(), this.isStaff));
  /**
   * An error goes before the count, which only staff see. Others get an empty line while the text
   * is acceptable.
   */
  protected readonly length = computed(() => {
    const errorMessage = this.isUsed() && this.errorMessage();
    if (errorMessage) return errorMessage;
    return this.isStaff ? `currently ${seenLength(this.answerText())} Characters` : '';
  });
  /**
   * Needs both the flag and the item; either one alone counts as nothing attached.
   */
  protected readonly attached = computed(() => {
    const { hasAttachment, attachment } = this.myAnswer();
    return (hasAttachment && attachment) || undefined;
  });
  protected readonly uploading = attachPickedFile(
    () => ({ attached: this.attached(), uploading: this.myAnswer().uploading }),
    (attachment) => this.keep({ attachment }),
  );
  private readonly text = viewChild(RichTextComponent);
  private isGone = false;

  constructor() {
    // Read out the length when the user pauses, not after each letter.
    effect((onCleanup) => {
      const length = this.length();
      if (!this.isUsed()) return;
      const pause = setTimeout(() => announce(length), READ_OUT_DELAY_MS);
      // Each change cancels the waiting announcement. With changes at 0 and 1000 ms, only the
      // second is read out, at 2500 ms.
      onCleanup(() => clearTimeout(pause));
    });
    // An effect, because the required input can't be read yet in the constructor. The start text
    // is computed untracked, so later changes to the stored draft don't set it again.
    effect(() => this.answerText.set(this.start()));
    bindDraft(this.answerText, this.draftKey);
    effect(() => {
      const text = this.answerText();
      // Untracked, so that only answerText triggers this and not whatever show() reads from the
      // editor.
      untracked(() => this.show(text));
    });
    hideFloatingMenu((hasPlace) => this.drafts.isInView.set(hasPlace));
    // A post may still be running when the user leaves the page, and finish() must know that.
    inject(DestroyRef).onDestroy(() => (this.isGone = true));
  }

  /** Shows a text that was written in another editor for the same question. */
  private show(text: string): void {
    // After typing, the markup already equals the text, so the editor isn't rewritten under the
    // user's hands. Without an editor in the view there is nothing to do.
    const editor = this.text();
    if (editor && editor.markup() !== text) editor.replace(text);
  }

  protected typed(): void {
    this.answerText.set(this.text()?.markup() ?? '');
    this.isUsed.set(true);
  }

  /**
   * Saves an open draft. Other pages then offer to attach their item, and this page opens the
   * editor.
   */
  private keep({ attachment = this.attached(), uploading }: Partial<AnswerDraft>): void {
    // The default for the item applies only to undefined. So keep({}) retains the current item,
    // while keep({ attachment: null }) removes it and stores hasAttachment as false.
    this.drafts.updateAnswerDraft({
      answer: this.answerText(),
      hasAttachment: !!attachment,
      attachment: attachment ?? null,
      url: draftAddress(this.answer()),
      draft: true,
      ...(uploading && { uploading }),
    });
  }

  protected async openAttachmentModal(): Promise<void> {
    const { sportName } = this.answer();
    const uploading = await this.attachments.open(sportName, () => this.keep({}));
    // No upload was started if the result is empty, and then the draft needs no further change.
    if (uploading) this.keep({ uploading });
  }

  protected remove(): void {
    this.keep({ attachment: null });
  }

  protected async sendAnswer(event?: Event): Promise<void> {
    // Keeps the browser from submitting the form itself, which would reload the page.
    event?.preventDefault();
    // The second condition stops another submit while a post is running.
    if (this.errorMessage() !== undefined || this.loading()) return;
    // A file that arrives while the dialog is open isn't attached.
    const attached = this.attached();
    // Choosing to wait ends here with the text and the upload untouched.
    if (this.uploading() === 'coming' && !(await this.goesWithoutUpload())) return;
    this.loading.set(true);
    // Taken once, because the user may write on during the request and finish() has to compare
    // with what was really sent.
    const text = this.answerText();
    try {
      await this.posts.answer(this.answer(), text, attached);
      this.finish(text);
    } catch (error) {
      // The stored draft isn't dropped on failure, so the text can be sent again. An unconfirmed
      // answer gets its own title, since it may have reached the server.
      const errorMessage = await this.posts.errorMessageAt(this.answer().threadId, error);
      await this.alerts.say(errorMessage, isUnconfirmed(error) ? 'Not Confirmed' : 'Answer Failed');
    } finally {
      this.loading.set(false);
    }
  }

  private goesWithoutUpload(): Promise<boolean> {
    const question = 'Your file is still uploading. Post the answer without it?';
    return this.alerts.confirm(question, 'Uploading', 'Post', 'Wait');
  }

  private finish(sent: string): void {
    // The user may have reopened the editor meanwhile, and written more.
    if (this.textDrafts.read(this.draftKey()) === sent) this.textDrafts.forget(this.draftKey());
    // A destroyed component can't emit its output any more, so the draft is ended through the
    // service instead.
    if (this.isGone) this.drafts.endDraftFor(this.answer());
    else {
      // Takes the focus out of the editor before the parent reacts, which also closes an on-screen
      // keyboard.
      (document.activeElement as HTMLElement | null)?.blur();
      this.answerEmit.emit(true);
    }
    // Runs in both cases, so the user learns of the success even after leaving the page.
    this.posted.show('Your answer has been posted!');
    this.page.render(this.answer());
  }
}

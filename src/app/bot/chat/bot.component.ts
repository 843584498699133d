import { JsonPipe } from '@angular/common';
import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  effect,
  type ElementRef,
  inject,
  input,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { bindDraft, TextDraftsService } from '../../account/text-drafts.service';
import type { UserDetails } from '../../account/user-details';
import { parseSiteUrl } from '../../answers/site-url';
import { AnalyticsService } from '../../core/analytics.service';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import { SETTINGS } from '../../core/settings';
import type { Sport } from '../../core/sports/sport-definition';
import { ToastService } from '../../core/toast.service';
import { TryAgainDirective } from '../../ui/directives/try-again.directive';
import { TextBoxComponent } from '../../ui/fields/text-box.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { questionAddress } from '../../viewer/question-address';
import { textOf } from '../bot-message';
import { attachmentStatus, type BotAttachment } from '../links/bot-attachment';
import { BotAttachmentComponent } from '../links/bot-attachment.component';
import { BotUtilsService } from '../links/bot-utils.service';
import { attachmentItem, attachmentTitle } from '../links/found-content';
import { FoundContentService } from '../links/found-content.service';
import { isSameAddress, plainText } from '../links/reply-blocks';
import { SitePagesService } from '../links/site-pages.service';
import { BotToolsComponent } from '../tools/bot-tools.component';
import { BotTextComponent } from './bot-text.component';
import { ConversationsService } from './conversations.service';
import { followEnd } from './follow-end';
import { isAnswered, type ShownMessage } from './shown-message';

/** Maximum number of cards below a message. One more card opens the rest. */
const MAX_CARDS = 8;

/** Time in ms after which screen readers have taken up a new text. */
const READ_OUT_MS = 5000;

/** The chat with the assistant of a sport. */
@Component({
  selector: 'app-bot',
  imports: [
    TryAgainDirective,
    BotAttachmentComponent,
    BotTextComponent,
    BotToolsComponent,
    IconComponent,
    IonSpinner,
    JsonPipe,
    TextBoxComponent,
  ],
  templateUrl: './bot.component.html',
  styleUrl: './bot.component.scss',
})
export class BotComponent {
  readonly sport = input.required<Sport>();
  readonly currentUser = input<UserDetails>({});
  /** Question to ask at once, in a new conversation. */
  readonly botQuestion = input<string>();

  private readonly analytics = inject(AnalyticsService);
  private readonly conversations = inject(ConversationsService);
  private readonly found = inject(FoundContentService);
  private readonly textDrafts = inject(TextDraftsService);
  private readonly loading = inject(LoadingOverlayService);
  private readonly pages = inject(SitePagesService);
  private readonly toasts = inject(ToastService);
  private readonly site = inject(SETTINGS).siteDomain;
  private readonly close = injectClose();

  protected readonly sportName = computed(() => this.sport().sportName ?? '');
  protected readonly conversation = computed(() =>
    this.conversations.of(this.sport(), this.currentUser()),
  );
  protected readonly messages = computed(() => this.conversation().messages());
  protected readonly Infinity = Infinity;
  /** Number of checked links, which change in place. */
  protected readonly attachmentUpdateCount = toSignal(
    inject(BotUtilsService).attachmentUpdateProgress,
    { requireSync: true },
  );
  private readonly lastReply = computed(() => {
    const last = this.messages().at(-1);
    return last?.role === 'assistant' ? plainText(textOf(last)) : '';
  });
  /**
   * A new reply for screen readers, which can't follow it letter by letter. Soon empty again, so
   * that people who read through the chat don't find the reply twice.
   */
  protected readonly readOut = signal('');

  protected readonly inputValue = signal('');
  /** False while a question from before the chat was closed is being sent: its text may return. */
  private readonly isSettled = signal(false);
  private readonly draftKey = computed(() => `question to ${this.sportName()} Bot`);
  private readonly typed = bindDraft(this.inputValue, () =>
    this.isSettled() ? this.draftKey() : undefined,
  );
  private readonly textBox = viewChild.required(TextBoxComponent);
  private readonly list = viewChild.required<ElementRef<HTMLElement>>('list');
  private readonly content = viewChild.required<ElementRef<HTMLElement>>('content');
  private toEnd = () => {};

  constructor() {
    const destroyed = inject(DestroyRef);
    afterNextRender(() => {
      const { end, toEnd } = followEnd(this.list().nativeElement, this.content().nativeElement);
      this.toEnd = toEnd;
      destroyed.onDestroy(end);
      const question = this.botQuestion();
      if (question)
        void this.conversation()
          .cleanThread(question)
          .catch(() => this.giveBack(question));
      else this.conversation().open(() => destroyed.destroyed || this.textBox().focus());
    });
    effect(() => {
      if (!this.conversation().pendingMessage()) this.isSettled.set(true);
    });
    let wasOpening = false;
    effect(() => {
      const isOpening = this.conversation().isOpening();
      if (wasOpening && !isOpening) untracked(() => this.dropAskedQuestion());
      wasOpening = isOpening;
    });
    effect((onCleanup) => {
      this.readOut.set(this.lastReply());
      const timer = setTimeout(() => this.readOut.set(''), READ_OUT_MS);
      onCleanup(() => clearTimeout(timer));
    });
    effect(() => {
      this.attachmentUpdateCount();
      const conversation = this.conversation();
      if (!conversation.isLoading()) untracked(() => void conversation.askAboutBadLinks());
    });
  }

  /**
   * Empties the field if its text is the last question of the conversation, and was answered. The
   * device keeps a question until then, but the page may have been closed before.
   */
  private dropAskedQuestion(): void {
    if (isAnswered(this.inputValue(), this.messages())) this.inputValue.set('');
  }

  private giveBack(question: string): void {
    this.textDrafts.add(this.draftKey(), question);
  }

  protected async handleSubmit(event: Event): Promise<void> {
    event.preventDefault();
    if (this.conversation().isLoading()) {
      await this.toasts.presentToast('Please wait for the bot to finish typing');
      return;
    }
    if (!this.inputValue().trim()) return;
    this.toEnd();
    // The disabled button would lose the focus. On a phone, the keyboard closes to make room for
    // the answer.
    if (matchMedia('(pointer: fine)').matches) this.textBox().focus();
    // If the question was not accepted, its text returns to the field.
    await this.typed.send((text) => this.conversation().ask(text)).catch(() => undefined);
  }

  protected cleanThread(): void {
    void this.conversation().cleanThread();
    this.textBox().focus();
  }

  protected closeMod(): void {
    void this.close();
  }

  // --- Links and cards ----------------------------------------------------------------------

  protected validAttachments(message: ShownMessage): BotAttachment[] {
    this.attachmentUpdateCount();
    const { attachments = [], doneTyping } = message;
    return doneTyping ? attachments.filter((each) => attachmentStatus(each) === 'valid') : [];
  }

  protected readonly cards = (valid: readonly BotAttachment[]) => valid.slice(0, MAX_CARDS);
  protected readonly more = (valid: readonly BotAttachment[]) => valid.length - MAX_CARDS;
  /** Cards of questions have their title as text. */
  protected readonly nameOf = (attachment: BotAttachment, index: number) =>
    attachment.type === 'answer' ? null : `${index} ${attachmentTitle(attachment)}`;
  protected readonly firstHidden = MAX_CARDS;

  protected openAttachment(position: number, message: ShownMessage): void {
    this.analytics.logEvent('opened_related_content', { type: 'drill' });
    const { sportCodeId } = this.sport();
    const items = this.validAttachments(message).map((each) => attachmentItem(each, sportCodeId));
    void this.found.show(items, position);
  }

  protected async openAttachmentFromChild(address: string, message: ShownMessage): Promise<void> {
    if (!message.doneTyping || address.includes('sandbox')) return;
    const position = this.validAttachments(message).findIndex(({ url }) =>
      isSameAddress(url, address),
    );
    if (position >= 0) this.openAttachment(position, message);
    else await this.goToLink(address);
  }

  private async goToLink(address: string): Promise<void> {
    const page = parseSiteUrl(address, this.site);
    if (page?.type === 'question') {
      return this.found.leaveFor([questionAddress(page.page)]);
    }
    const route = await this.loading
      .during(() => this.pages.routeOf(address, this.sport()))
      .catch(() => undefined);
    if (route) await this.found.leaveFor(route);
  }
}

import {
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { loadWhenWanted } from '../../core/load-when-wanted';
import { whenReturned } from '../../core/offline.service';
import { FooterNavService } from '../../frame/footer-nav.service';
import { CameByComponent } from '../../item/notification/came-by.component';
import type { InteractionNotification } from '../../item/notification/interaction-notification';
import { PageBarComponent } from '../../item/page-bar/page-bar.component';
import { CloseMenuOnScrollDirective } from '../../ui/directives/close-menu-on-scroll.directive';
import { NearDirective } from '../../ui/directives/near.directive';
import { TryAgainDirective } from '../../ui/directives/try-again.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { closeOnBack } from '../../ui/open-parts';
import { PageMessageComponent } from '../../ui/page-message.component';
import { isNarrow } from '../../ui/screen-width';
import type { MoreProps, SlideRenderedEvent } from '../../viewer/content-item';
import { reportSlide } from '../../viewer/report-slide';
import { canReturnToList } from '../../viewer/return-to-list/openers';
import { ReturnToListService } from '../../viewer/return-to-list/return-to-list.service';
import { AddAnswerService } from '../add-answer.service';
import type { AnswerThread, ForumMessage } from '../answer-thread';
import type { AnswerDraft } from '../drafts';
import { OpenedThreadsService, type ThreadSlide } from '../lists/opened-threads.service';
import { AddAnswerComponent } from '../writing/add-answer/add-answer.component';
import { isDraftFor } from '../writing/thread-names';
import { BotOfferComponent } from './bot-offer.component';
import { ThreadAnswerComponent } from './thread-answer.component';
import { ThreadLinksDirective } from './thread-links.directive';
import { ThreadPageState } from './thread-page-state';
import { ThreadQuestionComponent } from './thread-question.component';
import { ThreadReader } from './thread-reader';

/** One question of the forum with its answers, as a slide of the content viewer. */
@Component({
  selector: 'app-answers',
  imports: [
    TryAgainDirective,
    AddAnswerComponent,
    BotOfferComponent,
    CloseMenuOnScrollDirective,
    IconComponent,
    IonContent,
    NearDirective,
    CameByComponent,
    PageBarComponent,
    PageMessageComponent,
    ThreadAnswerComponent,
    ThreadLinksDirective,
    ThreadQuestionComponent,
    TranslatePipe,
  ],
  providers: [ThreadPageState, ThreadReader],
  // Keeps the focus and screen readers out of the slides that are off screen.
  host: { '[inert]': '!render()' },
  templateUrl: './answers.component.html',
  styleUrl: './answers.component.scss',
})
export class AnswersComponent {
  private readonly footer = inject(FooterNavService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly reader = inject(ThreadReader);
  private readonly returnToList = inject(ReturnToListService);
  protected readonly page = inject(ThreadPageState);

  readonly answer = input.required<AnswerThread>();
  /** The notification that led here. */
  readonly not = input<InteractionNotification>();
  readonly moreProps = input<MoreProps>({});
  /** Whether this slide is in view. Only that one sends requests. */
  readonly render = input(true);
  /** The slide's record. It may name an answer to scroll to. */
  readonly item = input<ThreadSlide>();
  readonly slideRendered = output<SlideRenderedEvent>();

  protected readonly thread = this.reader.thread;
  protected readonly hasFailed = this.reader.hasFailed;
  protected readonly isDeleted = this.reader.isDeleted;
  protected readonly canReturnToList = computed(() => canReturnToList(this.moreProps()));
  /** Lists have only the latest answer of a thread. */
  protected readonly isWaiting = computed(() => {
    const { answersCount = 0, messages = [] } = this.thread() ?? {};
    return !this.reader.isRead() && messages.length < answersCount;
  });
  /** While staff edit a text, the reply button could cover the editor's buttons. */
  protected readonly isEditing = computed(() => {
    const { messages = [], question } = this.thread() ?? {};
    return [question, ...messages].some((one) => one?.editing);
  });
  /** The accepted answer, with the date that its copy among the other answers has. */
  protected readonly topAnswer = computed((): ForumMessage | undefined => {
    const { acceptedAnswer, messages } = this.thread() ?? {};
    const entry = messages?.find((one) => one.forumMessageId === acceptedAnswer?.forumMessageId);
    if (!acceptedAnswer || !entry) return undefined;
    return { ...acceptedAnswer, datePosted: entry.datePosted };
  });
  protected readonly stars = computed(() =>
    Array.from({ length: Number(this.thread()?.acceptedAnswer?.acceptedAnswerScore) || 0 }),
  );

  private readonly content = viewChild(IonContent, { read: ElementRef });
  protected readonly scrollArea = computed<HTMLIonContentElement | undefined>(
    () => this.content()?.nativeElement,
  );

  private readonly drafts = inject(AddAnswerService);
  private readonly draft = toSignal(this.drafts.getAnswerDraftUpdates(), {
    initialValue: {} as AnswerDraft,
  });
  /** The draft if it answers this question, else empty. */
  protected readonly ownDraft = computed((): AnswerDraft => {
    const draft = this.draft();
    return isDraftFor(this.answer(), draft) ? draft : {};
  });
  /** Opens when the draft changes, such as by an attachment, and closes when the draft ends. */
  protected readonly isReplying = linkedSignal<AnswerDraft, boolean>({
    source: this.ownDraft,
    computation: ({ draft }, before) => !!draft || (!!before?.value && !before.source.draft),
  });
  /**
   * Whether the user opened the editor. It takes the focus only then, not when it opens with a
   * draft.
   */
  protected readonly hasAsked = signal(false);
  protected readonly hasEditor = loadWhenWanted(
    () => import('../writing/add-answer/add-answer.component'),
    () => this.render() && this.isReplying(),
  );

  constructor() {
    reportSlide(this.render, this.slideRendered, () => ({
      heading: this.answer().title,
      scrollArea: this.scrollArea(),
      sportName: this.answer().sportName,
      contentType: 'answer',
    }));
    this.hidePagination();
    closeOnBack(this.isReplying, () => this.closeAddAnswer());
    this.beginAtMessage();
    whenReturned(() => {
      if (this.render()) void this.reader.read();
    });
    inject(OpenedThreadsService)
      .revisited.pipe(takeUntilDestroyed())
      .subscribe((visit) => void this.renew(visit));
    effect(() => {
      const opened = this.answer();
      untracked(() => this.reader.start(opened));
    });
    effect(() => {
      this.answer();
      if (this.render()) untracked(() => void this.reader.read());
    });
  }

  private async renew({ message, threadId }: { message?: number; threadId: number }) {
    if (threadId !== this.answer().threadId || !this.render()) return;
    await this.reader.readAgain();
    if (message) this.page.show(message);
  }

  /** Scrolls to the named answer, once all answers are loaded. */
  private beginAtMessage(): void {
    const begin = effect(() => {
      const { message } = this.item() ?? {};
      if (!message || !this.render() || !this.reader.isRead()) return;
      begin.destroy();
      untracked(() => this.page.show(message));
    });
  }

  /** The viewer's buttons to other items would cover the editor. */
  private hidePagination(): void {
    const isWriting = computed(() => this.render() && this.isReplying());
    effect((onCleanup) => {
      if (!isWriting()) return;
      const show = (isShown: boolean) => {
        this.slideRendered.emit({ hideShowPagination: isShown ? 'show' : 'hidden' });
        this.footer.setNavFooter(isShown);
      };
      untracked(() => show(false));
      onCleanup(() => show(true));
    });
  }

  protected reply(): void {
    this.hasAsked.set(true);
    this.isReplying.set(true);
    this.drafts.setOpen(this.answer(), true);
  }

  /** Keeps the text and the attachment for the next time. */
  protected closeAddAnswer(): void {
    this.isReplying.set(false);
    this.drafts.setOpen(this.answer(), false);
  }

  protected answerAdded(): void {
    this.isReplying.set(false);
    this.drafts.endDraftFor(this.answer());
    void this.page.answered();
  }

  protected onScroll(event: { detail: { deltaY: number } }): void {
    this.footer.onScroll(event);
  }

  protected readAgain(): void {
    void this.reader.readAgain();
  }

  protected leave(): void {
    this.returnToList.leave(this.moreProps());
  }

  /**
   * Estimated height of an answer in px, so that the page hardly moves when the answer is rendered.
   */
  protected heightOf({ comments = [], message }: ForumMessage): number {
    const lines = Math.ceil(message.length / (isNarrow() ? 42 : 85));
    return 228 + lines * 22 + (comments.length && 36) + comments.length * 125;
  }
}

import {
  afterNextRender,
  computed,
  ElementRef,
  inject,
  Injectable,
  Injector,
  signal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { injectUser } from '../../account/signed-in';
import { TextDraftsService } from '../../account/text-drafts.service';
import { closeOnBack } from '../../ui/open-parts';
import type { ForumMessage } from '../answer-thread';
import { AnswersHomeService } from '../lists/answers-home.service';
import { type AcceptedPost, fieldKeyOf, ForumPostsService } from '../writing/forum-posts.service';
import type { ThreadItem } from '../writing/options/thread-item';
import { ThreadOptionsService } from '../writing/options/thread-options.service';
import { TopAnswerService } from '../writing/top-answer.service';
import { ThreadReader } from './thread-reader';

/** Duration of scrolling to an end of the page, in ms. */
const SCROLL_MS = 300;

/** State and actions that the parts of a thread's page share. */
@Injectable()
export class ThreadPageState {
  private readonly injector = inject(Injector);
  private readonly textDrafts = inject(TextDraftsService);
  private readonly lists = inject(AnswersHomeService);
  private readonly menu = inject(ThreadOptionsService);
  private readonly reader = inject(ThreadReader);
  private readonly topAnswers = inject(TopAnswerService);
  private readonly page: HTMLElement = inject(ElementRef).nativeElement;
  private readonly account = injectUser();

  readonly thread = this.reader.thread;
  readonly content = this.reader.content;
  readonly incomplete = this.reader.incomplete;
  private readonly userId = computed(() => Number(this.account().user?.userAccountId));
  /** Pupils can only read. */
  readonly takesPart = computed(() => !!this.userId() && !this.account().user?.isStudentUser);
  readonly isAsker = computed(() => {
    const { creatorId, userAccount } = this.thread()?.question ?? {};
    return [creatorId, userAccount?.userAccountId].some((id) => Number(id) === this.userId());
  });
  /** The `rootCommentId` of the comment that the user is replying to. */
  readonly replyTo = signal<number | undefined>(undefined);

  constructor() {
    const isReplying = () => this.replyTo() !== undefined;
    closeOnBack(isReplying, () => this.replyTo.set(undefined));
    inject(ForumPostsService)
      .accepted.pipe(takeUntilDestroyed())
      .subscribe((post) => this.showPost(post));
  }

  /** Returns whether the asker wrote this message. */
  isByAsker({ creatorId }: ForumMessage): boolean {
    return creatorId === this.thread()?.question?.creatorId;
  }

  /** Opens the menu of an answer or a comment, or of the question if `of` is empty. */
  async options(event: Event, of: Omit<ThreadItem, 'thread'>): Promise<void> {
    const thread = this.thread();
    const next = thread && (await this.menu.open(event, { thread, ...of }));
    if (next === 'reload' || next === 'deleted') this.lists.refresh();
    if (next === 'changed') this.reader.redraw();
    else if (next === 'reload') void this.reader.readAgain();
    else if (next === 'deleted') this.reader.isDeleted.set(true);
  }

  async markTopAnswer(message: ForumMessage): Promise<void> {
    const thread = this.thread();
    if (!thread || !(await this.topAnswers.rate(thread, message))) return;
    await this.reader.readAgain();
    void this.scrollArea()?.scrollToTop(SCROLL_MS);
  }

  /** Shows a new post, even if its editor was closed before the server accepted it. */
  private showPost({ threadId, target, text }: AcceptedPost): void {
    if (threadId !== this.thread()?.threadId) return;
    // The user may already be writing another reply, also to the same comment.
    const typed = target && this.textDrafts.read(fieldKeyOf(target));
    const isOver = !typed || typed === text;
    if (isOver && target?.rootCommentId && target.rootCommentId === this.replyTo())
      this.replyTo.set(undefined);
    if (!target) this.lists.refresh();
    void this.reader.readAgain();
  }

  /** Scrolls to an answer that was posted from this page. */
  async answered(): Promise<void> {
    await this.reader.read();
    await this.scrollArea()?.scrollToBottom(SCROLL_MS);
    // Answers that were rendered while scrolling may have made the page longer.
    setTimeout(() => void this.scrollArea()?.scrollToBottom(0), SCROLL_MS);
  }

  /** Scrolls to an answer. */
  show(messageId: number): void {
    const row = () => this.page.querySelector<HTMLElement>(`[data-message="${messageId}"]`);
    afterNextRender(() => row()?.scrollIntoView(), { injector: this.injector });
    // Answers that were rendered above may have moved it.
    setTimeout(() => row()?.scrollIntoView({ behavior: 'smooth' }), SCROLL_MS);
  }

  /** Call this when the editor of a text has closed. Loads the content of new links. */
  edited(isChanged: boolean): void {
    this.reader.redraw();
    if (isChanged) this.reader.readContent();
  }

  completeContent(): void {
    this.reader.completeContent();
  }

  private scrollArea(): HTMLIonContentElement | null {
    return this.page.querySelector('ion-content');
  }
}

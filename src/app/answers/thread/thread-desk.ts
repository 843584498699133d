import {
  afterNextRender,
  computed,
  ElementRef,
  inject,
  Injectable,
  Injector,
  signal,
} from '@angular/core';
import { injectUser } from '../../account/signed-in';
import { AnswersHomeService } from '../lists/answers-home.service';
import type { ForumMessage } from '../answer-thread';
import type { ThreadItem } from '../writing/options/thread-item';
import { ThreadOptionsService } from '../writing/options/thread-options.service';
import { TopAnswerService } from '../writing/top-answer.service';
import { closeByStepBack } from '../../ui/open-parts';
import { ThreadReader } from './thread-reader';

/** The way to an end of the page, in ms. */
const SCROLL = 300;

/** What the parts of a thread's page share: who reads, what is open, and what follows from a deed. */
@Injectable()
export class ThreadDesk {
  private readonly injector = inject(Injector);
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
  /** Pupils read, and take no part. */
  readonly takesPart = computed(() => !!this.userId() && !this.account().user?.isStudentUser);
  readonly isAsker = computed(() => {
    const { creatorId, userAccount } = this.thread()?.question ?? {};
    return [creatorId, userAccount?.userAccountId].some((id) => Number(id) === this.userId());
  });
  /** The comment under which a reply is being written. */
  readonly replyTo = signal<number | undefined>(undefined);

  constructor() {
    const isReplying = () => this.replyTo() !== undefined;
    closeByStepBack(isReplying, () => this.replyTo.set(undefined));
  }

  /** Whether whoever asked also wrote this. */
  isByAsker({ creatorId }: ForumMessage): boolean {
    return creatorId === this.thread()?.question?.creatorId;
  }

  /** The menu of an answer or a comment, or of the question itself. */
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
    void this.scrollArea()?.scrollToTop(SCROLL);
  }

  /** A comment or a reply was posted: the reader stays where he is. */
  commented(): void {
    this.replyTo.set(undefined);
    void this.reader.readAgain();
  }

  /** An answer was posted: it stands at the end. */
  async answered(): Promise<void> {
    this.lists.refresh();
    await this.reader.readAgain();
    await this.scrollArea()?.scrollToBottom(SCROLL);
    // What is drawn on the way may have made the page longer.
    setTimeout(() => void this.scrollArea()?.scrollToBottom(0), SCROLL);
  }

  /** Brings one of the answers into view. */
  show(messageId: number): void {
    const row = () => this.page.querySelector<HTMLElement>(`[data-message="${messageId}"]`);
    afterNextRender(() => row()?.scrollIntoView(), { injector: this.injector });
    // What is drawn above it may have pushed it away.
    setTimeout(() => row()?.scrollIntoView({ behavior: 'smooth' }), SCROLL);
  }

  /** Whoever edited a text has closed it; new links in it show what they lead to. */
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

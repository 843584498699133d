import type { HttpErrorResponse } from '@angular/common/http';
import { inject, Injectable, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { SETTINGS } from '../../core/settings';
import { type AnswerThread, type ForumMessage, isLive } from '../answer-thread';
import {
  type AttachedContent,
  AttachedContentService,
  withOldRecords,
} from './attached-content.service';

/**
 * Loads the thread of a page. Until the reply arrives, it has the record that the page was opened
 * with.
 */
@Injectable()
export class ThreadReader {
  private readonly api = inject(ApiService);
  private readonly attached = inject(AttachedContentService);
  private readonly server = inject(SETTINGS).productionServer;

  private readonly shown = signal<AnswerThread | undefined>(undefined);
  readonly thread = this.shown.asReadonly();
  readonly content = signal<AttachedContent>(new Map());
  /** Ids of the messages with attached or linked items that did not load. */
  readonly incomplete = signal<ReadonlySet<number>>(new Set());
  /** Whether the question or one of its answers was deleted. */
  readonly isDeleted = signal(false);
  /** Whether the last request failed, so that the page may be out of date or incomplete. */
  readonly hasFailed = signal(false);
  /** Whether the thread was loaded from the server. */
  readonly isRead = signal(false);
  private reading: Promise<void> | undefined;
  private isOutdated = false;
  private latest: AnswerThread | undefined;
  /**
   * Messages that are being edited, by id. Their records are reused, because a new one would reset
   * the editor.
   */
  private edited = new Map<number, ForumMessage>();

  start(thread: AnswerThread): void {
    this.edited.clear();
    this.shown.set(this.prepared(thread));
    this.isRead.set(false);
    this.isDeleted.set(false);
    this.hasFailed.set(false);
    this.content.set(new Map());
    this.incomplete.set(new Set());
  }

  /** Loads the thread. Calls during a running request share it. */
  read(): Promise<void> {
    return (this.reading ??= this.readAll().finally(() => (this.reading = undefined)));
  }

  /** Loads the thread again after a change, because the reply to a running request may lack it. */
  readAgain(): Promise<void> {
    this.isOutdated = !!this.reading;
    return this.read();
  }

  /** Updates the page after records were changed in place. */
  redraw(): void {
    this.shown.update((thread) => thread && this.prepared(thread));
  }

  /** Loads the items that are attached to the messages or linked there. */
  readContent(): void {
    const thread = this.shown();
    if (thread) void this.showContent(thread);
  }

  /** Loads the items again if some are missing. */
  completeContent(): void {
    if (!this.incomplete().size) return;
    this.readContent();
    this.incomplete.set(new Set());
  }

  private async readAll(): Promise<void> {
    do {
      this.isOutdated = false;
      await this.readOnce();
    } while (this.isOutdated);
  }

  /** Loads the items. Existing cards are kept, so that videos in them play on. */
  private async showContent(reply: AnswerThread): Promise<void> {
    this.latest = reply;
    const [before, lacking] = [this.content(), this.incomplete()];
    const isWanted = () => this.latest === reply && this.shown()?.threadId === reply.threadId;
    const addContent = (content: AttachedContent, stays: (message: number) => boolean) => {
      const former = [...this.content()].filter(([message]) => stays(message));
      this.content.update((old) => withOldRecords(new Map([...former, ...content]), old));
    };
    const { found, failed } = await this.attached.load(reply, (some) => {
      if (isWanted()) addContent(some, () => true);
    });
    if (!isWanted()) return;
    const isIncomplete = (message: number) => !before.has(message) || lacking.has(message);
    this.incomplete.set(new Set([...failed].filter(isIncomplete)));
    addContent(found, (message) => failed.has(message));
  }

  private async readOnce(): Promise<void> {
    const before = this.shown();
    if (!before) return;
    const query = { tId: before.threadId, dec: 'none' };
    const request = this.api.getKv<AnswerThread>(`${this.server}/drills/OpenQuestion.do`, query);
    let isGone = false;
    const reply = await firstValueFrom(request).catch((error: HttpErrorResponse | undefined) => {
      isGone = error?.status === 404;
      return undefined;
    });
    // The page may have changed to another thread meanwhile.
    if (this.shown()?.threadId !== before.threadId) return;
    const isGood = reply?.threadId === before.threadId;
    this.hasFailed.set(!isGood);
    if (isGone) this.isDeleted.set(true);
    if (!isGood) return;
    this.isRead.set(true);
    this.isDeleted.set(false);
    this.shown.update((shown) => this.prepared(merged(reply, shown)));
    void this.showContent(reply);
  }

  /**
   * Copies the records, so that the page notices changes made in place, and removes deleted
   * comments.
   */
  private prepared(thread: AnswerThread): AnswerThread {
    const fresh = <T extends ForumMessage | null | undefined>(message: T): T => {
      if (!message) return message;
      const comments = message.comments?.filter(isLive).map((one) => ({ ...one }));
      return { ...message, message: message.message ?? '', comments };
    };
    const reuseEdited = (message: ForumMessage): ForumMessage =>
      (message.editing && this.edited.get(message.forumMessageId)) || fresh(message);
    const { acceptedAnswer, messages, question } = thread;
    const prepared = {
      ...thread,
      question: question && reuseEdited(question),
      acceptedAnswer: fresh(acceptedAnswer),
      messages: messages?.map(reuseEdited),
    };
    const edited = messagesOf(prepared).filter(({ editing }) => editing);
    this.edited = new Map(edited.map((message) => [message.forumMessageId, message]));
    return prepared;
  }
}

/**
 * Returns the reply. If it has only some of the answers, the shown ones stay. Texts that are being
 * edited stay so, too.
 */
export function merged(reply: AnswerThread, shown: AnswerThread | undefined): AnswerThread {
  const { messages = [] } = reply;
  const old = shown?.messages ?? [];
  const isWhole = messages.length >= reply.answersCount || messages.length >= old.length;
  const editing = new Set(
    messagesOf(shown)
      .filter((one) => one.editing)
      .map(idOf),
  );
  const thread = { ...reply, messages: isWhole ? messages : old };
  for (const message of messagesOf(thread)) {
    if (editing.has(message.forumMessageId)) message.editing = true;
  }
  return thread;
}

const idOf = ({ forumMessageId }: ForumMessage) => forumMessageId;

const messagesOf = (thread: AnswerThread | undefined): ForumMessage[] =>
  [thread?.question, ...(thread?.messages ?? [])].filter((one) => !!one);

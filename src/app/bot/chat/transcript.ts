import { signal } from '@angular/core';
import { sleep } from '../../core/timing';
import { type BotMessage, textOf } from '../bot-message';
import type { BotAttachment } from '../links/bot-attachment';
import { isSameQuestion, type ShownMessage } from './shown-message';

/** Typing speed in ms per letter. */
const MS_PER_LETTER = 10;
/** Pause between two messages, in ms. */
const PAUSE_MS = 1000;
/** How many of the new messages appear one after the other. Older ones are shown at once. */
const MAX_ONE_BY_ONE = 3;

export interface DisplayOptions {
  /** Ms per letter. */
  speed?: number;
  /** Shows the messages without typing or pauses. */
  atOnce?: boolean;
  /** Called right before each message appears. */
  beforeEach?: (message: BotMessage) => void;
}

/** The messages of a conversation. New ones appear one after the other. */
export class Transcript {
  /** Oldest first. */
  readonly messages = signal<readonly ShownMessage[]>([]);
  private batches = Promise.resolve();
  /** Identifies the current list. After `clear`, messages for the old list are dropped. */
  private currentList = {};

  constructor(
    private readonly checkLinks: (message: BotMessage) => BotAttachment[],
    /** Called after each batch. */
    private readonly added: (messages: readonly ShownMessage[]) => void,
  ) {}

  clear(): void {
    this.currentList = {};
    this.batches = Promise.resolve();
    this.messages.set([]);
  }

  push(message: ShownMessage): void {
    this.messages.update((list) => [...list, message]);
  }

  change(message: ShownMessage, changes: Partial<ShownMessage>): void {
    this.messages.update((list) =>
      list.map((each) => (each === message ? { ...each, ...changes } : each)),
    );
  }

  /** Adds messages that aren't shown yet. Resolves when the last one has been typed. */
  add(batch: readonly BotMessage[], options: DisplayOptions = {}): Promise<void> {
    const { currentList } = this;
    const adding = this.batches.then(() => this.addAll(batch, options, currentList));
    // A failed batch must not block the next one.
    this.batches = adding.catch(() => undefined);
    return adding;
  }

  private async addAll(
    batch: readonly BotMessage[],
    { atOnce, beforeEach, speed = MS_PER_LETTER }: DisplayOptions,
    currentList: object,
  ): Promise<void> {
    for (const message of batch) this.adoptServerId(message);
    const known = new Set(this.messages().map(({ id }) => id));
    const fresh = batch.filter(({ id }) => !known.has(id));
    for (const [index, message] of fresh.entries()) {
      if (currentList !== this.currentList) return;
      beforeEach?.(message);
      const isTyped = !atOnce && message.role === 'assistant' && message === fresh.at(-1);
      const shown = { ...message, attachments: this.checkLinks(message), doneTyping: true };
      if (isTyped) await this.type(shown, speed);
      else this.push(shown);
      if (!atOnce && index >= fresh.length - MAX_ONE_BY_ONE) await sleep(PAUSE_MS);
    }
    if (batch.length && currentList === this.currentList) this.added(this.messages());
  }

  /** Gives a question that is already shown the id of the server's copy. */
  private adoptServerId(message: BotMessage): void {
    // An older copy may have the same text.
    if (this.messages().some(({ id }) => id === message.id)) return;
    const local = this.messages().find((shown) => isSameQuestion(shown, message));
    if (local) this.change(local, { id: message.id });
  }

  private async type(message: ShownMessage, speed: number): Promise<void> {
    // Don't animate the text for users who prefer reduced motion.
    if (matchMedia('(prefers-reduced-motion: reduce)').matches) return this.push(message);
    const typing = { since: Date.now(), speed };
    const typed = { ...message, doneTyping: false, typing };
    this.push(typed);
    await sleep(lettersIn(textOf(message)) * speed);
    this.change(typed, { doneTyping: true, typing: undefined });
  }
}

/** Addresses of links are not typed. */
const lettersIn = (text: string): number => text.replace(/\]\([^)]*\)/g, '').length;

import { signal } from '@angular/core';
import { pause } from '../../core/pause';
import { type BotMessage, textOf } from '../bot-message';
import type { BotAttachment } from '../links/bot-attachment';
import { isSameQuestion, type ShownMessage } from './shown-message';

/** How long a letter takes; ms. */
const TYPING_SPEED = 10;
/** Between one message and the next; ms. */
const BREATH = 1000;

export interface Manner {
  /** Ms for each letter. */
  speed?: number;
  /** As history, without typing or pauses. */
  atOnce?: boolean;
  /** Called right before each message appears. */
  beforeEach?: (message: BotMessage) => void;
}

/** The messages of a conversation as they appear, one batch after the other. */
export class Transcript {
  /** The earliest first. */
  readonly messages = signal<readonly ShownMessage[]>([]);
  private batches = Promise.resolve();
  /** Another one once the messages were cleared: what was on its way belongs to the former. */
  private page = {};

  constructor(
    private readonly checkLinks: (message: BotMessage) => BotAttachment[],
    /** Told after each batch. */
    private readonly added: (messages: readonly ShownMessage[]) => void,
  ) {}

  clear(): void {
    this.page = {};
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

  /** Resolves when the last of them has been typed; those that stand there already are left out. */
  add(batch: readonly BotMessage[], manner: Manner = {}): Promise<void> {
    const { page } = this;
    const adding = this.batches.then(() => this.addAll(batch, manner, page));
    // One that fails must not hold up the next.
    this.batches = adding.catch(() => undefined);
    return adding;
  }

  private async addAll(
    batch: readonly BotMessage[],
    { atOnce, beforeEach, speed = TYPING_SPEED }: Manner,
    page: object,
  ): Promise<void> {
    for (const message of batch) this.recognise(message);
    const known = new Set(this.messages().map(({ id }) => id));
    const fresh = batch.filter(({ id }) => !known.has(id));
    for (const message of fresh) {
      if (page !== this.page) return;
      beforeEach?.(message);
      const isTyped = !atOnce && message.role === 'assistant' && message === fresh.at(-1);
      const shown = { ...message, attachments: this.checkLinks(message), doneTyping: true };
      if (isTyped) await this.type(shown, speed);
      else this.push(shown);
      if (!atOnce) await pause(BREATH);
    }
    if (batch.length && page === this.page) this.added(this.messages());
  }

  /** What was shown ahead gets the server's id. */
  private recognise(message: BotMessage): void {
    // It may have been asked before, in the same words.
    if (this.messages().some(({ id }) => id === message.id)) return;
    const ahead = this.messages().find((shown) => isSameQuestion(shown, message));
    if (ahead) this.change(ahead, { id: message.id });
  }

  private async type(message: ShownMessage, speed: number): Promise<void> {
    // Whoever wants no movement gets the text at once.
    if (matchMedia('(prefers-reduced-motion: reduce)').matches) return this.push(message);
    const typing = { since: Date.now(), speed };
    const typed = { ...message, doneTyping: false, typing };
    this.push(typed);
    await pause(lettersIn(textOf(message)) * speed);
    this.change(typed, { doneTyping: true, typing: undefined });
  }
}

/** Addresses of links are not typed. */
const lettersIn = (text: string): number => text.replace(/\]\([^)]*\)/g, '').length;

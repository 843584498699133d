import { computed, signal } from '@angular/core';
import { pause } from '../../core/pause';
import type { Sport } from '../../core/sports/sport-definition';
import {
  type BotMessage,
  type BotReply,
  type BotToolOutput,
  type BotToolRequest,
  isToolRequest,
  textOf,
} from '../bot-message';
import { type BotService, isFailure } from '../bot.service';
import type { BotUtilsService } from '../links/bot-utils.service';
import { toolAttachments, toolOutputs } from '../links/tool-results';
import type { ConversationMemory } from './conversation-memory';
import {
  askedMessage,
  firstGreeting,
  hasOnlyDeadLinks,
  isGreeting,
  nextGreeting,
  QUESTION_ABOUT_LINKS,
  toolMessage,
} from './shown-message';
import { type Manner, Transcript } from './transcript';

/** Ms for each letter of the first greeting. */
const SLOWLY = 50;
const BEFORE_GREETING = 1500;
const BEFORE_DOUBT = 1000;
const A_MOMENT = 2500;

/** What a conversation needs around it. */
export interface ConversationContext {
  sport: Sport;
  /** Read anew for each message: it may have been changed. */
  readonly firstName: string;
  /** The main site's address, for results without one. */
  site: string;
  bot: BotService;
  links: BotUtilsService;
  memory: ConversationMemory;
  /** Somebody asks something, in the chat or from elsewhere. */
  countQuestion(): void;
  /** Says something beside the conversation. */
  tell(text: string): void;
}

/**
 * One person's conversation with one sport's assistant. It goes on while nobody looks at it, until another
 * one is begun.
 */
export class Conversation {
  private readonly transcript: Transcript;
  readonly messages;
  /** The question on its way. */
  readonly pendingMessage = signal('');
  readonly error = signal<string | undefined>(undefined);
  /** While it is looked up which conversation goes on. */
  readonly isOpening = signal(false);
  private readonly busy = signal(0);
  /** From a question until its answer has been typed. */
  readonly isLoading = computed(() => this.busy() > 0);

  private readonly sportName: string;
  private readonly botName: string;
  /** Another one once a new conversation was begun: late replies belong to the former. */
  private turn = {};
  private opened = Promise.resolve();
  private hasAsked = false;
  /** Nobody had asked anything when this was opened. */
  private isFirst = false;

  constructor(private readonly around: ConversationContext) {
    const { links, memory, sport } = around;
    this.sportName = sport.sportName ?? '';
    this.botName = this.sportName.toLowerCase();
    this.transcript = new Transcript(
      ({ content }) => links.checkLinks(content, sport.sportCodeId ?? -1),
      (messages) => memory.keepMessages(messages),
    );
    this.messages = this.transcript.messages.asReadonly();
  }

  // --- Beginning ----------------------------------------------------------------------------

  /** Goes on where it was left, on whatever device. Tells when somebody new has been greeted. */
  open(greeted?: () => void): void {
    const last = this.messages().at(-1);
    const isSearching = !!last?.tool && !last.outputSent;
    if (this.isLoading() || this.isOpening() || isSearching) return;
    this.opened = this.findThread(this.begin(), greeted);
  }

  /** Begins a new one, if wanted with a question; fails when that one was not taken. */
  async cleanThread(question?: string): Promise<void> {
    const turn = this.begin();
    this.around.bot.setThreadId(undefined, this.botName);
    if (question) this.pendingMessage.set(question);
    await pause(BEFORE_GREETING);
    if (question && this.hasAsked) throw new Error('Something else was asked first.');
    if (turn !== this.turn || this.hasAsked) return;
    this.greet();
    if (question) await this.ask(question);
  }

  /** Forgets everything, and whatever is still on its way. */
  begin(): object {
    this.turn = {};
    this.opened = Promise.resolve();
    this.hasAsked = this.isFirst = false;
    this.transcript.clear();
    this.busy.set(0);
    this.isOpening.set(false);
    this.pendingMessage.set('');
    this.error.set(undefined);
    return this.turn;
  }

  private async findThread(turn: object, greeted?: () => void): Promise<void> {
    const { bot, memory } = this.around;
    this.isOpening.set(true);
    const threadId = await memory.readThread();
    if (turn !== this.turn) return;
    bot.setThreadId(threadId, this.botName);
    this.isFirst = threadId === '';
    if (threadId) await this.showHistory(turn);
    else if (threadId === '') await this.welcome(greeted);
    else this.error.set('Your earlier conversation did not load.');
    if (turn === this.turn) this.isOpening.set(false);
  }

  private async showHistory(turn: object): Promise<void> {
    const kept = await this.around.memory.readMessages();
    if (turn !== this.turn) return;
    await this.transcript.add(kept, { atOnce: true });
    const manner = { atOnce: !kept.length };
    const { shown } = await this.exchange(() => this.send(''), turn, { manner });
    await shown;
    void pause(BEFORE_GREETING).then(() => {
      if (turn === this.turn && !this.hasAsked) this.greet();
    });
  }

  private async welcome(greeted?: () => void): Promise<void> {
    await this.around.memory.forgetMessages();
    const greeting = firstGreeting(this.around.firstName, this.sportName);
    void this.transcript.add([greeting], { speed: SLOWLY }).then(greeted);
  }

  private greet(): void {
    if (isGreeting(this.messages().at(-1))) return;
    void this.transcript.add([nextGreeting(this.around.firstName)]);
  }

  // --- Questions and answers ----------------------------------------------------------------

  /** Resolves as soon as the assistant has taken the question, and fails when it has not. */
  async ask(question: string): Promise<void> {
    const { opened, turn } = this;
    this.hasAsked = true;
    this.around.countQuestion();
    this.pendingMessage.set(question);
    const { isTaken } = await this.exchange(
      async () => {
        await opened;
        if (this.isFirst) await this.lookAgain();
        if (turn !== this.turn) throw new Error('Another conversation was begun.');
        return this.send(question);
      },
      turn,
      { question },
    );
    if (!isTaken) throw new Error('The assistant has not taken the question.');
  }

  /** Another device or tab may have begun the conversation meanwhile. */
  private async lookAgain(): Promise<void> {
    const { turn } = this;
    this.isFirst = false;
    const threadId = await this.around.memory.readThread(A_MOMENT);
    if (threadId && turn === this.turn) this.around.bot.setThreadId(threadId, this.botName);
  }

  /** Hands the assistant what its searches have found, once. */
  async toolComplete(tool: BotToolRequest): Promise<void> {
    const last = this.messages().at(-1);
    if (!last?.tool || last.tool.tool_id !== tool.tool_id || last.outputSent) return;
    const { tool_calls: calls } = tool.submit_tool_outputs;
    const { site } = this.around;
    const attachments = toolAttachments(calls, site);
    this.transcript.change(last, { outputSent: true, attachments });
    if (this.isLoading()) return;
    const outputs = toolOutputs(calls, site);
    await this.exchange(() => this.sendResults(outputs, tool.runId), this.turn);
  }

  /** Asks the assistant about a reply of which no link leads anywhere. */
  async doubtLinks(): Promise<void> {
    if (!this.isMadeUp()) return;
    await pause(BEFORE_DOUBT);
    if (this.isMadeUp()) await this.ask(QUESTION_ABOUT_LINKS).catch(() => undefined);
  }

  private isMadeUp(): boolean {
    return !this.isLoading() && hasOnlyDeadLinks(this.messages());
  }

  private async send(question: string): Promise<BotReply> {
    const { bot, firstName, tell } = this.around;
    const post = () =>
      bot.sendMessage(question, `Always call the user ${firstName}.`, this.botName);
    const reply = await post();
    if (!bot.hasForgotten(this.botName)) return reply;
    bot.setThreadId(undefined, this.botName);
    if (!question) return [];
    tell('The bot has forgotten your earlier conversation. This is a new one');
    return post();
  }

  private sendResults(outputs: BotToolOutput[], runId: string): Promise<BotReply> {
    return this.around.bot.sendToolResults(outputs, `${runId}`, this.botName);
  }

  /** Posts something; `shown` resolves when the reply has been typed. */
  private async exchange(
    post: () => Promise<BotReply>,
    turn: object,
    { manner, question }: { manner?: Manner; question?: string } = {},
  ): Promise<{ isTaken: boolean; shown: Promise<void> }> {
    this.busy.update((count) => count + 1);
    this.error.set(undefined);
    const reply = await post().catch((error: unknown) => {
      if (turn === this.turn) this.error.set(error instanceof Error ? error.message : `${error}`);
    });
    const isTaken = !!reply && (isToolRequest(reply) || Array.isArray(reply)) && !isFailure(reply);
    if (turn !== this.turn) return { isTaken, shown: Promise.resolve() };
    // It stays in sight while the assistant searches.
    if (question && reply && isToolRequest(reply)) this.transcript.push(askedMessage(question));
    const settle = () => question && this.pendingMessage.set('');
    // A greeting may still be typed: only then does the question come into the list.
    const isListed = isTaken && Array.isArray(reply);
    if (!isListed) settle();
    const beforeEach = (message: BotMessage) => {
      if (message.role === 'user' && textOf(message) === question) settle();
    };
    const shown = this.take(reply, turn, { ...manner, beforeEach }).finally(() => {
      if (turn !== this.turn) return;
      settle();
      this.busy.update((count) => count - 1);
    });
    return { isTaken, shown };
  }

  private async take(reply: BotReply | void, turn: object, manner: Manner = {}): Promise<void> {
    if (!reply) return;
    if (isToolRequest(reply)) this.searchResponse(reply);
    else if (Array.isArray(reply)) await this.show(reply, turn, manner);
    else await this.takeRefusal(reply.message ?? '', turn);
  }

  private async show(reply: readonly BotMessage[], turn: object, manner: Manner): Promise<void> {
    const { bot, memory } = this.around;
    const threadId = reply.find(({ thread_id: id }) => id && id !== 'undefined')?.thread_id;
    if (threadId) {
      bot.setThreadId(threadId, this.botName);
      memory.keepThread(threadId);
    }
    await this.transcript.add([...reply].reverse(), manner);
    if (threadId && turn === this.turn) memory.keepRun(threadId);
  }

  private searchResponse(request: BotToolRequest): void {
    const { bot, memory } = this.around;
    const { runId, threadId } = request;
    if (threadId) {
      memory.keepRun(threadId, runId);
      bot.setThreadId(threadId, this.botName);
    }
    this.transcript.push(toolMessage({ ...request, tool_id: `f_${Date.now()}`, run_id: runId }));
  }

  /** A run that still waits for an answer of ours is in the way of every question: it is dropped. */
  private async takeRefusal(message: string, turn: object): Promise<void> {
    const runId = /(run_.*?) is active/.exec(message)?.[1].trim();
    this.error.set(message);
    if (!runId) return;
    try {
      const reply = await this.sendResults([{ cancel: true }], runId);
      if (turn !== this.turn) return;
      this.error.set(undefined);
      this.around.tell(
        'The bot was still busy with something else. Please send your question again',
      );
      if (isToolRequest(reply) || Array.isArray(reply)) await this.take(reply, turn);
      else this.error.set(reply.message ?? '');
    } catch {
      // The refusal stands there already.
    }
  }
}

import { computed, signal } from '@angular/core';
import type { Sport } from '../../core/sports/sport-definition';
import { sleep } from '../../core/timing';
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
import { sendOnce } from './send-once';
import {
  askedMessage,
  firstGreeting,
  hasOnlyDeadLinks,
  isGreeting,
  messagesOf,
  nextGreeting,
  QUESTION_ABOUT_LINKS,
  toolMessage,
  withoutRepeats,
} from './shown-message';
import { type DisplayOptions, Transcript } from './transcript';

/** Typing speed of the first greeting, in ms per letter. */
const GREETING_MS_PER_LETTER = 50;
const GREETING_DELAY_MS = 1500;
const LINK_QUESTION_DELAY_MS = 1000;
const READ_TIMEOUT_MS = 2500;

interface Exchange {
  options?: DisplayOptions;
  question?: string;
  /** Whether the reply only repeats the conversation. */
  isHistory?: boolean;
}

/** The services and data that a conversation needs. */
export interface ConversationContext {
  sport: Sport;
  /** Read again for each message, because the name may change. */
  readonly firstName: string;
  /** Address of the main site, for relative links in search results. */
  site: string;
  bot: BotService;
  links: BotUtilsService;
  memory: ConversationMemory;
  /** Called for each question. */
  countQuestion(): void;
  /** Shows a message outside the chat. */
  notify(text: string): void;
}

/**
 * A user's conversation with the assistant of one sport. It continues while the chat is closed,
 * until a new one begins.
 */
export class Conversation {
  private readonly transcript: Transcript;
  readonly messages;
  /** The question that is being sent. */
  readonly pendingMessage = signal('');
  readonly error = signal<string | undefined>(undefined);
  /** Whether the user's last conversation is being loaded. */
  readonly isOpening = signal(false);
  private readonly busy = signal(0);
  /** True from a question until its answer has been typed. */
  readonly isLoading = computed(() => this.busy() > 0);

  private readonly sportName: string;
  private readonly botName: string;
  /** Identifies the current conversation. Replies to an older one are ignored. */
  private turn = {};
  private opened = Promise.resolve();
  private hasAsked = false;
  /** Whether the user had no conversation yet when this one was opened. */
  private isFirst = false;

  constructor(private readonly context: ConversationContext) {
    const { links, memory, sport } = context;
    this.sportName = sport.sportName ?? '';
    this.botName = this.sportName.toLowerCase();
    this.transcript = new Transcript(
      ({ content }) => links.checkLinks(content, sport.sportCodeId ?? -1),
      (messages) => memory.keepMessages(messages),
    );
    this.messages = this.transcript.messages.asReadonly();
  }

  // --- Opening ------------------------------------------------------------------------------

  /**
   * Continues the user's last conversation, from any device. Calls `greeted` after greeting a new
   * user.
   */
  open(greeted?: () => void): void {
    const last = this.messages().at(-1);
    const isSearching = !!last?.tool && !last.outputSent;
    if (this.isLoading() || this.isOpening() || isSearching) return;
    this.opened = this.findThread(this.begin(), greeted);
  }

  /** Starts a new conversation. Rejects if the given question was not accepted. */
  async cleanThread(question?: string): Promise<void> {
    const turn = this.begin();
    this.context.bot.setThreadId(undefined, this.botName);
    if (question) this.pendingMessage.set(question);
    await sleep(GREETING_DELAY_MS);
    if (question && this.hasAsked) throw new Error('Something else was asked first.');
    if (turn !== this.turn || this.hasAsked) return;
    this.greet();
    if (question) await this.ask(question);
  }

  /** Clears the conversation. Replies that are still to come will be ignored. */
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
    const { bot, memory } = this.context;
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
    const stored = await this.context.memory.readMessages();
    if (turn !== this.turn) return;
    // A new conversation may have begun on another device.
    const earlier = messagesOf(this.context.bot.getThreadId(this.botName), stored);
    await this.transcript.add(earlier, { atOnce: true });
    // A greeting alone is not a part of the history.
    const options = { atOnce: !earlier.some((one) => one.thread_id) };
    const { shown } = await this.exchange(() => this.send(''), turn, { options, isHistory: true });
    await shown;
    void sleep(GREETING_DELAY_MS).then(() => {
      // "Try again" is offered only in an empty chat.
      if (turn === this.turn && !this.hasAsked && !this.error()) this.greet();
    });
  }

  private async welcome(greeted?: () => void): Promise<void> {
    await this.context.memory.forgetMessages();
    const greeting = firstGreeting(this.context.firstName, this.sportName);
    void this.transcript.add([greeting], { speed: GREETING_MS_PER_LETTER }).then(greeted);
  }

  private greet(): void {
    if (isGreeting(this.messages().at(-1))) return;
    void this.transcript.add([nextGreeting(this.context.firstName)]);
  }

  // --- Questions and answers ----------------------------------------------------------------

  /** Resolves when the assistant has accepted the question; rejects if it hasn't. */
  async ask(question: string): Promise<void> {
    const { opened, turn } = this;
    this.hasAsked = true;
    this.context.countQuestion();
    this.pendingMessage.set(question);
    const { isTaken } = await this.exchange(
      async () => {
        await opened;
        if (this.isFirst) await this.readThreadAgain();
        if (turn !== this.turn) throw new Error('Another conversation was begun.');
        return this.sendOnce(
          () => this.send(question),
          (messages) => this.isNew(question, messages),
        );
      },
      turn,
      { question },
    );
    if (!isTaken) throw new Error('The assistant has not taken the question.');
  }

  /** The user may have begun a conversation on another device or tab. */
  private async readThreadAgain(): Promise<void> {
    const { turn } = this;
    this.isFirst = false;
    const threadId = await this.context.memory.readThread(READ_TIMEOUT_MS);
    if (threadId && turn === this.turn) this.context.bot.setThreadId(threadId, this.botName);
  }

  /** Sends the results of a search to the assistant, once. */
  async toolComplete(tool: BotToolRequest): Promise<void> {
    const last = this.messages().at(-1);
    if (!last?.tool || last.tool.tool_id !== tool.tool_id || last.outputSent) return;
    const { tool_calls: calls } = tool.submit_tool_outputs;
    const { site } = this.context;
    const attachments = toolAttachments(calls, site);
    this.transcript.change(last, { outputSent: true, attachments });
    if (this.isLoading()) return;
    const outputs = toolOutputs(calls, site);
    const isAnswer = ([latest]: BotMessage[]) => latest?.run_id === tool.runId;
    const { isTaken } = await this.exchange(
      () => this.sendOnce(() => this.sendResults(outputs, tool.runId), isAnswer),
      this.turn,
    );
    const unsent = this.messages().find((one) => one.tool?.tool_id === tool.tool_id);
    // The chat sends the results again when it is opened next.
    if (!isTaken && unsent) this.transcript.change(unsent, { outputSent: false });
  }

  /** Asks the assistant about its last reply if all links in it are bad. */
  async askAboutBadLinks(): Promise<void> {
    if (!this.hasOnlyBadLinks()) return;
    await sleep(LINK_QUESTION_DELAY_MS);
    if (this.hasOnlyBadLinks()) await this.ask(QUESTION_ABOUT_LINKS).catch(() => undefined);
  }

  private hasOnlyBadLinks(): boolean {
    return !this.isLoading() && hasOnlyDeadLinks(this.messages());
  }

  private async send(question: string): Promise<BotReply> {
    const { bot, firstName, notify } = this.context;
    const post = () =>
      bot.sendMessage(question, `Always call the user ${firstName}.`, this.botName);
    const reply = await post();
    if (!bot.hasForgotten(this.botName)) return reply;
    bot.setThreadId(undefined, this.botName);
    if (!question) return [];
    notify('The bot has forgotten your earlier conversation. This is a new one');
    return post();
  }

  private async sendResults(outputs: BotToolOutput[], runId: string): Promise<BotReply> {
    const reply = await this.context.bot.sendToolResults(outputs, `${runId}`, this.botName);
    // Another question may have cancelled the search.
    const isOver = isFailure(reply) && /run_\S+ has ended/.test(textOf((reply as BotMessage[])[0]));
    return isOver ? this.send('') : reply;
  }

  private sendOnce(
    post: () => Promise<BotReply>,
    hasArrived: (messages: BotMessage[]) => boolean,
  ): Promise<BotReply> {
    const { turn } = this;
    const canLook = () => turn === this.turn && !!this.context.bot.getThreadId(this.botName);
    return sendOnce({ post, hasArrived, canLook, read: () => this.send('') });
  }

  /** Whether the latest question of the conversation is this one, and isn't shown yet. */
  private isNew(question: string, messages: readonly BotMessage[]): boolean {
    const latest = messages.find(({ role }) => role === 'user');
    const isShown = this.messages().some(({ id }) => id === latest?.id);
    return !!latest && !isShown && textOf(latest) === question;
  }

  /** Sends a request and shows the reply. `shown` resolves when the reply has been typed. */
  private async exchange(
    post: () => Promise<BotReply>,
    turn: object,
    { isHistory, options, question }: Exchange = {},
  ): Promise<{ isTaken: boolean; shown: Promise<void> }> {
    this.busy.update((count) => count + 1);
    this.error.set(undefined);
    const reply = await post().catch((error: unknown) => {
      if (turn === this.turn) this.error.set(errorMessage(error));
    });
    const isTaken = !!reply && (isToolRequest(reply) || Array.isArray(reply)) && !isFailure(reply);
    if (turn !== this.turn) return { isTaken, shown: Promise.resolve() };
    if (isTaken) this.keepThread(reply, !isHistory);
    // Keep showing the question while the assistant searches.
    if (question && reply && isToolRequest(reply)) this.transcript.push(askedMessage(question));
    const settle = () => question && this.pendingMessage.set('');
    // The question may appear in the list only after a greeting. Until then, it stays pending.
    const isListed = isTaken && Array.isArray(reply);
    if (!isListed) settle();
    const beforeEach = (message: BotMessage) => {
      if (message.role === 'user' && textOf(message) === question) settle();
    };
    const shown = this.handle(reply, turn, { ...options, beforeEach }).finally(() => {
      if (turn !== this.turn) return;
      settle();
      this.busy.update((count) => count - 1);
    });
    return { isTaken, shown };
  }

  private async handle(
    reply: BotReply | void,
    turn: object,
    options: DisplayOptions = {},
  ): Promise<void> {
    if (!reply) return;
    if (isToolRequest(reply)) this.searchResponse(reply);
    else if (Array.isArray(reply)) await this.show(reply, turn, options);
    else await this.handleRefusal(reply, turn);
  }

  private async show(
    reply: readonly BotMessage[],
    turn: object,
    options: DisplayOptions,
  ): Promise<void> {
    const { bot, memory } = this.context;
    const threadId = threadOf(reply);
    if (threadId) bot.setThreadId(threadId, this.botName);
    await this.transcript.add(withoutRepeats(reply).reverse(), options);
    if (threadId && turn === this.turn) memory.keepRun(threadId);
  }

  private keepThread(reply: BotReply, isAnswer: boolean): void {
    const threadId = Array.isArray(reply) && threadOf(reply);
    if (threadId) this.context.memory.keepThread(threadId, isAnswer);
  }

  private searchResponse(request: BotToolRequest): void {
    const { bot, memory } = this.context;
    const { runId, threadId } = request;
    if (threadId) {
      memory.keepRun(threadId, runId);
      bot.setThreadId(threadId, this.botName);
    }
    this.transcript.push(toolMessage({ ...request, tool_id: `f_${Date.now()}`, run_id: runId }));
  }

  /**
   * Cancels the search that blocks a question. While the chat opens there is no question yet, and
   * the search may belong to another device.
   */
  private async handleRefusal(refusal: { message?: string }, turn: object): Promise<void> {
    const runId = activeRun(refusal);
    this.error.set(refusal.message ?? '');
    if (!runId || this.isOpening()) return;
    try {
      const reply = await this.sendResults([{ cancel: true }], runId);
      if (turn !== this.turn) return;
      this.error.set(undefined);
      this.context.notify(
        'The bot was still busy with something else. Please send your question again',
      );
      if (isToolRequest(reply) || Array.isArray(reply)) await this.handle(reply, turn);
      else this.error.set(reply.message ?? '');
    } catch {
      // The error is already shown.
    }
  }
}

const UNREACHED = 'The bot could not be reached. Check your connection, then try again.';

/** Browsers report a failed connection as a TypeError, each with another message. */
function errorMessage(error: unknown): string {
  const isSilent = error instanceof DOMException && error.name === 'TimeoutError';
  if (error instanceof TypeError || isSilent) return UNREACHED;
  return error instanceof Error ? error.message : `${error}`;
}

/** Returns the id of the run that blocks a question, if the reply names one. */
const activeRun = (reply: BotReply): string | undefined =>
  'message' in reply ? /(run_.*?) is active/.exec(reply.message ?? '')?.[1].trim() : undefined;

const threadOf = (reply: readonly BotMessage[]): string | undefined =>
  reply.find(({ thread_id: id }) => id && id !== 'undefined')?.thread_id;

import { inject, Service } from '@angular/core';
import { readJson } from '../core/read-json';
import { SETTINGS } from '../core/settings';
import {
  type BotContent,
  type BotMessage,
  type BotReply,
  type BotToolOutput,
  isToolRequest,
  textPart,
} from './bot-message';

const FAILURE = 'There was an error fetching the response.';
const FAILED = 'error';
const NOT_FOUND = 404;
/** Longest wait for an answer, and for the messages of a conversation; ms. */
const TIMEOUT_MS = 300_000;
const READ_TIMEOUT_MS = 20_000;

/**
 * Talks to the assistants' server, which has one assistant per sport. It is an outside service, so
 * it gets only the conversation, without cookies or the session.
 */
@Service()
export class BotService {
  private readonly endpoint = inject(SETTINGS).assistantServer;
  /** Id of the current conversation, by the sport's name in lower case. */
  private readonly threads = new Map<string, string>();
  /** Ids of conversations that the server no longer has. */
  private readonly forgotten = new Set<string>();

  /** Without an id, the next message starts a new conversation. */
  setThreadId(id: string | undefined, sport: string): void {
    if (id) this.threads.set(sport, id);
    else this.threads.delete(sport);
  }

  getThreadId(sport: string): string | undefined {
    return this.threads.get(sport);
  }

  /** Returns whether the server no longer has the current conversation. */
  hasForgotten(sport: string): boolean {
    return this.forgotten.has(this.getThreadId(sport) ?? '');
  }

  /** Sends a question. An empty one only loads the messages. */
  sendMessage(userQuery: string, additionalInstructions: string, sport: string): Promise<BotReply> {
    const timeoutMs = userQuery ? TIMEOUT_MS : READ_TIMEOUT_MS;
    return this.post({ userQuery, additionalInstructions }, sport, timeoutMs);
  }

  sendToolResults(outputs: BotToolOutput[], runId: string, sport: string): Promise<BotReply> {
    return this.post({ tool_outputs: outputs, runId }, sport);
  }

  checkRunStatus(runId: string, sport: string): Promise<BotReply> {
    return this.post({ runId }, sport);
  }

  private async post(content: object, sport: string, timeoutMs = TIMEOUT_MS): Promise<BotReply> {
    const threadId = this.getThreadId(sport);
    const address = `${this.endpoint}/assistant/${encodeURIComponent(sport)}?dt=${Date.now()}`;
    const reply = await fetch(address, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      credentials: 'omit',
      body: JSON.stringify({ ...content, threadId }),
      signal: AbortSignal.timeout(timeoutMs),
    });
    const body = readJson<BotReply | null>(await reply.text());
    const isEmpty = reply.ok && !Object.keys(body ?? []).length && !Array.isArray(body);
    if (isEmpty || !isReadable(body)) throw new Error('The reply could not be read.');
    this.noteWhetherKnown(threadId, reply.status !== NOT_FOUND);
    return reply.ok ? body : [failedReply(body)];
  }

  private noteWhetherKnown(threadId: string | undefined, isKnown: boolean): void {
    if (isKnown) this.forgotten.delete(threadId ?? '');
    else if (threadId) this.forgotten.add(threadId);
  }
}

/**
 * Returns whether the chat can show the reply. Messages are stored, so a broken one would cause an
 * error every time.
 */
function isReadable(body: BotReply | null | undefined): body is BotReply {
  if (!body || typeof body !== 'object') return false;
  if (Array.isArray(body)) return body.every((message) => message?.content?.every(hasText));
  return !isToolRequest(body) || Array.isArray(body.submit_tool_outputs?.tool_calls);
}

/** Content of other kinds has no text to check. */
const hasText = ({ text }: BotContent): boolean => !text || typeof text.value === 'string';

/** Turns a server error into a message of the assistant. */
function failedReply(body: BotReply): BotMessage {
  const message = 'message' in body ? body.message : undefined;
  return {
    id: `${FAILED}${Date.now()}`,
    role: 'assistant',
    content: [textPart(message || FAILURE)],
    created_at: new Date().toISOString(),
  };
}

export const isFailure = (reply: BotReply): boolean =>
  Array.isArray(reply) && !!reply[0]?.id?.startsWith(FAILED);

import { sleep } from '../../core/timing';
import type { BotMessage, BotReply } from '../bot-message';
import { isFailure } from '../bot.service';

const UNANSWERED = 'The bot has not answered. Please send your question again.';

/** When to look whether a request without a reply has arrived; ms after the last look. */
const CHECK_DELAYS_MS = [1000, 3000, 8000];

interface Request {
  post: () => Promise<BotReply>;
  /** Loads the conversation. */
  read: () => Promise<BotReply>;
  /** Whether the messages, newest first, show that the request has arrived. */
  hasArrived: (messages: BotMessage[]) => boolean;
  /** Whether the conversation is known and still open. */
  canLook: () => boolean;
}

/**
 * Sends a request to the assistant. If the reply is lost, because the device has slept or the line
 * has failed, this looks for the answer in the stored conversation, and rejects if there is none. A
 * lost reply that asked the app to search is never stored, so then there is none.
 */
export async function sendOnce(request: Request): Promise<BotReply> {
  const isOnline = navigator.onLine;
  try {
    return await request.post();
  } catch (error) {
    const reply = isOnline && (await findReply(request));
    if (reply) return reply;
    throw error;
  }
}

async function findReply({ canLook, hasArrived, read }: Request): Promise<BotReply | undefined> {
  let hasReached = false;
  for (const wait of CHECK_DELAYS_MS) {
    if (!canLook()) return undefined;
    await sleep(wait);
    if (!canLook()) return undefined;
    const reply = await read().catch(() => undefined);
    if (!Array.isArray(reply)) continue;
    if (isFailure(reply) || !hasArrived(reply)) return undefined;
    if (reply[0].role === 'assistant') return reply;
    // The answer may still be being written.
    hasReached = true;
  }
  if (hasReached) throw new Error(UNANSWERED);
  return undefined;
}

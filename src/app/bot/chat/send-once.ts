import { pause } from '../../core/pause';
import type { BotMessage, BotReply } from '../bot-message';
import { isFailure } from '../bot.service';

/** When to look whether a request without a reply has arrived; ms after the last look. */
const LOOKS = [1000, 3000, 8000];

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
 * has failed, the conversation shows whether the request has arrived. Rejects if it hasn't.
 */
export async function sendOnce(request: Request): Promise<BotReply> {
  const hasLine = navigator.onLine;
  try {
    return await request.post();
  } catch (error) {
    const reply = hasLine && (await findReply(request));
    if (reply) return reply;
    throw error;
  }
}

async function findReply({ canLook, hasArrived, read }: Request): Promise<BotReply | undefined> {
  let found: BotMessage[] | undefined;
  for (const wait of LOOKS) {
    if (!canLook()) return undefined;
    await pause(wait);
    if (!canLook()) return undefined;
    const reply = await read().catch(() => undefined);
    if (!Array.isArray(reply)) continue;
    if (isFailure(reply) || !hasArrived(reply)) return undefined;
    found = reply;
    // Otherwise the answer is still being written.
    if (reply[0].role === 'assistant') break;
  }
  return found;
}

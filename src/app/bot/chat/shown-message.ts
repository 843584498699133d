import { type BotMessage, type BotToolRequest, textOf, textPart } from '../bot-message';
import { attachmentStatus, type BotAttachment } from '../links/bot-attachment';
import type { Typing } from './bot-text.component';

/** A message as the chat shows it, and as the device keeps it. */
export interface ShownMessage extends BotMessage {
  /** Until then its links can't be pressed. */
  doneTyping: boolean;
  typing?: Typing;
  /** The links in its text, or what a search has found. */
  attachments?: BotAttachment[];
  /** What the assistant wants done, on the message that says so. */
  tool?: BotToolRequest;
  outputSent?: boolean;
}

export const QUESTION_ABOUT_LINKS = '\u{1F64B}\u{1F3FB} Excuse me, are those links made up?';
const GREETING_END = 'what are you coaching this week?';
const GREETED = 1_710_273_487;

function greeting(id: string, text: string): BotMessage {
  return {
    id,
    object: 'thread.message',
    created_at: GREETED,
    assistant_id: '',
    thread_id: '',
    run_id: '',
    role: 'assistant',
    content: [textPart(text)],
    file_ids: [],
    metadata: {},
  };
}

/** For those who meet the sport's assistant for the first time. */
export function firstGreeting(firstName: string, sportName: string): BotMessage {
  const game = sportName.toLowerCase();
  return greeting(
    'msg_Sfirst',
    [
      `Hi ${firstName}, I'm ${sportName} Bot`,
      `I am an expert ${sportName} coach. Ask me anything about ${game} coaching, or just ${game}. Or the rules of ${game}, I read them once!`,
      'What are you coaching this week?',
    ].join('\n\n'),
  );
}

export const nextGreeting = (firstName: string): BotMessage =>
  greeting(`msg_S${Date.now()}`, `Hi ${firstName}, ${GREETING_END}`);

export const isGreeting = (message: BotMessage | undefined): boolean =>
  message?.role === 'assistant' && textOf(message).includes(GREETING_END);

const ASKED = 'asked';

/** The user's own words, for as long as the server has not sent them back. */
export const askedMessage = (question: string): ShownMessage => ({
  id: `${ASKED}${Date.now()}`,
  role: 'user',
  content: [textPart(question)],
  created_at: Date.now(),
  doneTyping: true,
});

/** Whether the server's message is one that the app has shown ahead. */
export const isSameQuestion = (shown: ShownMessage, message: BotMessage): boolean =>
  shown.id.startsWith(ASKED) && message.role === 'user' && textOf(shown) === textOf(message);

/** Tells that a search begins, and holds its request. */
export function toolMessage(tool: BotToolRequest): ShownMessage {
  return {
    id: 'msg_1',
    role: 'assistant',
    assistant_id: '',
    content: [textPart('I am going to run a search for you:...')],
    created_at: Date.now(),
    tool,
    doneTyping: true,
  };
}

/** Whether the latest reply links only what does not exist, and was not asked about that already. */
export function hasOnlyDeadLinks(messages: readonly ShownMessage[]): boolean {
  const last = messages.at(-1);
  const asked = messages.filter(({ role }) => role === 'user').at(-1);
  return (
    last?.role === 'assistant' &&
    !last.tool &&
    last.content.length === 1 &&
    !!last.attachments?.length &&
    last.attachments.every((each) => attachmentStatus(each) === 'invalid') &&
    !(asked && textOf(asked) === QUESTION_ABOUT_LINKS)
  );
}

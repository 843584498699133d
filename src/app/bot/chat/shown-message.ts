import { type BotMessage, type BotToolRequest, textOf, textPart } from '../bot-message';
import { attachmentStatus, type BotAttachment } from '../links/bot-attachment';
import type { Typing } from './bot-text.component';

/** A message as the chat shows it and the device stores it. */
export interface ShownMessage extends BotMessage {
  /** Links can be tapped only when the text has been typed. */
  doneTyping: boolean;
  typing?: Typing;
  /** The links in the text, or the results of a search. */
  attachments?: BotAttachment[];
  /** The assistant's request for a search, on the message that announces it. */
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

/** Greets users who are new to the assistant of this sport. */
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

/** The user's question, shown until the server sends its own copy. */
export const askedMessage = (question: string): ShownMessage => ({
  id: `${ASKED}${Date.now()}`,
  role: 'user',
  content: [textPart(question)],
  created_at: Date.now(),
  doneTyping: true,
});

/** Returns whether a server's message is the copy of a question that is already shown. */
export const isSameQuestion = (shown: ShownMessage, message: BotMessage): boolean =>
  shown.id.startsWith(ASKED) && message.role === 'user' && textOf(shown) === textOf(message);

/** Leaves out the messages of other conversations, and what the app itself has said in them. */
export function messagesOf(
  threadId: string | undefined,
  stored: readonly ShownMessage[],
): readonly ShownMessage[] {
  const isOther = ({ thread_id: id }: ShownMessage) =>
    !!id && id !== 'undefined' && id !== threadId;
  return stored.some(isOther) ? stored.filter(({ thread_id: id }) => id === threadId) : stored;
}

/** Leaves out questions that the user has sent again because there was no answer. */
export const withoutRepeats = (newestFirst: readonly BotMessage[]): BotMessage[] =>
  newestFirst.filter((message, index) => {
    const next = newestFirst[index - 1];
    const isRepeated = message.role === 'user' && next?.role === 'user';
    return !isRepeated || textOf(message) !== textOf(next);
  });

/** Whether the question is the last one of the conversation, and was answered. */
export function isAnswered(question: string, messages: readonly ShownMessage[]): boolean {
  const asked = messages.filter(({ role }) => role === 'user').at(-1);
  const answer = asked && messages[messages.indexOf(asked) + 1];
  return !!answer && textOf(asked) === question && !isGreeting(answer);
}

/** Announces a search, and holds its request. */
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

/**
 * Returns whether all links in the last reply are bad, and the assistant wasn't just asked about
 * that.
 */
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

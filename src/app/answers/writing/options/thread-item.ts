import type { UserAccount } from '../../../account/user-details';
import type { AnswerThread, Flags, ForumMessage, ForumMessageComment } from '../../answer-thread';

/** The item whose menu is open: the comment if there is one, else the answer, else the question. */
export interface ThreadItem {
  thread: AnswerThread;
  message?: ForumMessage;
  comment?: ForumMessageComment;
}

export type ItemKind = 'Question' | 'Answer' | 'Comment';

export function kindOf({ message, comment }: ThreadItem): ItemKind {
  if (comment) return 'Comment';
  return message ? 'Answer' : 'Question';
}

/** Returns all records of an item. The top answer has two in its thread. */
export function recordsOf({ thread, message, comment }: ThreadItem): Flags[] {
  return comment ? [comment] : copiesOf(thread, message ?? thread.question);
}

export function copiesOf(thread: AnswerThread, message: ForumMessage | undefined): ForumMessage[] {
  const { acceptedAnswer } = thread;
  const isTop = acceptedAnswer?.forumMessageId === message?.forumMessageId;
  return [message, isTop ? acceptedAnswer : undefined].filter((one) => !!one);
}

export function authorOf({
  thread,
  message,
  comment,
}: ThreadItem): Partial<UserAccount> | undefined {
  if (comment) return comment.userAccount ?? comment.user;
  return message ? message.userAccount : thread.userAccount;
}

/** Returns the question as a single text, for an assistant that doesn't see the thread. */
export function questionText({ title, question }: AnswerThread): string {
  const text = question?.message ?? '';
  return text && title.length > text.length ? title : text;
}

import type { UserAccount } from '../../../account/user-details';
import type { AnswerThread, Flags, ForumMessage, ForumMessageComment } from '../../answer-thread';

/** What a menu was opened for: a comment, else an answer, else the question. */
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

/** The record that carries the item's flags. */
export const flagsOf = ({ thread, message, comment }: ThreadItem): Flags | undefined =>
  comment ?? message ?? thread.question;

/** Whether somebody reported it. */
export function isFlagged(item: ThreadItem): boolean {
  const flags = flagsOf(item);
  return !!flags?.flaggedAdvertisement || !!flags?.flaggedInappropriate;
}

export function authorOf({
  thread,
  message,
  comment,
}: ThreadItem): Partial<UserAccount> | undefined {
  if (comment) return comment.userAccount ?? comment.user;
  return message ? message.userAccount : thread.userAccount;
}

/** The question in one text, for who answers without seeing the thread. */
export function questionText({ title, question }: AnswerThread): string {
  const text = question?.message ?? '';
  return text && title.length > text.length ? title : text;
}

import type { AnswerThread } from '../answer-thread';

/** What the assistant is asked for a thread: the question, or its title where that says more. */
export function questionText({ question, title }: AnswerThread): string {
  const text = question?.message ?? '';
  return text && title && title.length > text.length ? title : text;
}

import type { AnswerThread } from '../answer-thread';
import type { AnswerDraft } from '../drafts';

/** Returns the parameters that the server needs whenever something in a thread changes. */
export function namesOf(thread: AnswerThread) {
  const { answersPageName, categoryName, pageName, sportName, threadId } = thread;
  return {
    answerPage: fileIn(answersPageName ?? pageName),
    threadId,
    sportName,
    catName: categoryName,
    langCode: 'en',
    page: pageName,
    forward: 'ajax',
  };
}

const fileIn = (address = '') => address.slice(address.lastIndexOf('/') + 1);

/**
 * Returns whether the draft answers this thread, even if the thread's category has changed since.
 */
export const isDraftFor = (
  { pageName }: Pick<AnswerThread, 'pageName'>,
  { url }: AnswerDraft,
): boolean => !!fileIn(url) && fileIn(url) === fileIn(pageName);

/** Returns the thread's address below "/app", as drafts store it. */
export const draftAddress = ({ pageName }: AnswerThread): string =>
  (pageName ?? '').replace(/^\/drills/, '');

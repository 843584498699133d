import type { AnswerThread } from '../answer-thread';
import type { AnswerDraft } from '../drafts';

/** What the server wants to be told of a thread whenever something on its page changes. */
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

/** Whether an answer is being written to this thread, whose category may have changed since. */
export const isDraftFor = ({ pageName }: AnswerThread, { draft, url }: AnswerDraft): boolean =>
  !!draft && !!fileIn(url) && fileIn(url) === fileIn(pageName);

/** The thread's address below "/app", which a draft of an answer keeps. */
export const draftAddress = ({ pageName }: AnswerThread): string =>
  (pageName ?? '').replace(/^\/drills/, '');

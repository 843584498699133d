import type { AnswerThread } from '../answer-thread';

/** What the server wants to be told of a thread whenever something on its page changes. */
export function namesOf(thread: AnswerThread) {
  const { answersPageName, categoryName, pageName, sportName, threadId } = thread;
  const page = answersPageName ?? pageName ?? '';
  return {
    answerPage: page.slice(page.lastIndexOf('/') + 1),
    threadId,
    sportName,
    catName: categoryName,
    langCode: 'en',
    page: pageName,
    forward: 'ajax',
  };
}

/** The thread's address below "/app", by which a draft of an answer belongs to it. */
export const draftAddress = ({ pageName }: AnswerThread): string =>
  (pageName ?? '').replace(/^\/drills/, '');

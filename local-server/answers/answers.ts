import type { Access } from '../../src/app/folders/folder-rights.ts';
import { isStaff, type Person } from '../person.ts';
import { accountById, personRecord } from '../samples/accounts.ts';
import { serverDate } from '../server-date.ts';
import { collection, type Store } from '../store.ts';
import { hockey } from './samples/hockey.ts';
import { football, netball, support } from './samples/other-sports.ts';
import { type Message, type Thread, type ThreadComment, threadsOf } from './samples/thread.ts';

/** Code of the sport under which questions of the help centre are stored. */
export const SUPPORT = 4278;

export const threads = collection('threads', () => [
  ...threadsOf({ sportCodeId: 1001, sportName: 'Hockey', firstId: 52_000, samples: hockey }),
  ...threadsOf({ sportCodeId: 1002, sportName: 'Netball', firstId: 52_100, samples: netball }),
  ...threadsOf({ sportCodeId: 1011, sportName: 'Football', firstId: 52_200, samples: football }),
  ...threadsOf({ sportCodeId: SUPPORT, sportName: 'Support', firstId: 52_300, samples: support }),
]);

export function threadById(store: Store, id: number): Thread | undefined {
  return threads(store).find(({ threadId }) => threadId === id);
}

/**
 * Finds a thread by the id at the end of its page name, so that links from before a move still
 * work.
 */
export function threadByPage(store: Store, page: string): Thread | undefined {
  const id = /^\/drills\/answers\/.+-(\d+)\.jsp$/.exec(page)?.[1];
  return id ? threadById(store, Number(id)) : undefined;
}

export const messagesOf = ({ answers, question }: Thread): Message[] => [question, ...answers];

export function messageById(
  store: Store,
  id: number,
): { thread: Thread; message: Message } | undefined {
  for (const thread of threads(store)) {
    const message = messagesOf(thread).find(({ forumMessageId }) => forumMessageId === id);
    if (message) return { thread, message };
  }
  return undefined;
}

/**
 * Whether the owner of a plan, drawing, video or picture has attached it to a question or answer.
 * Everybody who can read the forum may then see it.
 */
export const isAttached = (
  store: Store,
  list: 'customPracticeIds' | 'sessionEntityIds',
  id: number,
  ownerId: number,
): boolean =>
  threads(store)
    .flatMap(messagesOf)
    .some((message) => message.authorId === ownerId && message[list].includes(id));

/** Returns all comments of all threads, including replies. */
export const threadComments = (store: Store): ThreadComment[] =>
  threads(store)
    .flatMap(messagesOf)
    .flatMap(({ comments }) => comments.flatMap((comment) => [comment, ...comment.replies]));

export const threadComment = (store: Store, id: number): ThreadComment | undefined =>
  threadComments(store).find(({ commentId }) => commentId === id);

/** Returns "Attack & Defence" as "Attack-Defence", which needs no escapes in an address. */
const slugify = (name: string) => name.replace(/[^A-Za-z0-9]+/g, '-').replace(/^-|-$/g, '');

/** Returns the thread's page, such as "/drills/answers/Hockey/General/how-do-i-52000.jsp". */
export function pageOf({ categoryName, sportFolder, threadId, title }: Thread): string {
  const slug = slugify(title.toLowerCase()).slice(0, 60);
  return `/drills/answers/${sportFolder}/${slugify(categoryName)}/${slug}-${threadId}.jsp`;
}

/** Returns what a person may do in the forum: guests and pupils only read, staff may also edit. */
export function accessToForum(person: Person): Access {
  if (isStaff(person)) return 'edit';
  return person.account && !person.account.user['isStudentUser'] ? 'contribute' : 'view';
}

/** Who reads a thread, and at which origin. Only staff see the authors' e-mail addresses. */
interface Reader {
  person?: Person;
  origin?: string;
}

function personIn(store: Store, id: number, reader: Reader) {
  const account = accountById(store, id);
  if (!account) return undefined;
  const isTold = reader.person && isStaff(reader.person);
  return { ...personRecord(account), ...(isTold && { email: account.user.email }) };
}

function commentRecord(store: Store, comment: ThreadComment, reader: Reader): object {
  const person = personIn(store, comment.authorId, reader);
  return {
    commentId: comment.commentId,
    rootCommentId: comment.rootCommentId,
    comment: comment.comment,
    commentDate: serverDate(comment.posted),
    deletorDate: comment.deleted ? serverDate(comment.deleted) : '',
    user: person,
    userAccount: person,
    flaggedAdvertisement: !!comment.flaggedAdvertisement,
    flaggedInappropriate: !!comment.flaggedInappropriate,
    replies: comment.replies.map((reply) => commentRecord(store, reply, reader)),
  };
}

function messageRecord(store: Store, { threadId }: Thread, message: Message, reader: Reader) {
  const attached = <K extends string>(name: K, ids: number[]) => ids.map((id) => ({ [name]: id }));
  return {
    forumMessageId: message.forumMessageId,
    threadId,
    message: message.message.replaceAll('{site}', reader.origin ?? ''),
    creatorId: message.authorId,
    datePosted: serverDate(message.posted),
    userAccount: personIn(store, message.authorId, reader),
    comments: message.comments.map((comment) => commentRecord(store, comment, reader)),
    attachedPracticeVariants: attached('practiceVariantId', message.practiceVariantIds),
    attachedCustomPractices: attached('customPracticeId', message.customPracticeIds),
    attachedSessions: attached('sessionEntityId', message.sessionEntityIds),
    flaggedAdvertisement: !!message.flaggedAdvertisement,
    flaggedInappropriate: !!message.flaggedInappropriate,
  };
}

/** Returns a thread in the form that the app reads. */
export function threadRecord(store: Store, thread: Thread, reader: Reader = {}) {
  const page = pageOf(thread);
  const question = messageRecord(store, thread, thread.question, reader);
  const messages = thread.answers.map((answer) => messageRecord(store, thread, answer, reader));
  const { accepted } = thread;
  const chosen = messages.find(({ forumMessageId: id }) => id === accepted?.forumMessageId);
  return {
    threadId: thread.threadId,
    title: thread.title,
    pageName: page,
    answersPageName: page,
    sportName: thread.sportName,
    categoryName: thread.categoryName,
    answersCount: thread.answers.length,
    viewed: thread.viewed,
    dateAdded: question.datePosted,
    userAccount: question.userAccount,
    question,
    acceptedAnswer: chosen && accepted ? { ...chosen, acceptedAnswerScore: accepted.score } : null,
    acceptedAnswerId: chosen?.forumMessageId ?? 0,
    messages,
  };
}

/**
 * Returns the "Related Questions" of a drill or drawing: first those about it, then those with
 * similar words.
 */
export function relatedQuestions(
  store: Store,
  item: {
    practiceVariantId?: number;
    customPracticeId?: number;
    sportCodeId: number;
    text: string;
  },
  limit = 4,
) {
  const words = item.text.toLowerCase().match(/[a-z]{5,}/g) ?? [];
  const rank = ({ question, title }: Thread) =>
    question.practiceVariantIds.includes(item.practiceVariantId ?? -1) ||
    question.customPracticeIds.includes(item.customPracticeId ?? -1)
      ? 1000
      : words.filter((word) => title.toLowerCase().includes(word.slice(0, 5))).length;
  return threads(store)
    .filter((thread) => thread.sportCodeId === item.sportCodeId && rank(thread) > 0)
    .sort((a, b) => rank(b) - rank(a) || b.question.posted - a.question.posted)
    .slice(0, limit)
    .map((thread) => threadRecord(store, thread));
}

/*
 * Handles what signed-in people write in the forum, from questions and answers to the choice of a
 * top answer and the watching of threads. Each handler finds its target and makes its checks
 * before it changes the store, so a refused request leaves no half-made entry. New questions and
 * answers also enter the sport's feed, while answers, comments and acceptance notify the people
 * concerned. A refusal is null, false or an error text, depending on the action.
 */
import { mayAdd } from '../../src/app/folders/folder-rights.ts';
import { STARS } from '../../src/app/ui/stars.ts';
import { type Actions, json, numberField, type SignedInRequest, text } from '../action.ts';
import { escaped } from '../core/escaped.ts';
import { interactions } from '../core/interactions.ts';
import { sports } from '../core/sports.ts';
import { notify, notifyOthers } from '../notifications/notifications.ts';
import { isStaff } from '../person.ts';
import { accounts } from '../samples/accounts.ts';
import { newId, type Store } from '../store.ts';
import {
  accessToForum,
  messageById,
  threadById,
  threadComment,
  threadRecord,
  threads,
} from './answers.ts';
import { CATEGORIES } from './categories.ts';
import type { Message, Thread, ThreadComment } from './samples/thread.ts';

const REFUSED = 'error';

/**
 * Both limits are included: with 4 and 200, a title of 4 or 200 characters passes, one of 3 or 201
 * doesn't.
 */
const isBetween = (text: string, least: number, most: number) =>
  text.length >= least && text.length <= most;

/** Returns plain text as the HTML of a message. */
const asMarkup = (text: string) => `<p>${escaped(text).replaceAll('\n', '<br>')}</p>`;

/**
 * Needs a letter straight after the opening bracket or its slash, so "2 < 3 > 1" counts as plain
 * text.
 */
const isMarkup = (text: string) => /<\/?[a-z][^>]*>/i.test(text);

const mayWrite = ({ person }: SignedInRequest) => mayAdd(accessToForum(person));

/**
 * Builds a message without storing it; the caller puts it into a thread. It takes a new id, so
 * call it only after all checks.
 */
function newMessage({ account, fields, store }: SignedInRequest, message: string): Message {
  // Drops zero and what isn't a number: "12", "x" and "0" give [12].
  const ids = (name: string) => fields.getAll(name).map(Number).filter(Boolean);
  return {
    forumMessageId: newId(store),
    authorId: account.user.userAccountId,
    message,
    posted: Date.now(),
    practiceVariantIds: ids('practiceVariantId'),
    customPracticeIds: ids('customPracticeId'),
    sessionEntityIds: ids('sessionEntityId'),
    comments: [],
  };
}

function ask(request: SignedInRequest): unknown {
  const { store, fields } = request;
  const title = fields.get('title') ?? '';
  const text = fields.get('message') ?? '';
  const sport = sports(store).find(
    ({ SportCodeId }) => SportCodeId === numberField(request, 'scId'),
  );
  // An index outside the list finds no category, which is refused below.
  const category = CATEGORIES[numberField(request, 'fscIndex')];
  // Counts the characters as typed, before asMarkup lengthens the text with tags and escapes.
  const isGood = isBetween(title, 4, 200) && isBetween(text, 4, 1000);
  if (!sport || !category || !isGood || !mayWrite(request)) return null;
  const list = threads(store);
  const thread: Thread = {
    threadId: newId(store),
    sportCodeId: sport.SportCodeId,
    sportName: sport.PracticeSportName,
    sportFolder: sport.DrillsDirectory,
    categoryName: category,
    title,
    viewed: 0,
    question: newMessage(request, asMarkup(text)),
    answers: [],
  };
  list.push(thread);
  trend(store, thread);
  return threadRecord(store, thread, request);
}

/** Puts the question at the top of the sport's feed. */
function trend(store: Store, { sportCodeId, threadId: contentId }: Thread): void {
  interactions(store).push({ sportCodeId, contentId, contentType: 'QUESTION' });
}

/** Notifies the asker and everybody who watches the thread, except the author of the answer. */
function notifyReaders(store: Store, thread: Thread, by: number): void {
  const watching = accounts(store)
    .filter(({ watchedThreads }) => watchedThreads.includes(thread.threadId))
    .map(({ user }) => user.userAccountId);
  const news = { did: 'responded', contentType: 'Thread', threadId: thread.threadId };
  notifyOthers(store, [thread.question.authorId, ...watching], by, news);
}

function answer(request: SignedInRequest): string {
  const { account, fields, person, store } = request;
  const thread = threadById(store, numberField(request, 'threadId'));
  const text = fields.get('answer')?.trim() ?? '';
  const most = isStaff(person) ? 4000 : 2000;
  // The text is already trimmed, so spaces at its ends don't help to reach 11 characters.
  if (!thread || !isBetween(text, 11, most) || !mayWrite(request)) return REFUSED;
  thread.answers.push(newMessage(request, isMarkup(text) ? text : asMarkup(text)));
  notifyReaders(store, thread, account.user.userAccountId);
  trend(store, thread);
  return 'success';
}

/** Adds a comment to a message or, if `root` is given, a reply to that comment. */
function comment(request: SignedInRequest, root?: ThreadComment): unknown {
  const { account, fields, store } = request;
  const found = messageById(store, numberField(request, 'forumMessageId'));
  const text = fields.get('commentText')?.trim() ?? '';
  if (!found || !isBetween(text, 4, 200) || !mayWrite(request)) return null;
  // The app finds new comments by their higher ids.
  const commentId = newId(store);
  const by = account.user.userAccountId;
  // A reply joins the list of its root and carries the root's id; a comment joins the message and
  // is its own root. New id 57 gets `rootCommentId` 40 under root 40, but 57 without a root.
  (root?.replies ?? found.message.comments).push({
    commentId,
    rootCommentId: root?.commentId ?? commentId,
    authorId: by,
    comment: escaped(text).replaceAll('\n', '<br>'),
    posted: Date.now(),
    replies: [],
  });
  // The new reply is already in `root.replies`, so its author is among these writers; notifyOthers
  // gets `by` to leave that account out. Deleted comments don't make their authors recipients.
  const writers = root ? [root, ...root.replies].filter(({ deleted }) => !deleted) : [];
  const people = [found.message.authorId, ...writers.map(({ authorId }) => authorId)];
  const { threadId } = found.thread;
  const { forumMessageId } = found.message;
  const news = { did: 'commented', contentType: 'ForumMessage', threadId, forumMessageId };
  notifyOthers(store, people, by, news);
  return { commentId };
}

/** Sets the top answer. Only the signed-in asker may do so, whatever account the request names. */
function accept(request: SignedInRequest): unknown {
  const { account, store } = request;
  const thread = threadById(store, numberField(request, 'threadId'));
  const score = numberField(request, 'score');
  const wanted = numberField(request, 'acceptedAnswerId');
  // Searches only this thread's answers, so neither its question nor an answer from another thread
  // can be accepted.
  const chosen = thread?.answers.find(({ forumMessageId }) => forumMessageId === wanted);
  const by = account.user.userAccountId;
  const isAsker = thread?.question.authorId === by && mayWrite(request);
  if (!chosen || !isAsker || !STARS.some((star) => star === score)) return false;
  // Replaces an earlier choice, so a thread has at most one top answer.
  thread.accepted = { forumMessageId: chosen.forumMessageId, score };
  // Askers may accept their own answer, but then there is nobody to tell.
  if (chosen.authorId !== by) {
    const news = { did: 'accepted', contentType: 'ForumMessage', by: [by] };
    const { threadId } = thread;
    notify(store, chosen.authorId, { ...news, threadId, forumMessageId: wanted });
  }
  return true;
}

function watch(request: SignedInRequest, isWatched: boolean): string {
  const { account, store } = request;
  const id = numberField(request, 'threadId');
  if (!threadById(store, id) || !mayWrite(request)) return REFUSED;
  // Taking the id out first keeps it from being listed twice: watching 5 again turns [5, 7] into
  // [7, 5], and stopping leaves [7].
  const others = account.watchedThreads.filter((one) => one !== id);
  account.watchedThreads = isWatched ? [...others, id] : others;
  return 'success';
}

/**
 * Question.do pairs each category name with its index in CATEGORIES, and ask looks up `fscIndex`
 * in the same list. Reordering it would file questions from forms that are already open under the
 * wrong category.
 */
export const writingActions: Actions = {
  'drills/Question.do': json(({ store }) => ({
    sports: Object.fromEntries(
      sports(store).map(({ PracticeSportName }) => [
        PracticeSportName,
        CATEGORIES.map((name, index) => [name, index]),
      ]),
    ),
  })),
  'drills/AskQuestion.do': json(ask),
  'drills/AnswerQuestion.do': text(answer),
  'drills/Thread/CommentOnForumMessage.do': json((request) => comment(request)),
  'drills/Thread/ReplyToForumMessageComment.do': json((request) => {
    // An unknown or deleted root ends here with null, before anything is added.
    const root = threadComment(request.store, numberField(request, 'rootCommentId'));
    return root && !root.deleted ? comment(request, root) : null;
  }),
  'drills/Thread/SetThisAnswerAccepted.do': json(accept),
  'drills/Thread/Watch.do': text((request) => watch(request, true)),
  'drills/Thread/StopWatching.do': text((request) => watch(request, false)),
};

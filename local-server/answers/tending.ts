/*
 * Lets staff delete, edit, recategorise and republish what is in the forum. Actions wrapped in
 * forStaff check the person first, then run a function that changes the store in place and returns
 * whether it worked, which becomes the reply text. The JSON actions for staff check the person
 * themselves and reply null on refusal.
 */
import {
  type Actions,
  json,
  numberField,
  openText,
  type SignedInRequest,
  text,
} from '../action.ts';
import { isStaff } from '../person.ts';
import { accounts } from '../samples/accounts.ts';
import { collection, drop } from '../store.ts';
import { messageById, threadById, threadRecord, threads } from './answers.ts';
import { categories } from './categories.ts';
import { NOT_STAFF } from './moderation.ts';

const REFUSED = 'error';

/**
 * Pages that staff asked to have rendered again. Only the name is stored; the address is never
 * fetched.
 */
const renderedPages = collection<{ page: string; at: number }>('renderedPages', () => []);

/** Defines a text action that only staff may use. */
const forStaff = (run: (request: SignedInRequest) => boolean) =>
  text((request) => {
    // Checked before `run`, so a refused person changes nothing in the store.
    if (!isStaff(request.person)) return NOT_STAFF;
    return run(request) ? 'success' : REFUSED;
  });

const threadIn = (request: SignedInRequest, name = 'threadId') =>
  threadById(request.store, numberField(request, name));

function deleteThread(request: SignedInRequest): boolean {
  const thread = threadIn(request);
  if (!thread) return false;
  // Compares by identity, so threadIn has to return the stored object and not a copy.
  drop(threads(request.store), (one) => one === thread);
  for (const account of accounts(request.store)) {
    // Without this, accounts would go on watching an id that no longer has a thread.
    account.watchedThreads = account.watchedThreads.filter((id) => id !== thread.threadId);
  }
  return true;
}

function deleteAnswer(request: SignedInRequest): boolean {
  const found = messageById(request.store, numberField(request, 'messageId'));
  const index = found ? found.thread.answers.indexOf(found.message) : -1;
  // Refuses a message that isn't among the answers. Its index of -1 would make splice remove the
  // last answer instead.
  if (!found || index < 0) return false;
  const { thread, message } = found;
  thread.answers.splice(index, 1);
  // The top answer is kept by id, so it has to go with the answer it points to.
  if (thread.accepted?.forumMessageId === message.forumMessageId) delete thread.accepted;
  return true;
}

function updateText(request: SignedInRequest): boolean {
  const found = messageById(request.store, numberField(request, 'messageId'));
  const text = request.fields.get('fmMessage')?.trim();
  // A text of spaces only is trimmed to nothing and refused, so an edit can't empty a message.
  if (!found || !text) return false;
  found.message.message = text;
  return true;
}

/**
 * Moves a thread to another sport or category. Its page gets a new name; the old one still leads to
 * it.
 */
function move(request: SignedInRequest): boolean {
  const thread = threadIn(request, 'tId');
  const id = numberField(request, 'fsclId');
  // One id stands for a sport and a category together, so both come from the same entry.
  const target = categories(request.store).find((one) => one.id === id);
  if (!thread || !target) return false;
  const { DrillsDirectory, PracticeSportName, SportCodeId } = target.sport;
  Object.assign(thread, {
    sportCodeId: SportCodeId,
    sportName: PracticeSportName,
    sportFolder: DrillsDirectory,
    categoryName: target.category,
  });
  return true;
}

export const tendingActions: Actions = {
  'drills/DeleteThread.do': forStaff(deleteThread),
  'drills/DeleteAnswer.do': forStaff(deleteAnswer),
  'drills/UpdateAnswer.do': forStaff(updateText),
  'drills/RepublishThread.do': json((request) => {
    const thread = isStaff(request.person) && threadIn(request, 'tId');
    return thread ? threadRecord(request.store, thread, request) : null;
  }),
  'adminapp/Answers/UpdateThreadLists.do': forStaff(({ store }) => {
    // Covers the threads of every sport; an absent flag is what marks a thread as listed.
    for (const thread of threads(store)) delete thread.unlisted;
    return true;
  }),
  'drills/AnswersForum/LoadCategories.do': json((request) =>
    isStaff(request.person)
      ? categories(request.store).map(({ category, id, sport }) => ({
          id,
          sportLanguage: { languageName: sport.PracticeSportName },
          categoryLanguage: { languageName: category },
        }))
      : null,
  ),
  'drills/AnswersForum/ChangeCategory.do': text((request) =>
    isStaff(request.person) && move(request) ? 'success' : 'error.jsp',
  ),
  'drills/Render/KvSsrPage.do': openText(({ fields, store }) => {
    renderedPages(store).push({ page: fields.get('dest') ?? '', at: Date.now() });
    return 'success';
  }),
};

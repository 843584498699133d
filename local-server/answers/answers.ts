import { json, numberField, type Actions, type SignedInRequest } from '../action.ts';
import { accountById, personRecord } from '../samples/accounts.ts';
import { type Message, sampleThreads, type Thread } from './sample-answers.ts';
import { collection, nextId, type Store } from '../store.ts';
import { sports } from '../core/sports.ts';

export const threads = collection('threads', sampleThreads);

/** The forum's categories, the same for every sport; each is known by its place. */
const CATEGORIES = ['Fitness', 'General', 'Rules', 'Team selection'];

/** "31/12/2026 18:05:00.000", as the server writes every date. */
function dateText(time: number): string {
  const date = new Date(time);
  const two = (value: number) => String(value).padStart(2, '0');
  const day = [two(date.getDate()), two(date.getMonth() + 1), date.getFullYear()].join('/');
  const clock = [date.getHours(), date.getMinutes(), date.getSeconds()].map(two).join(':');
  return `${day} ${clock}.${String(date.getMilliseconds()).padStart(3, '0')}`;
}

function messageRecord(store: Store, { threadId }: Thread, message: Message) {
  const author = accountById(store, message.authorId);
  const attached = <K extends string>(name: K, ids: number[]) => ids.map((id) => ({ [name]: id }));
  return {
    forumMessageId: message.forumMessageId,
    threadId,
    message: message.message,
    creatorId: message.authorId,
    datePosted: dateText(message.posted),
    userAccount: author && personRecord(author),
    comments: [],
    attachedPracticeVariants: attached('practiceVariantId', message.practiceVariantIds),
    attachedCustomPractices: attached('customPracticeId', message.customPracticeIds),
    attachedSessions: attached('sessionEntityId', message.sessionEntityIds),
    flaggedAdvertisement: !!message.flaggedAdvertisement,
    flaggedInappropriate: !!message.flaggedInappropriate,
  };
}

/** A thread as the app reads it. */
export function threadRecord(store: Store, thread: Thread) {
  const name = thread.title
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .slice(0, 60);
  const page = `${thread.sportFolder}/${thread.categoryName}/${name}-${thread.threadId}.html`;
  const question = messageRecord(store, thread, thread.question);
  return {
    threadId: thread.threadId,
    title: thread.title,
    pageName: `/drills/answers/${page}`,
    answersPageName: `/drills/answers/${page}`,
    sportName: thread.sportName,
    categoryName: thread.categoryName,
    answersCount: thread.answers.length,
    viewed: thread.viewed,
    dateAdded: question.datePosted,
    userAccount: question.userAccount,
    question,
    acceptedAnswer: null,
    messages: thread.answers.map((answer) => messageRecord(store, thread, answer)),
  };
}

/** What a drill's page shows under "Related Questions": those about the drill, then those like it. */
export function relatedQuestions(
  store: Store,
  drill: { practiceVariantId: number; sportCodeId: number; words: string },
  limit = 4,
) {
  const words = drill.words.toLowerCase().match(/[a-z]{5,}/g) ?? [];
  const rank = ({ question, title }: Thread) =>
    question.practiceVariantIds.includes(drill.practiceVariantId)
      ? 1000
      : words.filter((word) => title.toLowerCase().includes(word.slice(0, 5))).length;
  return threads(store)
    .filter((thread) => thread.sportCodeId === drill.sportCodeId && rank(thread) > 0)
    .sort((a, b) => rank(b) - rank(a) || b.question.posted - a.question.posted)
    .slice(0, limit)
    .map((thread) => threadRecord(store, thread));
}

function ask(request: SignedInRequest) {
  const { store, fields, account } = request;
  const title = fields.get('title') ?? '';
  const text = fields.get('message') ?? '';
  const sport = sports(store).find(
    ({ SportCodeId }) => SportCodeId === numberField(request, 'scId'),
  );
  const category = CATEGORIES[numberField(request, 'fscIndex')];
  if (!sport || !category || !isBetween(title, 4, 200) || !isBetween(text, 4, 1000)) return null;
  const ids = (name: string) => fields.getAll(name).map(Number).filter(Boolean);
  const list = threads(store);
  const messages = list.flatMap(({ question, answers }) => [question, ...answers]);
  const thread: Thread = {
    threadId: nextId(list, ({ threadId }) => threadId),
    sportCodeId: sport.SportCodeId,
    sportName: sport.PracticeSportName,
    sportFolder: sport.DrillsDirectory,
    categoryName: category,
    title,
    viewed: 0,
    question: {
      forumMessageId: nextId(messages, ({ forumMessageId }) => forumMessageId),
      authorId: account.user.userAccountId,
      message: asMarkup(text),
      posted: Date.now(),
      practiceVariantIds: ids('practiceVariantId'),
      customPracticeIds: ids('customPracticeId'),
      sessionEntityIds: ids('sessionEntityId'),
    },
    answers: [],
  };
  list.push(thread);
  return threadRecord(store, thread);
}

const isBetween = (text: string, least: number, most: number) =>
  text.length >= least && text.length <= most;

/** What was typed into a plain field, as a message's markup. */
function asMarkup(text: string): string {
  const escaped = text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');
  return `<p>${escaped.replaceAll('\n', '<br>')}</p>`;
}

export const answerActions: Actions = {
  'drills/Question.do': json(({ store }) => ({
    sports: Object.fromEntries(
      sports(store).map(({ PracticeSportName }) => [
        PracticeSportName,
        CATEGORIES.map((name, index) => [name, index]),
      ]),
    ),
  })),
  'drills/AskQuestion.do': json(ask),
};

import { numberField, text, type Actions } from '../action.ts';
import { messageById, threadById, threadRecord } from '../answers/answers.ts';
import { drillById, toFeedRecord, toRecentRecord } from '../drills/library.ts';
import { accessToFolder } from '../folders/folder-tree.ts';
import {
  isClassmates,
  isOfAccount,
  isPupil,
  type SignedInPerson,
  type Person,
  pupilIdOf,
} from '../person.ts';
import type { PlanRecord } from '../planner/plan-record.ts';
import { planById, planSummary } from '../planner/plan-store.ts';
import { planFor } from '../planner/rights.ts';
import { personById } from '../samples/accounts.ts';
import { sketchFor } from '../sketches/rights.ts';
import { sketchById, sketchRecord } from '../sketches/sketch.ts';
import { collection, newId, type Store } from '../store.ts';
import { sampleNotifications, type SampleNotification } from './sample-notifications.ts';

const notifications = collection(
  'notifications',
  sampleNotifications,
  ({ by, receiver }, { userAccountId: id }) => receiver === id || by.every((one) => one === id),
);

/** Announced to all users from the control desk. */
export interface Announcement {
  restartWarning?: string | null;
  majorRestart?: string;
  lockOutUsers?: string[];
  lockOutIPs?: string[];
}
export const announcements = collection<Announcement>('announcements', () => [{}]);

type News = Omit<SampleNotification, 'interactionNotificationId' | 'receiver' | 'at' | 'viewed'>;

/** Returns the same text for notifications that differ only in who acted and when. */
const matterOf = (news: News): string => {
  const { did, contentType, drillId, planId, threadId, forumMessageId, sketchId } = news;
  const content = { drillId, planId, threadId, forumMessageId, sketchId, folder: news.folder };
  return JSON.stringify([did, contentType, content]);
};

/**
 * Notifies a user of what others did with their content. If an equal notification is still unread,
 * the names are added to it: "A and B have answered".
 */
export function notify(store: Store, receiver: number, news: News): void {
  const list = notifications(store);
  const unread = list.filter((one) => one.receiver === receiver && !one.viewed && !one.viewedBy);
  const known = unread.find((one) => matterOf(one) === matterOf(news));
  if (known) {
    const by = [...new Set([...news.by, ...known.by])];
    Object.assign(known, news, { by, at: Date.now() });
    return;
  }
  const interactionNotificationId = newId(store);
  list.push({ ...news, interactionNotificationId, receiver, at: Date.now(), viewed: 0 });
}

/** Notifies everybody who takes part in a conversation, except the one who has acted. */
export function notifyOthers(
  store: Store,
  people: readonly number[],
  by: number,
  news: Omit<News, 'by'>,
): void {
  for (const receiver of new Set(people)) {
    if (receiver !== by) notify(store, receiver, { ...news, by: [by] });
  }
}

const PAGE = 10;

/** Returns the record that a notification is about. */
function contentOf(store: Store, not: SampleNotification): object {
  const userRating = { rating: not.rating ?? 0 };
  const drill = not.drillId && drillById(store, not.drillId);
  if (drill) {
    const { title } = toRecentRecord(store, drill, '');
    return { practice: { ...toFeedRecord(store, drill), title, userRating } };
  }
  if (not.planId !== undefined) {
    const plan = planById(store, not.planId);
    if (!plan) return {};
    return { session: { ...planSummary(plan), userRating } };
  }
  if (not.threadId) return newsOfThread(store, not);
  const sketch = not.sketchId && sketchById(store, not.sketchId);
  if (sketch) return { chalkBoard: { ...sketchRecord(store, sketch), userRating } };
  if (not.folder) return { sessionFolder: not.folder };
  if (not.follows) return { userAccount: personById(store, not.follows) };
  if (not.campaign) return { pushCampaign: not.campaign };
  return { roleLink: { confirmed: !!not.confirmed } };
}

/** Returns the thread of a notification and, in it, the message or else the receiver's answer. */
function newsOfThread(store: Store, not: SampleNotification): object {
  const thread = threadById(store, Number(not.threadId));
  if (!thread) return {};
  const question = threadRecord(store, thread);
  const own = thread.answers.findLast(({ authorId }) => authorId === not.receiver);
  const forumMessageId = not.forumMessageId ?? own?.forumMessageId;
  const creatorId = forumMessageId && messageById(store, forumMessageId)?.message.authorId;
  const { threadId, sportName } = thread;
  return { question, answer: { forumMessageId, creatorId, threadId, sportName, thread: question } };
}

/** Returns when the person read a notification, or 0. Each pupil of a class reads it separately. */
const viewedAt = (person: Person, { viewed, viewedBy }: SampleNotification): number =>
  viewedBy?.[pupilIdOf(person)] ?? viewed;

function record(person: Person, not: SampleNotification): PlanRecord {
  const { store } = person;
  const viewed = viewedAt(person, not);
  return {
    interactionNotificationId: not.interactionNotificationId,
    interactionType: { name: not.did },
    contentType: not.contentType,
    viewedMillis: viewed ? String(viewed) : '',
    lastInteractionMillis: String(not.at),
    interactionUsers: not.by.flatMap((id) => {
      const userAccount = personById(store, id);
      return userAccount ? [{ userAccount }] : [];
    }),
    ...contentOf(store, not),
  };
}

/**
 * Whether the person receives a notification. Those about content that was deleted, or that they
 * can't open, are left out. Pupils aren't notified about the content of others in their class.
 */
function isHeard(person: SignedInPerson, not: SampleNotification): boolean {
  const { store } = person;
  const { folder, forumMessageId, planId, sketchId, threadId } = not;
  if (!isOfAccount(person, not.receiver)) return false;
  const plan = planId ? planFor(person, planId) : undefined;
  const sketch = sketchId ? sketchFor(person, sketchId) : undefined;
  return (
    (!planId || (!!plan && !isClassmates(person, plan.ownerId, plan.userProfileId))) &&
    (!sketchId || (!!sketch && !isClassmates(person, sketch.authorId, sketch.userProfileId))) &&
    (!threadId || !!threadById(store, threadId)) &&
    (!forumMessageId || !!messageById(store, forumMessageId)) &&
    // Pupils can't open shared folders.
    (!folder || (!person.pupil && !!accessToFolder(person, folder.sessionFolderId)))
  );
}

/**
 * Returns a notification without the long texts of its plan, because the app reads the unread ones
 * every two minutes.
 */
function withoutTexts({ session, ...not }: PlanRecord): PlanRecord {
  if (!session) return not;
  const { purpose: _1, shortStory: _2, longStory: _3, ...short } = session;
  return { ...not, session: short };
}

const ownOf = (person: SignedInPerson) =>
  notifications(person.store).filter((not) => isHeard(person, not));

export const notificationActions: Actions = {
  'drills/Interactions/UnviewedNotifications.do': text((request) => {
    const { person, store } = request;
    const unread = ownOf(person)
      .filter((not) => !viewedAt(person, not))
      .sort((a, b) => b.at - a.at);
    return JSON.stringify({
      notifications: unread.map((not) => withoutTexts(record(person, not))),
      restartWarning: null,
      majorRestart: '',
      lockOutUsers: [],
      lockOutIPs: [],
      ...announcements(store)[0],
    });
  }),
  'drills/Interactions/LoadViewedNotfications.do': text((request) => {
    const { person } = request;
    const start = numberField(request, 'offSet') || 0;
    const read = ownOf(person)
      .filter((not) => viewedAt(person, not))
      .sort((a, b) => b.at - a.at)
      .slice(start, start + PAGE);
    return JSON.stringify({ notifications: read.map((not) => record(person, not)) });
  }),
  'drills/Interactions/SetViewed.do': text((request) => {
    const id = numberField(request, 'inIds[0]');
    const { person, store } = request;
    // Find it by its id first, because `isHeard` takes long.
    const found = notifications(store).find((one) => one.interactionNotificationId === id);
    const own = found && isHeard(person, found) ? found : undefined;
    if (own && isPupil(person)) own.viewedBy = { ...own.viewedBy, [pupilIdOf(person)]: Date.now() };
    else if (own) own.viewed = Date.now();
    return own ? 'success' : 'error';
  }),
};

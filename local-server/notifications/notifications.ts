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
const groupKeyOf = (news: News): string => {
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
  const known = unread.find((one) => groupKeyOf(one) === groupKeyOf(news));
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
function contentOf(store: Store, notification: SampleNotification): object {
  const userRating = { rating: notification.rating ?? 0 };
  const drill = notification.drillId && drillById(store, notification.drillId);
  if (drill) {
    const { title } = toRecentRecord(store, drill, '');
    return { practice: { ...toFeedRecord(store, drill), title, userRating } };
  }
  if (notification.planId !== undefined) {
    const plan = planById(store, notification.planId);
    if (!plan) return {};
    return { session: { ...planSummary(plan), userRating } };
  }
  if (notification.threadId) return newsOfThread(store, notification);
  const sketch = notification.sketchId && sketchById(store, notification.sketchId);
  if (sketch) return { chalkBoard: { ...sketchRecord(store, sketch), userRating } };
  if (notification.folder) return { sessionFolder: notification.folder };
  if (notification.follows) return { userAccount: personById(store, notification.follows) };
  if (notification.campaign) return { pushCampaign: notification.campaign };
  return { roleLink: { confirmed: !!notification.confirmed } };
}

/** Returns the thread of a notification and, in it, the message or else the receiver's answer. */
function newsOfThread(store: Store, notification: SampleNotification): object {
  const thread = threadById(store, Number(notification.threadId));
  if (!thread) return {};
  const question = threadRecord(store, thread);
  const own = thread.answers.findLast(({ authorId }) => authorId === notification.receiver);
  const forumMessageId = notification.forumMessageId ?? own?.forumMessageId;
  const creatorId = forumMessageId && messageById(store, forumMessageId)?.message.authorId;
  const { threadId, sportName } = thread;
  return { question, answer: { forumMessageId, creatorId, threadId, sportName, thread: question } };
}

/** Returns when the person read a notification, or 0. Each pupil of a class reads it separately. */
const viewedAt = (person: Person, { viewed, viewedBy }: SampleNotification): number =>
  viewedBy?.[pupilIdOf(person)] ?? viewed;

function record(person: Person, notification: SampleNotification): PlanRecord {
  const { store } = person;
  const viewed = viewedAt(person, notification);
  return {
    interactionNotificationId: notification.interactionNotificationId,
    interactionType: { name: notification.did },
    contentType: notification.contentType,
    viewedMillis: viewed ? String(viewed) : '',
    lastInteractionMillis: String(notification.at),
    interactionUsers: notification.by.flatMap((id) => {
      const userAccount = personById(store, id);
      return userAccount ? [{ userAccount }] : [];
    }),
    ...contentOf(store, notification),
  };
}

/**
 * Whether the person receives a notification. Those about content that was deleted, or that they
 * can't open, are left out. Pupils aren't notified about the content of others in their class.
 */
function isReceivedBy(person: SignedInPerson, notification: SampleNotification): boolean {
  const { store } = person;
  const { folder, forumMessageId, planId, sketchId, threadId } = notification;
  if (!isOfAccount(person, notification.receiver)) return false;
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
function withoutTexts({ session, ...notification }: PlanRecord): PlanRecord {
  if (!session) return notification;
  const { purpose: _1, shortStory: _2, longStory: _3, ...short } = session;
  return { ...notification, session: short };
}

const ownOf = (person: SignedInPerson) =>
  notifications(person.store).filter((notification) => isReceivedBy(person, notification));

export const notificationActions: Actions = {
  'drills/Interactions/UnviewedNotifications.do': text((request) => {
    const { person, store } = request;
    const unread = ownOf(person)
      .filter((notification) => !viewedAt(person, notification))
      .sort((a, b) => b.at - a.at);
    return JSON.stringify({
      notifications: unread.map((notification) => withoutTexts(record(person, notification))),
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
      .filter((notification) => viewedAt(person, notification))
      .sort((a, b) => b.at - a.at)
      .slice(start, start + PAGE);
    return JSON.stringify({
      notifications: read.map((notification) => record(person, notification)),
    });
  }),
  'drills/Interactions/SetViewed.do': text((request) => {
    const id = numberField(request, 'inIds[0]');
    const { person, store } = request;
    // Find it by its id first, because `isReceivedBy` takes long.
    const found = notifications(store).find((one) => one.interactionNotificationId === id);
    const own = found && isReceivedBy(person, found) ? found : undefined;
    if (own && isPupil(person)) own.viewedBy = { ...own.viewedBy, [pupilIdOf(person)]: Date.now() };
    else if (own) own.viewed = Date.now();
    return own ? 'success' : 'error';
  }),
};

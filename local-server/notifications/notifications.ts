import { numberField, text, type Actions } from '../action.ts';
import { drillById, feedShape, recentShape } from '../drills/library.ts';
import { accessToFolder } from '../folders/folder-tree.ts';
import { isOfAccount, type Member } from '../person.ts';
import { planById, planSummary } from '../planner/plan-store.ts';
import { accessToPlan } from '../planner/rights.ts';
import { personById } from '../samples/accounts.ts';
import { sampleNotifications, type SampleNotification } from './sample-notifications.ts';
import { accessToSketch } from '../sketches/rights.ts';
import { sketchById, sketchRecord } from '../sketches/sketch.ts';
import { collection, newId, type Store } from '../store.ts';
import { threadById, threadRecord } from '../answers/answers.ts';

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
  const unread = list.filter((one) => one.receiver === receiver && !one.viewed);
  const known = unread.find((one) => matterOf(one) === matterOf(news));
  if (known) {
    const by = [...new Set([...news.by, ...known.by])];
    Object.assign(known, news, { by, at: Date.now() });
    return;
  }
  const interactionNotificationId = newId(store);
  list.push({ ...news, interactionNotificationId, receiver, at: Date.now(), viewed: 0 });
}

const PAGE = 10;

/** Returns the record that a notification is about. */
function contentOf(store: Store, not: SampleNotification): object {
  const userRating = { rating: not.rating ?? 0 };
  const drill = not.drillId && drillById(store, not.drillId);
  if (drill) {
    const { title } = recentShape(store, drill, '');
    return { practice: { ...feedShape(store, drill), title, userRating } };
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

/** Returns the thread of a notification and, in it, the receiver's answer. */
function newsOfThread(store: Store, not: SampleNotification): object {
  const thread = threadById(store, Number(not.threadId));
  if (!thread) return {};
  const question = threadRecord(store, thread);
  const own = thread.answers.findLast(({ authorId }) => authorId === not.receiver);
  const forumMessageId = not.forumMessageId ?? own?.forumMessageId;
  const { threadId, sportName } = thread;
  return { question, answer: { forumMessageId, threadId, sportName, thread: question } };
}

function record(store: Store, not: SampleNotification): object {
  return {
    interactionNotificationId: not.interactionNotificationId,
    interactionType: { name: not.did },
    contentType: not.contentType,
    viewedMillis: not.viewed ? String(not.viewed) : '',
    lastInteractionMillis: String(not.at),
    interactionUsers: not.by.flatMap((id) => {
      const userAccount = personById(store, id);
      return userAccount ? [{ userAccount }] : [];
    }),
    ...contentOf(store, not),
  };
}

/** Whether the person receives a notification. Those about content they can't open are left out. */
function isHeard(person: Member, not: SampleNotification): boolean {
  const { store } = person;
  const { folder, planId = 0, sketchId = 0 } = not;
  const [plan, sketch] = [planById(store, planId), sketchById(store, sketchId)];
  return (
    isOfAccount(person, not.receiver) &&
    (!plan || !!accessToPlan(person, plan)) &&
    (!sketch || !!accessToSketch(person, sketch)) &&
    // Pupils can't open shared folders.
    (!folder || (!person.pupil && !!accessToFolder(person, folder.sessionFolderId)))
  );
}

const ownOf = (person: Member) => notifications(person.store).filter((not) => isHeard(person, not));

export const notificationActions: Actions = {
  'drills/Interactions/UnviewedNotifications.do': text((request) => {
    const { person, store } = request;
    const unread = ownOf(person)
      .filter(({ viewed }) => !viewed)
      .sort((a, b) => b.at - a.at);
    return JSON.stringify({
      notifications: unread.map((not) => record(store, not)),
      restartWarning: null,
      majorRestart: '',
      lockOutUsers: [],
      lockOutIPs: [],
      ...announcements(store)[0],
    });
  }),
  'drills/Interactions/LoadViewedNotfications.do': text((request) => {
    const start = numberField(request, 'offSet') || 0;
    const read = ownOf(request.person)
      .filter(({ viewed }) => viewed)
      .sort((a, b) => b.at - a.at)
      .slice(start, start + PAGE);
    return JSON.stringify({ notifications: read.map((not) => record(request.store, not)) });
  }),
  'drills/Interactions/SetViewed.do': text((request) => {
    const id = numberField(request, 'inIds[0]');
    const own = ownOf(request.person).find((one) => one.interactionNotificationId === id);
    if (own) own.viewed = Date.now();
    return own ? 'success' : 'error';
  }),
};

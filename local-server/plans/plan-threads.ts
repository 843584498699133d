import { mayChange } from '../../src/app/folders/folder-rights.ts';
import { type Actions, json, numberField, type SignedInRequest, text } from '../action.ts';
import { mailReceivers, receiversOf } from '../core/receivers.ts';
import { receivePlan } from '../folders/received-plans.ts';
import { notifyOthers } from '../notifications/notifications.ts';
import {
  isClassmates,
  isOfAccount,
  type SignedInPerson,
  owns,
  type Person,
  pupilIdOf,
} from '../person.ts';
import type { PlanRecord } from '../planner/plan-record.ts';
import { publicIdOf } from '../planner/publishing.ts';
import { accessToPlan, planFor } from '../planner/rights.ts';
import { type Account, accountById, personRecord } from '../samples/accounts.ts';
import { serverDate } from '../server-date.ts';
import { collection, newId, type Store } from '../store.ts';

/** A conversation about a plan. Sharing a plan starts a new one with its receivers. */
interface PlanThread {
  sharedItemId: number;
  sessionEntityId: number;
  /** The person who shared the plan comes first. */
  userAccountIds: number[];
  comments: PlanComment[];
  /** Number of comments that each person has seen, by `readerOf`. */
  seen: Record<string, number>;
}

interface PlanComment {
  userAccountId: number;
  /** The pupil who wrote it, or -1; absent in older comments. */
  userProfileId?: number;
  comment: string;
  made: number;
}

const HOUR = 3_600_000;

type Said = [userAccountId: number, hoursAgo: number, comment: string];

/** Conversations about one plan of the main sample coach. */
const samples: { people: number[]; said: Said[]; seen: number }[] = [
  {
    people: [4101, 4102],
    said: [
      [4101, 70, 'Could you take the end zones on Monday? I am late from work.'],
      [4102, 50, 'Yes. How many bibs do we have?'],
      [4101, 27, 'Eight yellow, six red & one that used to be white.'],
      [4102, 1, 'Then I play with the white one. See you at six!'],
    ],
    seen: 3,
  },
  {
    people: [4101, 4111, 4112],
    said: [
      [4101, 100, 'This is what we do on Monday. Too much for an hour?'],
      [4111, 98, 'Drop the first drill when it rains.'],
      [
        4112,
        97,
        'Or the last one. They never want to stop, so it takes twenty-five minutes anyway.',
      ],
    ],
    seen: 3,
  },
  {
    people: [4113, 4101, 4114, 4102, 4111],
    said: [[4113, 30, 'Can I use this for the open evening? I would add a gate for the parents.']],
    seen: 0,
  },
  { people: [4101], said: [[4101, 200, 'For everybody who asked.']], seen: 1 },
];

const planThreads = collection<PlanThread>('planThreads', () =>
  samples.map(({ people, said, seen }, index) => ({
    sharedItemId: 850_001 + index,
    sessionEntityId: 100_150,
    userAccountIds: people,
    comments: said.map(([userAccountId, hoursAgo, comment]) => ({
      userAccountId,
      comment,
      made: Date.now() - hoursAgo * HOUR,
    })),
    seen: { 4101: seen },
  })),
);

const idOf = ({ user }: Account) => user.userAccountId;

/** Returns the key of an account or, in a class's account, of the pupil. */
const readerOf = ({ account, pupil }: SignedInPerson): string =>
  [idOf(account), ...(pupil ? [pupil.userProfileId] : [])].join(' ');

/**
 * Whether a person may read a comment. What a pupil has written is hidden from the rest of the
 * class, and so are older comments of a class, which don't name the pupil.
 */
const mayRead = (person: Person, { userAccountId, userProfileId = 0 }: PlanComment): boolean =>
  !isOfAccount(person, userAccountId) ||
  userProfileId === -1 ||
  owns(person, userAccountId, userProfileId);

/** Returns a person for lists. The app tells people apart by their role id. */
function person(store: Store, id: number) {
  const account = accountById(store, id);
  return account && { roleId: account.user.roleId, userAccount: personRecord(account) };
}

function commentRecord(store: Store, comment: PlanComment): object {
  const { comment: text, made, userAccountId } = comment;
  const { roleId, userAccount } = person(store, userAccountId) ?? {};
  const commentDate = serverDate(made);
  return {
    creatorId: roleId,
    user: userAccount,
    comment: text,
    commentDate,
    commentDateShort: commentDate.slice(0, 16),
  };
}

function threadRecord(reader: SignedInPerson, thread: PlanThread): object {
  const { store } = reader;
  const { comments, seen, sharedItemId, userAccountIds } = thread;
  const isNew = ({ userAccountId }: PlanComment) => !isOfAccount(reader, userAccountId);
  return {
    sharedItemId,
    commenters: userAccountIds.flatMap((id) => person(store, id) ?? []),
    comments: comments
      .filter((comment) => mayRead(reader, comment))
      .map((comment) => commentRecord(store, comment)),
    unviewedCommentsCount: comments.slice(seen[readerOf(reader)] ?? 0).filter(isNew).length,
  };
}

/**
 * Whether a person may take part in a conversation: they belong to it and may still see the plan.
 * Conversations about a pupil's plan are closed to the rest of the class, who may know its link.
 */
function mayTalk(person: Person, { sessionEntityId, userAccountIds }: PlanThread): boolean {
  const plan = planFor(person, sessionEntityId);
  if (!plan || isClassmates(person, plan.ownerId, plan.userProfileId)) return false;
  return !!person.account && userAccountIds.includes(idOf(person.account));
}

/** Returns the conversation that a request names. */
function ownThread(request: SignedInRequest): PlanThread | undefined {
  const id = numberField(request, 'siId');
  const thread = planThreads(request.store).find(({ sharedItemId }) => sharedItemId === id);
  return thread && mayTalk(request.person, thread) ? thread : undefined;
}

function addComment(request: SignedInRequest): string {
  const { account, fields, person, store } = request;
  const thread = ownThread(request);
  const comment = fields.get('comment') ?? '';
  if (!thread || !comment) return 'error';
  const userAccountId = idOf(account);
  const said = { userAccountId, userProfileId: pupilIdOf(person), comment, made: Date.now() };
  thread.comments.push(said);
  thread.seen[readerOf(person)] = thread.comments.length;
  notifyMembers(store, thread, userAccountId, 'commented');
  return JSON.stringify(commentRecord(store, said));
}

function notifyMembers(
  store: Store,
  thread: PlanThread,
  by: number,
  did: 'shared' | 'commented',
): void {
  const news = { did, contentType: 'SessionEntity', planId: thread.sessionEntityId };
  notifyOthers(store, thread.userAccountIds, by, news);
}

function share(request: SignedInRequest): string {
  const { account, fields, person, siteAddress } = request;
  const plan = planFor(person, numberField(request, 'seId'));
  const receivers = receiversOf(request);
  const isGiven = !!plan && mayChange(accessToPlan(person, plan));
  const mayShare = isGiven || plan?.['openToPublic'];
  if (!mayShare || !receivers) return 'error';
  const { known, others } = receivers;
  if (known.length) beginThread(person, plan, known, fields.get('comment') ?? '', isGiven);
  // People without an account get the public link. The plan is only published if there are any.
  const invitation = others.length ? `${siteAddress}/published/${publicIdOf(plan)}` : undefined;
  const reference = `${siteAddress}/drills/EditSession.do?seId=${plan['sessionEntityId']}`;
  const subject = `${account.user.fullName} shares the session plan “${plan['title']}” with you`;
  mailReceivers(request, receivers, { subject, reference, invitation });
  return 'success';
}

/** Starts a conversation. The receivers get access to the plan only if the sender may edit it. */
function beginThread(
  person: SignedInPerson,
  plan: PlanRecord,
  known: Account[],
  message: string,
  isGiven: boolean,
): void {
  const { account, store } = person;
  const senderId = idOf(account);
  const userProfileId = pupilIdOf(person);
  const sessionEntityId: number = plan['sessionEntityId'];
  const thread: PlanThread = {
    sharedItemId: newId(store),
    sessionEntityId,
    userAccountIds: [senderId, ...known.map(idOf)],
    comments: message
      ? [{ userAccountId: senderId, userProfileId, comment: message, made: Date.now() }]
      : [],
    seen: {},
  };
  planThreads(store).push(thread);
  for (const userAccountId of known.map(idOf)) {
    if (userAccountId === plan['ownerId']) continue;
    if (isGiven) plan['viewers'] = [...new Set([...(plan['viewers'] ?? []), userAccountId])];
    receivePlan(store, { userAccountId, sessionEntityId, senderId });
  }
  notifyMembers(store, thread, senderId, 'shared');
}

export const planThreadActions: Actions = {
  'drills/ShareItems.do': text(share),
  'drills/SharedItems.do': json((request) => {
    const { person, store } = request;
    const id = numberField(request, 'seId');
    return planThreads(store)
      .filter((thread) => thread.sessionEntityId === id && mayTalk(person, thread))
      .map((thread) => threadRecord(person, thread));
  }),
  'drills/AddComment.do': text(addComment),
  'drills/ViewedComments.do': text((request) => {
    const thread = ownThread(request);
    if (!thread) return 'error';
    thread.seen[readerOf(request.person)] = thread.comments.length;
    return 'success';
  }),
};

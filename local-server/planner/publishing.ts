import { randomBytes } from 'node:crypto';
import { type Actions, type SignedInRequest, text } from '../action.ts';
import { collection, type Store } from '../store.ts';
import { mayEdit, type PlanRecord, seenPlan } from './plan-store.ts';

interface PassCode {
  publishId: string;
  passCode: string;
  /** Wrong codes since the right one was last given. */
  misses: number;
  /** Until then no code is looked at. */
  closedUntil: number;
}

/** The codes that open protected links; a plan's own record goes to everybody who may see it. */
const passCodes = collection<PassCode>('planPassCodes', () => []);

/** What the app asks with before anybody has typed a code. */
const NO_CODE = 'anything';
/** People mistype; from here on each wrong code doubles the wait for the next try. */
const SLIPS = 5;
const LONGEST_WAIT = 60_000;

const findPassCode = (store: Store, id: string) =>
  passCodes(store).find(({ publishId }) => publishId === id);

export function passCodeOf(store: Store, publishId: string): string {
  return findPassCode(store, publishId)?.passCode ?? '';
}

/** Whether the code opens the link; else how long to wait before the next try is looked at. */
export function unlock(
  store: Store,
  publishId: string,
  code: string,
  now = Date.now(),
): { isOpen: boolean; waitSeconds: number } {
  const lock = findPassCode(store, publishId);
  if (!lock) return { isOpen: true, waitSeconds: 0 };
  const isOpen = now >= lock.closedUntil && code === lock.passCode;
  if (isOpen) lock.misses = 0;
  else if (now >= lock.closedUntil && code !== NO_CODE) {
    lock.misses++;
    const wait = lock.misses < SLIPS ? 0 : 1000 * 2 ** (lock.misses - SLIPS);
    lock.closedUntil = now + Math.min(wait, LONGEST_WAIT);
  }
  return { isOpen, waitSeconds: Math.max(0, Math.ceil((lock.closedUntil - now) / 1000)) };
}

const escaped = (words: string) => words.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);

/** A piece of the older web site's page. The pass code is for those who may change it. */
function linkTo(plan: PlanRecord, { account, origin, store }: SignedInRequest): string {
  const address = `${origin}/drills/OPS.do?id=${plan.publishId}`;
  const code = mayEdit(store, plan, account) ? escaped(passCodeOf(store, plan.publishId)) : '';
  return `<div><a href="${address}" target="_blank">${address}</a></div><div><span>Pass Code:</span> ${code}</div>`;
}

/** The id in the plan's public link, which this makes where there is none. */
export function publicIdOf(plan: PlanRecord): string {
  plan.publishId ||= randomBytes(9).toString('base64url');
  plan.isPublished = 'PUBLISHED';
  return plan.publishId;
}

function publish(request: SignedInRequest): string {
  const { account, fields, store } = request;
  const plan = seenPlan(request);
  if (!plan) return 'error';
  // Whoever may only look gets the link that there is.
  if (!mayEdit(store, plan, account)) return plan.publishId ? linkTo(plan, request) : 'error';
  // It would open for everybody.
  if (fields.get('p') === NO_CODE) return 'error';
  const publishId = publicIdOf(plan);
  // Printing asks for the link without a word about its code, which then stays.
  if (fields.has('p')) setPassCode(store, publishId, fields.get('p') ?? '');
  return linkTo(plan, request);
}

function setPassCode(store: Store, publishId: string, passCode: string): void {
  const list = passCodes(store);
  const old = list.findIndex((one) => one.publishId === publishId);
  if (old >= 0) list.splice(old, 1);
  if (passCode) list.push({ publishId, passCode, misses: 0, closedUntil: 0 });
}

export const publishingActions: Actions = {
  'drills/PublishSession.do': text(publish),
  'drills/CheckPublishedSession.do': text((request) => {
    const plan = seenPlan(request);
    if (!plan) return 'error';
    return plan.publishId ? linkTo(plan, request) : '<button>Publish Session</button>';
  }),
};

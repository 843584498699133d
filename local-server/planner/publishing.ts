import { randomBytes } from 'node:crypto';
import {
  type ActionRequest,
  type Actions,
  numberField,
  type SignedInRequest,
  text,
} from '../action.ts';
import { collection, drop, type Store } from '../store.ts';
import { mayChange } from '../../src/app/folders/folder-rights.ts';
import { type Person, pupilIdOf } from '../person.ts';
import type { PlanRecord } from './plan-record.ts';
import { accessToPlan, forgetOpened, hasOpened, planFor } from './rights.ts';

/** The codes that open protected links; a plan's own record goes to everybody who may see it. */
const passCodes = collection<{ publishId: string; passCode: string }>('planPassCodes', () => []);

/** Who has tried wrong codes on a link, since they last gave the right one. */
interface Guesser {
  publishId: string;
  who: string;
  misses: number;
  /** Until then none of their codes is looked at. */
  closedUntil: number;
}
const guessers = collection<Guesser>('planGuessers', () => []);

/** What the app asks with before anybody has typed a code. */
const NO_CODE = 'anything';
/** People mistype; from here on each wrong code doubles the wait for the next try. */
const SLIPS = 5;
const LONGEST_WAIT = 60_000;

export const passCodeOf = (store: Store, id: string): string =>
  passCodes(store).find(({ publishId }) => publishId === id)?.passCode ?? '';

/** Whoever guesses is known by their account, else by their machine: nobody else has to wait for them. */
const nameOf = ({ account, ...person }: Person, from = ''): string =>
  account ? `${account.user.userAccountId} ${pupilIdOf(person)}` : from;

/** Whether the code opens the link; else how long to wait before the next try is looked at. */
export function unlock(
  { from, person, store }: ActionRequest,
  plan: PlanRecord,
  code: string,
): { isOpen: boolean; waitSeconds: number } {
  const publishId: string = plan.publishId;
  const passCode = passCodeOf(store, publishId);
  const who = nameOf(person, from);
  const list = guessers(store);
  const known = list.find((one) => one.who === who && one.publishId === publishId);
  const guesser = known ?? { publishId, who, misses: 0, closedUntil: 0 };
  const now = Date.now();
  // Who has been in has nothing to guess.
  const isLooked = now >= guesser.closedUntil || hasOpened(person, plan);
  const isOpen = !passCode || (isLooked && code === passCode);
  if (isOpen) guesser.misses = 0;
  else if (isLooked && code !== NO_CODE) {
    guesser.misses++;
    const wait = guesser.misses < SLIPS ? 0 : 1000 * 2 ** (guesser.misses - SLIPS);
    guesser.closedUntil = now + Math.min(wait, LONGEST_WAIT);
    if (!known) list.push(guesser);
  }
  return { isOpen, waitSeconds: Math.max(0, Math.ceil((guesser.closedUntil - now) / 1000)) };
}

const escaped = (words: string) => words.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);

/** A piece of the older web site's page. The pass code is for those who may change it. */
function linkTo(plan: PlanRecord, { origin, person, store }: SignedInRequest): string {
  const address = `${origin}/drills/OPS.do?id=${plan.publishId}`;
  const isTold = mayChange(accessToPlan(person, plan));
  const code = isTold ? escaped(passCodeOf(store, plan.publishId)) : '';
  return `<div><a href="${address}" target="_blank">${address}</a></div><div><span>Pass Code:</span> ${code}</div>`;
}

/** The id in the plan's public link, which this makes where there is none. */
export function publicIdOf(plan: PlanRecord): string {
  plan.publishId ||= randomBytes(9).toString('base64url');
  plan.isPublished = 'PUBLISHED';
  return plan.publishId;
}

function publish(request: SignedInRequest): string {
  const { fields, person } = request;
  const plan = planFor(person, numberField(request, 'seId'));
  if (!plan) return 'error';
  // Whoever may only look gets the link that there is.
  if (!mayChange(accessToPlan(person, plan)))
    return plan.publishId ? linkTo(plan, request) : 'error';
  const code = fields.get('p');
  // It would open for everybody.
  if (code === NO_CODE) return 'error';
  publicIdOf(plan);
  // Printing asks for the link without a word about its code, which then stays.
  if (code !== null) setPassCode(person, plan, code);
  return linkTo(plan, request);
}

function setPassCode(person: Person, plan: PlanRecord, passCode: string): void {
  const { publishId } = plan;
  if (passCode === passCodeOf(person.store, publishId)) return;
  const list = passCodes(person.store);
  drop(list, (one) => one.publishId === publishId);
  if (passCode) list.push({ publishId, passCode });
  forgetOpened(person, plan);
}

export const publishingActions: Actions = {
  'drills/PublishSession.do': text(publish),
  'drills/CheckPublishedSession.do': text((request) => {
    const plan = planFor(request.person, numberField(request, 'seId'));
    if (!plan) return 'error';
    return plan.publishId ? linkTo(plan, request) : '<button>Publish Session</button>';
  }),
};

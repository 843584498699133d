import { randomBytes } from 'node:crypto';
import { mayChange } from '../../src/app/folders/folder-rights.ts';
import {
  type ActionRequest,
  type Actions,
  numberField,
  type SignedInRequest,
  text,
} from '../action.ts';
import { type Person, pupilIdOf } from '../person.ts';
import { collection, drop, type Store } from '../store.ts';
import type { PlanRecord } from './plan-record.ts';
import { accessToPlan, forgetOpened, hasOpened, planFor } from './rights.ts';

/**
 * Pass codes of protected links. They aren't part of the plan, because everybody who may see the
 * plan gets its record.
 */
const passCodes = collection<{ publishId: string; passCode: string }>('planPassCodes', () => []);

/** Somebody who has entered wrong pass codes for a link since the last right one. */
interface Guesser {
  publishId: string;
  who: string;
  misses: number;
  /** Codes are refused until then (epoch ms). */
  closedUntil: number;
}
const guessers = collection<Guesser>('planGuessers', () => []);

/** The app sends this until the user has entered a code. */
const NO_CODE = 'anything';
/**
 * After this many wrong codes, users have to wait before the next try. Each further one doubles the
 * wait.
 */
const SLIPS = 5;
const MAX_WAIT_MS = 60_000;

export const passCodeOf = (store: Store, id: string): string =>
  passCodes(store).find(({ publishId }) => publishId === id)?.passCode ?? '';

/**
 * Identifies who enters codes: by account, or by network address for guests. Nobody has to wait
 * because of others.
 */
const nameOf = ({ account, ...person }: Person, from = ''): string =>
  account ? `${account.user.userAccountId} ${pupilIdOf(person)}` : from;

/** Checks a pass code, and returns how long to wait if it was refused. */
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
  // Somebody who has already opened the plan isn't guessing.
  const isLooked = now >= guesser.closedUntil || hasOpened(person, plan);
  const isOpen = !passCode || (isLooked && code.trim() === passCode.trim());
  if (isOpen) guesser.misses = 0;
  else if (isLooked && code !== NO_CODE) {
    guesser.misses++;
    const wait = guesser.misses < SLIPS ? 0 : 1000 * 2 ** (guesser.misses - SLIPS);
    guesser.closedUntil = now + Math.min(wait, MAX_WAIT_MS);
    if (!known) list.push(guesser);
  }
  return { isOpen, waitSeconds: Math.max(0, Math.ceil((guesser.closedUntil - now) / 1000)) };
}

const escaped = (text: string) =>
  text.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);

/**
 * Returns a piece of HTML, as the older website does. Only those who may edit the plan see its pass
 * code.
 */
function linkTo(plan: PlanRecord, { origin, person, store }: SignedInRequest): string {
  const address = `${origin}/drills/OPS.do?id=${plan.publishId}`;
  const isTold = mayChange(accessToPlan(person, plan));
  const code = isTold ? escaped(passCodeOf(store, plan.publishId)) : '';
  return `<div><a href="${address}" target="_blank">${address}</a></div><div><span>Pass Code:</span> ${code}</div>`;
}

/** Returns the id of the plan's public link. Publishes the plan if it has none. */
export function publicIdOf(plan: PlanRecord): string {
  plan.publishId ||= randomBytes(9).toString('base64url');
  plan.isPublished = 'PUBLISHED';
  return plan.publishId;
}

function publish(request: SignedInRequest): string {
  const { fields, person } = request;
  const plan = planFor(person, numberField(request, 'seId'));
  if (!plan) return 'error';
  // Users who can't edit the plan only get an existing link.
  if (!mayChange(accessToPlan(person, plan)))
    return plan.publishId ? linkTo(plan, request) : 'error';
  const code = fields.get('p')?.trim() ?? null;
  // The app sends this code by itself, so the link would open for everybody.
  if (code === NO_CODE) return 'error';
  publicIdOf(plan);
  // Printing asks for the link without sending a code, which must not remove it.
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

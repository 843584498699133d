import { randomBytes } from 'node:crypto';
import { type ActionRequest, type Actions, openJson, Reply } from '../action.ts';
import { asOpened } from '../planner/opened-plan.ts';
import { type PlanRecord, plans } from '../planner/plan-store.ts';
import { passCodeOf, unlock } from '../planner/publishing.ts';
import type { Account } from '../samples/accounts.ts';
import { collection } from '../store.ts';

/** A browser that has opened plans by their public links, and may therefore print them. */
interface Visitor {
  key: string;
  /** With the pass codes that opened them: a new code shuts those out who have the old one. */
  opened: { sessionEntityId: number; passCode: string }[];
}

const visitors = collection<Visitor>('planVisitors', () => []);

const COOKIE = 'planVisitor';

function visitorOf({ cookie, store }: ActionRequest): Visitor | undefined {
  const key = new RegExp(`\\b${COOKIE}=([\\w-]+)`).exec(cookie ?? '')?.[1];
  return visitors(store).find((one) => one.key === key);
}

/** Whether this browser came to the plan by its link, with its pass code where it has one. */
export function hasOpenedByLink(request: ActionRequest, plan: PlanRecord): boolean {
  const opened = visitorOf(request)?.opened ?? [];
  const passCode = passCodeOf(request.store, plan['publishId']);
  return opened.some(
    (one) => one.sessionEntityId === plan['sessionEntityId'] && one.passCode === passCode,
  );
}

function openPublished(request: ActionRequest & { account?: Account }): unknown {
  const { account, fields, store } = request;
  const id = fields.get('id') ?? '';
  // The link itself, followed in a browser.
  if (!fields.has('p')) {
    return new Reply('', 302, { location: `/published/${encodeURIComponent(id)}` });
  }
  const plan = plans(store).find(({ publishId }) => id && publishId === id);
  if (!plan) return new Reply('');
  const { isOpen, waitSeconds } = unlock(store, id, fields.get('p') ?? '');
  // Nothing of the plan goes out, not even its name.
  if (!isOpen) return { passCodeNeeded: true, waitSeconds };
  const passCode = passCodeOf(store, id);
  let visitor = visitorOf(request);
  if (!visitor) {
    visitor = { key: randomBytes(18).toString('base64url'), opened: [] };
    visitors(store).push(visitor);
  }
  const sessionEntityId = plan['sessionEntityId'];
  const others = visitor.opened.filter((one) => one.sessionEntityId !== sessionEntityId);
  visitor.opened = [...others, { sessionEntityId, passCode }];
  const keep = `${COOKIE}=${visitor.key}; Path=/; HttpOnly; SameSite=Lax`;
  return new Reply(asOpened(store, plan, account), 200, { 'set-cookie': keep });
}

export const publishedLinkActions: Actions = { 'drills/OPS.do': openJson(openPublished) };

import { randomBytes } from 'node:crypto';
import { type ActionRequest, type Actions, openJson, Reply } from '../action.ts';
import { asOpened } from '../planner/opened-plan.ts';
import { plans } from '../planner/plan-store.ts';
import { unlock } from '../planner/publishing.ts';
import { noteOpened } from '../planner/rights.ts';

/**
 * Cookie that identifies a guest's browser, so that guests can print what they have opened by a
 * public link.
 */
export const GUEST = 'planVisitor';

function openPublished(request: ActionRequest): unknown {
  const { fields, store } = request;
  const id = fields.get('id') ?? '';
  // The app always sends `p`. Without it, somebody has followed the link in a browser.
  if (!fields.has('p')) {
    return new Reply('', 302, { location: `/published/${encodeURIComponent(id)}` });
  }
  const plan = plans(store).find(({ publishId }) => id && publishId === id);
  if (!plan) return new Reply('');
  const { isOpen, waitSeconds } = unlock(request, plan, fields.get('p') ?? '');
  // Not even the plan's title may be sent.
  if (!isOpen) return { passCodeNeeded: true, waitSeconds };
  const { guest = randomBytes(18).toString('base64url') } = request.person;
  const person = { ...request.person, guest };
  noteOpened(person, plan);
  const keep = `${GUEST}=${guest}; Path=/; HttpOnly; SameSite=Lax`;
  return new Reply(asOpened(person, plan), 200, { 'set-cookie': keep });
}

export const publishedLinkActions: Actions = { 'drills/OPS.do': openJson(openPublished) };

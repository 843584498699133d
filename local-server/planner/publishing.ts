import { randomBytes } from 'node:crypto';
import { type Actions, numberField, type SignedInRequest, text } from '../action.ts';
import { collection, type Store } from '../store.ts';
import { mayEdit, mayView, planById, type PlanRecord } from './plan-store.ts';

/** The codes that open protected links; a plan's own record goes to everybody who may see it. */
const passCodes = collection<{ publishId: string; passCode: string }>('planPassCodes', () => []);

export function passCodeOf(store: Store, publishId: string): string {
  return passCodes(store).find((one) => one.publishId === publishId)?.passCode ?? '';
}

const escaped = (words: string) => words.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);

/** A piece of the older web site's page. */
function linkTo({ publishId }: PlanRecord, { origin, store }: SignedInRequest): string {
  const address = `${origin}/drills/OPS.do?id=${publishId}`;
  const code = escaped(passCodeOf(store, publishId));
  return `<div><a href="${address}" target="_blank">${address}</a></div><div><span>Pass Code:</span> ${code}</div>`;
}

function publish(request: SignedInRequest): string {
  const { account, fields, store } = request;
  const plan = planById(store, numberField(request, 'seId'));
  if (!plan || !mayView(store, plan, account)) return 'error';
  // Whoever may only look gets the link that there is.
  if (!mayEdit(store, plan, account)) return plan.publishId ? linkTo(plan, request) : 'error';
  plan.publishId ||= randomBytes(9).toString('base64url');
  plan.isPublished = 'PUBLISHED';
  // Printing asks for the link without a word about its code, which then stays.
  if (fields.has('p')) setPassCode(store, plan.publishId, fields.get('p') ?? '');
  return linkTo(plan, request);
}

function setPassCode(store: Store, publishId: string, passCode: string): void {
  const list = passCodes(store);
  const old = list.findIndex((one) => one.publishId === publishId);
  if (old >= 0) list.splice(old, 1);
  if (passCode) list.push({ publishId, passCode });
}

export const publishingActions: Actions = {
  'drills/PublishSession.do': text(publish),
  'drills/CheckPublishedSession.do': text((request) => {
    const { account, store } = request;
    const plan = planById(store, numberField(request, 'seId'));
    if (!plan || !mayView(store, plan, account)) return 'error';
    return plan.publishId ? linkTo(plan, request) : '<button>Publish Session</button>';
  }),
};

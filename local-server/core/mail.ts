import { openText, type Actions } from '../action.ts';
import type { Mail } from '../control.ts';
import { collection, type Store } from '../store.ts';

/** Every mail that left the server; `GET /local/outbox` shows them. */
export const mails = collection<Mail>('mails', () => []);

export function sendMail(store: Store, fields: Record<string, string>): void {
  mails(store).push({ sent: Date.now(), fields });
}

/** Where the app's reports and its users' letters go, and what the developers try. */
export const FEEDBACK = 'feedback@kestrova.test';
const RECEIVERS = [FEEDBACK, 'testme'];

export const mailActions: Actions = {
  'servlet/EmailForm': openText(({ fields, store }) => {
    if (!RECEIVERS.includes(fields.get('recipient') ?? '')) return 'error';
    sendMail(store, Object.fromEntries(fields));
    return 'sent';
  }),
};

import { openText, type Actions } from '../action.ts';
import type { Mail } from '../control.ts';
import { collection, type Store } from '../store.ts';

/** Every mail that left the server; `GET /local/outbox` shows them. */
export const mails = collection<Mail>('mails', () => []);

export function sendMail(store: Store, fields: Record<string, string>): void {
  mails(store).push({ sent: Date.now(), fields });
}

export const mailActions: Actions = {
  'servlet/EmailForm': openText(({ fields, store }) => {
    sendMail(store, Object.fromEntries(fields));
    return 'sent';
  }),
};

import { type ActionRequest, openText, type Actions } from '../action.ts';
import { collection } from '../store.ts';

export interface Mail {
  sent: number;
  fields: Record<string, string>;
}

/** All e-mails that this server has sent; `GET /local/outbox` shows them. */
export const mails = collection<Mail>('mails', () => []);

/** A web address, also without "https://", because mail programs turn both into links. */
const LINK = /(?:\bhttps?:\/\/|\bwww\.)[^\s"'<>]*/gi;

/**
 * Sends an e-mail with text from users. Links to other sites are removed, because the receiver
 * trusts an e-mail from Kestrova.
 */
export function sendMail(
  { siteAddress, store }: ActionRequest,
  fields: Record<string, string>,
): void {
  const isOwn = (link: string) => `${link}/`.startsWith(`${siteAddress}/`);
  const safe = Object.entries(fields).map(([name, words]) => [
    name,
    words.replaceAll(LINK, (link) => (isOwn(link) ? link : '')),
  ]);
  mails(store).push({ sent: Date.now(), fields: Object.fromEntries(safe) });
}

/** Receives the app's problem reports and letters from users. */
export const FEEDBACK = 'feedback@kestrova.test';
const RECEIVERS = [FEEDBACK, 'testme'];

export const mailActions: Actions = {
  'servlet/EmailForm': openText(({ fields, store }) => {
    if (!RECEIVERS.includes(fields.get('recipient') ?? '')) return 'error';
    mails(store).push({ sent: Date.now(), fields: Object.fromEntries(fields) });
    return 'sent';
  }),
};

import { type ActionRequest, openText, type Actions } from '../action.ts';
import { collection } from '../store.ts';

export interface Mail {
  sent: number;
  fields: Record<string, string>;
}

/** Every mail that left the server; `GET /local/outbox` shows them. */
export const mails = collection<Mail>('mails', () => []);

/** An address of the web, also without its scheme: mail programs make links of both. */
const LINK = /(?:\bhttps?:\/\/|\bwww\.)[^\s"'<>]*/gi;

/**
 * A mail of the house. Its words come from people, and whoever gets it trusts the house: so it leads to this
 * server and nowhere else.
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

/** Where the app's reports and its users' letters go, and what the developers try. */
export const FEEDBACK = 'feedback@kestrova.test';
const RECEIVERS = [FEEDBACK, 'testme'];

export const mailActions: Actions = {
  'servlet/EmailForm': openText(({ fields, store }) => {
    if (!RECEIVERS.includes(fields.get('recipient') ?? '')) return 'error';
    mails(store).push({ sent: Date.now(), fields: Object.fromEntries(fields) });
    return 'sent';
  }),
};

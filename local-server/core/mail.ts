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

function post({ ownOrigin, siteAddress, store }: ActionRequest, fields: Mail['fields']): void {
  mails(store).push({ sent: Date.now(), fields });
  // The control desk, which shows all mails, is closed if the site has another address.
  if (siteAddress !== ownOrigin) console.log('E-mail', fields);
}

/**
 * Sends an e-mail with text from users. Links to other sites are removed, because the receiver
 * trusts an e-mail from Kestrova.
 */
export function sendMail(request: ActionRequest, fields: Mail['fields']): void {
  const { siteAddress } = request;
  const isOwn = (link: string) => `${link}/`.startsWith(`${siteAddress}/`);
  const safe = Object.entries(fields).map(([name, text]) => [
    name,
    text.replaceAll(LINK, (link) => (isOwn(link) ? link : '')),
  ]);
  post(request, Object.fromEntries(safe));
}

/** Receives the app's problem reports and letters from users. */
export const FEEDBACK = 'feedback@kestrova.test';
const RECEIVERS = [FEEDBACK, 'testme'];

export const mailActions: Actions = {
  'servlet/EmailForm': openText((request) => {
    const { fields } = request;
    if (!RECEIVERS.includes(fields.get('recipient') ?? '')) return 'error';
    post(request, Object.fromEntries(fields));
    return 'sent';
  }),
};

import { firstValueFrom, type Observable } from 'rxjs';
import { accepted } from './accepted';

/** "unanswered": the server may have sent it all the same, and no mail can be taken back. */
export type MailOutcome = 'sent' | 'refused' | 'unanswered';

export const MAY_HAVE_GONE =
  'No answer came from the server, so your mail may have gone already. Please ask the receiver before you send it again.';

/** What became of a request that sends mails. */
export async function outcomeOf(mail: Observable<string>): Promise<MailOutcome> {
  try {
    const reply = await firstValueFrom(mail);
    if (!reply.trim()) return 'unanswered';
    return accepted(reply) && !reply.includes('error') ? 'sent' : 'refused';
  } catch {
    return 'unanswered';
  }
}

/*
 * Sends a plan or folder to a mixed list of recipients in two steps. It first asks the server
 * which addresses outside the team belong to an account, because those go into other form fields
 * than unknown addresses. The answer, the recipients and the team then become one form, completed
 * with the details of the shared item and posted. A failed lookup rejects share() before anything
 * is posted.
 */
import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { MyTeam } from '../../account/team';
import { UserAccountService } from '../../account/user-account.service';
import { ApiService } from '../../core/api.service';
import type { Values } from '../../core/http/query';
import { sendAndConfirm } from '../../core/http/send-and-confirm';
import { SETTINGS } from '../../core/settings';
import { type FoundAccount, outsiders, receiverFields, type ShareRecipient } from './recipients';

/** What is shared: a plan, or a folder with the rights of its recipients. */
export type Shared =
  | { sessionEntityId: number }
  | { sessionFolderId: number; access: 'canView' | 'canContribute' | 'canEdit' };

/** Shares plans and folders by e-mail; the server sends the mails. */
@Service()
export class ShareByMailService {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly mainServer = inject(SETTINGS).mainServer;

  async share(
    shared: Shared,
    recipients: readonly ShareRecipient[],
    message: string,
    team: MyTeam,
  ): Promise<true> {
    // Only recipients of type 'real' are looked up; colleagues are matched against the team
    // instead.
    const found = await this.find(outsiders(recipients));
    const receivers = Object.fromEntries(receiverFields(recipients, found, team));
    const form = { ...receivers, ...this.about(shared, message) };
    // The key that is present tells the two kinds apart, here and in about(), so both tests must
    // change together if a kind is added.
    const action = 'sessionEntityId' in shared ? 'ShareItems' : 'ShareMembersAndNonMembers';
    return sendAndConfirm(this.api.formPost(`drills/${action}.do`, form), { refusal: /error/ });
  }

  /** Returns the accounts of those addresses that have one. */
  private async find(addresses: string[]): Promise<FoundAccount[]> {
    // With colleagues only, no lookup request is made.
    if (!addresses.length) return [];
    // Two addresses become userName[0] and userName[1], numbered from zero in the given order.
    const names = addresses.map((address, index) => [`userName[${index}]`, address]);
    const query = { forward: 'ajax', ...Object.fromEntries(names) };
    const request = this.api.getKv<FoundAccount[] | null>('drills/SearchUsersForMyTeam.do', query);
    // The reply is empty if none has an account.
    const found = (await firstValueFrom(request)) ?? [];
    // Going on with an unreadable reply would list people who have an account as non-members.
    if (!Array.isArray(found)) throw new Error('It is not known who has an account.');
    return found;
  }

  private about(shared: Shared, message: string): Values {
    // Both ids fall back to -1 when no user is loaded or the field is undefined.
    const { roleId = -1, userAccountId = -1 } = this.account.currentUser().user ?? {};
    if ('sessionEntityId' in shared) {
      const id = shared.sessionEntityId;
      const reference = `${this.mainServer}/drills/EditSession.do?seId=${id}&OpenedSession=true&action=&open=true`;
      return { seId: id, s: 'undefined', reference, comment: message, ownersId: roleId };
    }
    // A folder's form also carries the chosen access right as ars and the user's account id as
    // uaId; a plan's form has neither. Folder 12 is referenced as #folders/12.
    const id = shared.sessionFolderId;
    return {
      sfId: id,
      s: 'undefined',
      reference: `${this.mainServer}/app/index.jsp#folders/${id}`,
      comment: message,
      ownersId: roleId,
      ars: shared.access,
      uaId: userAccountId,
    };
  }
}

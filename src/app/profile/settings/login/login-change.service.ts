/*
 * Sends a new login name or password to the server and then brings the local account and login
 * into line with it. Both changes share one endpoint and the same order: send and confirm, update
 * the local login, then start a reload of the user's properties. A rejected confirmation skips the
 * local updates.
 */
import { inject, Service } from '@angular/core';
import type { Observable } from 'rxjs';
import { SignInService } from '../../../account/sign-in.service';
import { ADDRESS_TAKEN } from '../../../account/update-info/login-update';
import { UserAccountService } from '../../../account/user-account.service';
import { ApiService } from '../../../core/api.service';
import type { Values } from '../../../core/http/query';
import { sendAndConfirm } from '../../../core/http/send-and-confirm';
import { PasswordConfirmService } from './password-confirm.service';

/**
 * Changes the user's e-mail address or password. Both reject with `ChangeFailedError` if the server
 * did not make the change.
 */
@Service()
export class LoginChangeService {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly passwords = inject(PasswordConfirmService);
  private readonly signIn = inject(SignInService);

  /**
   * Changes the address, which is also the login name. The server replies "taken" if another
   * account uses it.
   */
  async changeEmail(email: string): Promise<void> {
    // The login name is sent and compared in lower case, while the local account below keeps the
    // address as typed.
    const un = email.toLowerCase();
    // Held in a local constant, so the request and the later account update use the same id even
    // if the current user changes in between.
    const { uaId } = this;
    const values = { un, un2: un, uaId, confirmEmail: false, caseMatch: false, forward: 'ajax' };
    await sendAndConfirm(this.send(values), {
      refusal: ADDRESS_TAKEN,
      read: (reply) => reply.includes('success'),
      // Reads the account back: the change was made if its login name now equals the one sent.
      find: async () => (await this.signIn.readFromServer()).user?.userName === un,
    });
    if (uaId) this.account.changeAccount(uaId, { email });
    // Awaited, so the reload starts only after the local login has been changed.
    await this.account.changeLogin({ userName: un });
    void this.signIn.getUserProperties(false, false);
  }

  async changePassword(password: string): Promise<void> {
    const { uaId } = this;
    const values = { pw: password, pw2: password, uaId, confirmEmail: false, forward: 'ajax' };
    await sendAndConfirm(this.send(values), {
      read: (reply) => reply.includes('success'),
      // Tries the new password on the server; if it is accepted as the user's own, the change was
      // made.
      find: () => this.passwords.checkPassword(password),
    });
    await this.account.changeLogin({ password });
    void this.signIn.getUserProperties(true, false);
  }

  /**
   * Looked up on each access, so a call uses the account that is current at that moment.
   */
  private get uaId(): number | undefined {
    return this.account.currentUser().user?.userAccountId;
  }

  private send(values: Values): Observable<string> {
    return this.api.getKvText('drills/UpdateUNP.do', values);
  }
}

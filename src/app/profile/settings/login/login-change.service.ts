import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { UserAccountService } from '../../../account/user-account.service';
import { SignInService } from '../../../account/sign-in.service';
import { ApiService } from '../../../core/api.service';
import { accepted } from '../../../core/http/accepted';
import type { Values } from '../../../core/http/query';
import { PasswordConfirmService } from './password-confirm.service';

/** Changes the name or the password by which the user signs in. */
@Service()
export class LoginChangeService {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly passwords = inject(PasswordConfirmService);
  private readonly signIn = inject(SignInService);

  /** An address is the login name, too; "taken" when it belongs to another account. */
  async changeEmail(email: string): Promise<'changed' | 'taken' | 'refused' | 'failed'> {
    const un = email.toLowerCase();
    const { uaId } = this;
    const values = { un, un2: un, uaId, confirmEmail: false, caseMatch: false, forward: 'ajax' };
    const reply = await this.send(values);
    const isChanged = reply?.includes('success') ?? (await this.isNameOnServer(un));
    if (!isChanged)
      return reply?.includes('taken') ? 'taken' : reply === undefined ? 'failed' : 'refused';
    if (uaId) this.account.changeAccount(uaId, { email });
    await this.account.changeLogin({ userName: un });
    void this.signIn.getUserProperties(false, false);
    return 'changed';
  }

  async changePassword(password: string): Promise<boolean> {
    const { uaId } = this;
    const values = { pw: password, pw2: password, uaId, confirmEmail: false, forward: 'ajax' };
    const reply = await this.send(values);
    const isChanged =
      reply === undefined ? await this.passwords.checkPassword(password) : accepted(reply);
    if (!isChanged) return false;
    await this.account.changeLogin({ password });
    void this.signIn.getUserProperties(true, false);
    return true;
  }

  private get uaId(): number | undefined {
    return this.account.currentUser().user?.userAccountId;
  }

  /** Nothing when no reply came: the change may have been carried out all the same. */
  private send(values: Values): Promise<string | undefined> {
    return firstValueFrom(this.api.getKvText('drills/UpdateUNP.do', values)).catch(() => undefined);
  }

  private async isNameOnServer(userName: string): Promise<boolean> {
    const { reply, record } = await this.signIn.readUser(false);
    return !reply.wasCached && record?.user?.userName === userName;
  }
}

import { inject, resource, Service, type Signal } from '@angular/core';
import { required, minLength, type SchemaPath, validateAsync } from '@angular/forms/signals';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { UserAccountService } from '../../../account/user-account.service';
import { ApiService } from '../../../core/api.service';
import { StorageService } from '../../../core/storage.service';
import { sleep } from '../../../core/timing';

/** Delay between the last typed letter and the check, in ms. */
const PAUSE = 500;
/** Delay before a failed check is repeated, in ms. */
const RETRY = 3000;
/** Number of failed checks before the user sees an error. */
const TRIES = 3;

const UNCHECKED = 'Your password could not be checked. Check your connection, then type it again.';

export const TOO_SHORT = { message: 'Password must be longer than 5 characters' };

/** Checks on the server whether a password is the user's own. */
@Service()
export class PasswordConfirmService {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly storage = inject(StorageService);
  private readonly texts = inject(TranslateService);

  /**
   * Rejects if the server doesn't reply. The original error is not passed on, because it contains
   * the password.
   */
  async checkPassword(password: string): Promise<boolean> {
    const userAccountId = this.account.currentUser().user?.userAccountId;
    const values = { userAccountId, password };
    const request = this.api.getKv<{ errorCode?: string }>('corvane/User/Confirm.do', values);
    const reply = await firstValueFrom(request).catch(() => undefined);
    if (!reply) throw new Error('No answer');
    return !reply.errorCode;
  }

  /** Adds the validators for a current password, which the server checks while the user types. */
  currentPasswordCheck(field: SchemaPath<string>, incorrect: string): void {
    required(field);
    minLength(field, 6, TOO_SHORT);
    validateAsync(field, {
      params: ({ value }) => value(),
      factory: (password: Signal<string | undefined>) =>
        resource({
          params: password,
          loader: async ({ params, abortSignal }) =>
            (await this.checkWithRetry(params, abortSignal)) ? '' : this.adviceAfter(incorrect),
        }),
      onSuccess: (message) => (message ? { kind: 'passwordIncorrect', message } : undefined),
      // Return a new object each time, because the form adds the field to it.
      onError: () => ({ kind: 'passwordUnchecked', message: UNCHECKED }),
    });
  }

  /** Adds what to do if the user signs in by a social network, and may have no password. */
  private async adviceAfter(incorrect: string): Promise<string> {
    const login = await this.storage.getLogin();
    const advice = login?.isSocialLogin && this.texts.instant('profile.password.missing');
    return advice ? `${incorrect}. ${advice}` : incorrect;
  }

  /** Checks a password, with some retries. Stops when the user types on. */
  private async checkWithRetry(password: string, abortSignal: AbortSignal): Promise<boolean> {
    for (let tries = 1; ; tries++) {
      await sleep(tries > 1 ? RETRY : PAUSE);
      if (abortSignal.aborted) return false;
      try {
        return await this.checkPassword(password);
      } catch (error) {
        if (tries >= TRIES) throw error;
      }
    }
  }
}

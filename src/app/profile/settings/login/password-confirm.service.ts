import { inject, resource, Service, type Signal } from '@angular/core';
import { required, minLength, type SchemaPath, validateAsync } from '@angular/forms/signals';
import { firstValueFrom } from 'rxjs';
import { UserAccountService } from '../../../account/user-account.service';
import { ApiService } from '../../../core/api.service';
import { pause } from '../../../core/pause';

/** After the last letter, in ms. */
const PAUSE = 500;
/** Until the server is asked again that did not answer, in ms. */
const RETRY = 3000;
/** How often it is asked before the user is told. */
const TRIES = 3;

const UNCHECKED = 'Your password could not be checked. Check your connection, then type it again.';

export const TOO_SHORT = { message: 'Password must be longer than 5 characters' };

/** Asks the server whether a password is the user's own. */
@Service()
export class PasswordConfirmService {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);

  /** Fails when there was no answer, but not with the failure itself, which holds the password. */
  async checkPassword(password: string): Promise<boolean> {
    const userAccountId = this.account.currentUser().user?.userAccountId;
    const values = { userAccountId, password };
    const request = this.api.getKv<{ errorCode?: string }>('corvane/User/Confirm.do', values);
    const reply = await firstValueFrom(request).catch(() => undefined);
    if (!reply) throw new Error('No answer');
    return !reply.errorCode;
  }

  /** The rules of a field for the current password, which the server confirms while it is typed. */
  currentPasswordCheck(field: SchemaPath<string>, incorrect: string): void {
    required(field);
    minLength(field, 6, TOO_SHORT);
    validateAsync(field, {
      params: ({ value }) => value(),
      factory: (password: Signal<string | undefined>) =>
        resource({
          params: password,
          loader: ({ params, abortSignal }) => this.untilAnswered(params, abortSignal),
        }),
      onSuccess: (isRight) =>
        isRight ? undefined : { kind: 'passwordIncorrect', message: incorrect },
      // A form writes its field into the problem: each needs its own.
      onError: () => ({ kind: 'passwordUnchecked', message: UNCHECKED }),
    });
  }

  /** Only the latest text is judged: what was typed before it is given up. */
  private async untilAnswered(password: string, given: AbortSignal): Promise<boolean> {
    for (let tries = 1; ; tries++) {
      await pause(tries > 1 ? RETRY : PAUSE);
      if (given.aborted) return false;
      try {
        return await this.checkPassword(password);
      } catch (error) {
        if (tries >= TRIES) throw error;
      }
    }
  }
}

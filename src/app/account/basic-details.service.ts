import { inject, Service } from '@angular/core';
import { AlertService } from '../core/alert.service';
import { ApiService } from '../core/api.service';
import { hasValues } from '../core/compare';
import { sendAndConfirm, failureMessage } from '../core/http/send-and-confirm';
import { ToastService } from '../core/toast.service';
import { type BasicDetails, basicDetailsUpdate } from './basic-details-update';
import { SignInService } from './sign-in.service';
import { UserAccountService } from './user-account.service';
import type { UserAccount } from './user-details';

/** The messages that the user sees after a save. */
export interface SaveTexts {
  saved: string;
  failed: string;
  /** Heading of the error message. */
  heading?: string;
}

/** Saves details of the signed-in user's account, for every form that changes them. */
@Service()
export class BasicDetailsService {
  private readonly account = inject(UserAccountService);
  private readonly alerts = inject(AlertService);
  private readonly api = inject(ApiService);
  private readonly signIn = inject(SignInService);
  private readonly toasts = inject(ToastService);
  /**
   * Saves run one after another, because each sends the whole account with the changes of the one
   * before.
   */
  private last: Promise<unknown> = Promise.resolve();

  /** Returns whether the server has accepted the changes; shows a message either way. */
  async save(changes: BasicDetails, texts: SaveTexts): Promise<boolean> {
    const id = this.account.currentUser().user?.userAccountId;
    const saving = this.last.then(() => this.send(id, changes));
    this.last = saving.catch(() => undefined);
    try {
      await saving;
      void this.toasts.presentSuccess(texts.saved);
      return true;
    } catch (error) {
      const message = failureMessage(error, texts.failed, 'your changes were saved');
      await this.alerts.say(message, texts.heading ?? 'Account Update Failed');
      return false;
    }
  }

  private async send(id: number | undefined, changes: BasicDetails): Promise<void> {
    const account = await this.latest();
    if (!id || Number(account?.userAccountId) !== id) {
      throw new Error('Somebody else has signed in meanwhile, or nobody.');
    }
    const values = basicDetailsUpdate(account!, changes);
    const request = this.api.getKvText('drills/UpdateBasicUserDetails.do', values);
    await sendAndConfirm(request, {
      find: async () =>
        hasValues((await this.signIn.readFromServer()).user ?? {}, inRecord(changes)),
    });
    this.account.changeAccount(id, inRecord(changes));
    // Updates the copy on this device, from which the next start knows the user.
    void this.signIn.readUser(false);
  }

  /** Reads the account again, so that a save doesn't undo changes from another device. */
  private async latest(): Promise<UserAccount | undefined> {
    const { reply, record } = await this.signIn.readUser(false);
    const fresh = reply.wasCached ? undefined : record?.user;
    return fresh ?? this.account.currentUser().user;
  }
}

/** Returns the changes with the record's names for the fields. */
function inRecord({ referrers, ...changes }: BasicDetails): Partial<UserAccount> {
  const { firstName, lastName } = changes;
  return {
    ...(changes as Partial<UserAccount>),
    ...(referrers !== undefined && { referrersRaw: `${referrers}` }),
    ...(lastName !== undefined && { fullName: `${firstName ?? ''}${lastName}` }),
  };
}

import { inject, Service } from '@angular/core';
import { AlertService } from '../core/alert.service';
import { ApiService } from '../core/api.service';
import { sendAndConfirm, wordsFor } from '../core/http/send-and-confirm';
import { holds } from '../core/same-words';
import { ToastService } from '../core/toast.service';
import { type BasicDetails, basicDetailsUpdate } from './basic-details-update';
import { SignInService } from './sign-in.service';
import { UserAccountService } from './user-account.service';
import type { UserAccount } from './user-details';

/** What the user reads about a save. */
export interface SaveTexts {
  saved: string;
  failed: string;
  /** Heading of the message about a failure. */
  heading?: string;
}

/** Saves details of the signed-in user's account; every form that changes some sends them here. */
@Service()
export class BasicDetailsService {
  private readonly account = inject(UserAccountService);
  private readonly alerts = inject(AlertService);
  private readonly api = inject(ApiService);
  private readonly signIn = inject(SignInService);
  private readonly toasts = inject(ToastService);
  /** One at a time: a save sends the whole account, with what the one before it has changed. */
  private last: Promise<unknown> = Promise.resolve();

  /** Whether the server has taken the changes; the user is told either way. */
  async save(changes: BasicDetails, texts: SaveTexts): Promise<boolean> {
    const id = this.account.currentUser().user?.userAccountId;
    const saving = this.last.then(() => this.send(id, changes));
    this.last = saving.catch(() => undefined);
    try {
      await saving;
      void this.toasts.presentSuccess(texts.saved);
      return true;
    } catch (error) {
      const message = wordsFor(error, texts.failed, 'your changes were saved');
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
      find: async () => holds((await this.signIn.readFromServer()).user ?? {}, inRecord(changes)),
    });
    this.account.changeAccount(id, inRecord(changes));
    // The next start knows the user by the copy that this leaves on the device.
    void this.signIn.readUser(false);
  }

  /** What was changed on another device must not be put back, so the record is read anew. */
  private async latest(): Promise<UserAccount | undefined> {
    const { reply, record } = await this.signIn.readUser(false);
    const fresh = reply.wasCached ? undefined : record?.user;
    return fresh ?? this.account.currentUser().user;
  }
}

/** The changes under the names that the record gives them. */
function inRecord({ referrers, ...changes }: BasicDetails): Partial<UserAccount> {
  const { firstName, lastName } = changes;
  return {
    ...(changes as Partial<UserAccount>),
    ...(referrers !== undefined && { referrersRaw: `${referrers}` }),
    ...(lastName !== undefined && { fullName: `${firstName ?? ''}${lastName}` }),
  };
}

/*
 * Runs the deletion of an account from the confirmation prompt to the final sign-out. The typed
 * phrase must match before a request is sent, and a flag keeps a second request from starting
 * while the first is unresolved. A reply decides the outcome directly; without one, the service
 * asks whether the login name has become free. A confirmed deletion leads to sign-out, and the
 * other outcomes lead to a message with the user still signed in.
 */
import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { SignOutService } from '../../../account/sign-out.service';
import { UserAccountService } from '../../../account/user-account.service';
import { AlertService } from '../../../core/alert.service';
import { ApiService } from '../../../core/api.service';
import { SETTINGS } from '../../../core/settings';
import { ToastService } from '../../../core/toast.service';

/**
 * The fields are read in order: a result of "accountDeleted" means success, otherwise corvaneUser
 * selects the message about the linked account, and otherwise errorMessage is shown.
 */
interface Deletion {
  result?: string;
  /** Whether the account is also used in the club app. */
  corvaneUser?: boolean;
  errorMessage?: string;
}

const PHRASE = 'delete me';
const QUESTION =
  'Are you sure you wish to delete your account with Kestrova, all your details and saved work ' +
  'will be deleted, this process cannot be undone?';
const LINKED =
  'This account is linked to an account on Corvane - the club management app, and so can not be ' +
  'deleted at this time.';

/**
 * Stands in when the server replied without an error message, or with an empty one.
 */
const REFUSED = 'Your account was not deleted. Please try again.';
/** Without a reply, the account may have been deleted. */
const UNCLEAR = 'We could not confirm that your account was deleted. Please try again.';

/** Deletes the user's account after they have typed a phrase to confirm. */
@Service()
export class DeleteAccountService {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly alerts = inject(AlertService);
  private readonly signOut = inject(SignOutService);
  private readonly support = inject(SETTINGS).supportAddress;
  private readonly toasts = inject(ToastService);
  /**
   * Set just before the request and cleared once the outcome is known, including the extra look at
   * the login name.
   */
  private isDeleting = false;

  async ask(): Promise<void> {
    const { data } = await this.alerts.open<{ confirm: string }>({
      header: 'Delete Account',
      subHeader: QUESTION,
      message: `Enter "${PHRASE}" and click confirm`,
      inputs: [{ name: 'confirm', type: 'text', placeholder: PHRASE }],
      buttons: [{ text: 'Cancel', role: 'cancel' }, 'Confirm'],
    });
    // Without data the process ends here, with no request and no message.
    if (data) await this.answer(data.confirm);
  }

  private async answer(phrase: string): Promise<void> {
    // Case is ignored but spaces are not: "Delete Me" is accepted, and "delete me" followed by a
    // space is refused.
    if (phrase.toLowerCase() !== PHRASE) {
      void this.toasts.presentToast("Sorry I didn't get that, please try again");
      return;
    }
    if (this.isDeleting) return;
    this.isDeleting = true;
    // Taken before the request, so that the later check concerns the account that was signed in
    // when the deletion began.
    const userName = this.account.currentUser().user?.userName;
    const request = this.api.getKv<Deletion | null>('/drills/User/DeleteAccount.do');
    // A failed request becomes undefined, which the next line treats like an empty reply: the
    // outcome is open, not a refusal.
    const reply = await firstValueFrom(request).catch(() => undefined);
    // The login name is looked up only without a reply. A reply with another result counts as not
    // deleted straight away.
    const isDeleted = reply ? reply.result === 'accountDeleted' : await this.isFree(userName);
    this.isDeleting = false;
    if (isDeleted) await this.leave();
    else if (reply?.corvaneUser) await this.sayLinked();
    else await this.toasts.presentToast(reply ? reply.errorMessage || REFUSED : UNCLEAR);
  }

  /** Whether nobody has this login name any more. */
  private async isFree(userName: string | undefined): Promise<boolean> {
    // Without a name there is nothing to look up, so the deletion stays unconfirmed and the user
    // sees the unclear message.
    if (!userName) return false;
    const params = { u: userName, json: true };
    const request = this.api.getKv<{ forward?: string } | null>('/CheckUser.do', params);
    const reply = await firstValueFrom(request).catch(() => undefined);
    // Only "good" confirms the deletion. If this request fails too, the comparison gives false,
    // and the user isn't signed out on a guess.
    return reply?.forward === 'good';
  }

  /**
   * Signs out immediately. Any further request would fail and show a message about expired login
   * details.
   */
  private async leave(): Promise<void> {
    // Not awaited, so the sign-out starts without waiting for the message.
    void this.toasts.presentFarewell('Your account has been deleted!');
    // The server has already ended the session.
    await this.signOut.leaveForGood('/welcome').catch(() => this.signOut.drop('/welcome'));
  }

  private sayLinked(): Promise<void> {
    const help = `If you still wish to delete this account please contact ${this.support}`;
    return this.alerts.say(`${LINKED}\n\n${help}`, 'Unable to delete', 'Ok');
  }
}

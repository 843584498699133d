/*
 * Lets a subscription choice take effect on the page and in the local account at once, then sends
 * it to the server. Requests pass through one promise chain, so a later choice waits for the
 * earlier ones. When a request ends, its result touches the display only if the user hasn't chosen
 * differently since.
 */
import { Component, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SignInService } from '../../../account/sign-in.service';
import { UserAccountService } from '../../../account/user-account.service';
import { AlertService } from '../../../core/alert.service';
import { ApiService } from '../../../core/api.service';
import { sendAndConfirm, failureMessage } from '../../../core/http/send-and-confirm';
import { StackBarComponent } from '../../../ui/modal/stack-bar.component';

/** Lets the user turn e-mails from Kestrova on or off. */
@Component({
  selector: 'app-manage-comms',
  imports: [StackBarComponent, TranslatePipe],
  templateUrl: './manage-comms.component.html',
  styleUrls: ['../settings-page.scss', './manage-comms.component.scss'],
})
export class ManageCommsComponent {
  private readonly account = inject(UserAccountService);
  private readonly alerts = inject(AlertService);
  private readonly api = inject(ApiService);
  private readonly signIn = inject(SignInService);
  private readonly uaId = this.account.currentUser().user?.userAccountId ?? 0;
  /**
   * The account stores the opposite flag, so the value is negated here and again on each write. A
   * missing flag counts as subscribed.
   */
  protected readonly isSubscribed = signal(!this.account.currentUser().user?.unsubscribed);
  /** Requests are sent one after the other, so that the last choice wins. */
  private last: Promise<unknown> = Promise.resolve();

  protected change(isSubscribed: boolean): void {
    this.show(isSubscribed);
    // A failed request is caught inside send, so it doesn't stop the choices queued behind it.
    this.last = this.last.then(() => this.send(isSubscribed));
  }

  private async send(isSubscribed: boolean): Promise<void> {
    const values = { uaId: this.uaId, unsubscribed: !isSubscribed };
    const request = this.api.getKvText('drills/ChangeUserUnSubscribe.do', values);
    try {
      // The callback gives a way to learn from the account itself whether the choice was stored.
      await sendAndConfirm(request, { find: () => this.isStored(isSubscribed) });
      // The account may have been loaded again meanwhile, with the old choice.
      if (this.isSubscribed() === isSubscribed) this.show(isSubscribed);
    } catch (error) {
      // Undo the choice only if it is still the one shown. If the user picks on and then off, and
      // the request for on fails, the page stays at off.
      if (this.isSubscribed() === isSubscribed) this.show(!isSubscribed);
      const refused = 'There was an error updating your communications';
      const message = failureMessage(error, refused, 'your choice was saved');
      await this.alerts.say(message, 'Account Update Failed');
    }
  }

  private async isStored(isSubscribed: boolean): Promise<boolean> {
    const { user } = await this.signIn.readFromServer();
    // The negation binds before the comparison: with unsubscribed true and isSubscribed false,
    // this is false === false, so the choice counts as stored.
    return !user?.unsubscribed === isSubscribed;
  }

  private show(isSubscribed: boolean): void {
    this.isSubscribed.set(isSubscribed);
    this.account.changeAccount(this.uaId, { unsubscribed: !isSubscribed });
  }
}

import { inject, Service } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { SignOutService } from '../../../account/sign-out.service';
import { AlertService } from '../../../core/alert.service';
import { canReload } from '../../../core/device/page-load';
import { isWorkUnderWay } from '../../../core/device/tabs';

/** Signs the user out when they ask for it. */
@Service()
export class LogOutService {
  private readonly signOut = inject(SignOutService);
  private readonly alerts = inject(AlertService);
  private readonly texts = inject(TranslateService);

  /**
   * Signs out. If the server doesn't confirm, tells the user and tries again: until then the
   * session still works, and would let in the next person who uses the device.
   */
  async logOut(): Promise<void> {
    if (!(await this.mayLeave())) return;
    for (;;) {
      try {
        await this.signOut.logout('/welcome');
        return;
      } catch (error) {
        console.log('The server did not confirm the logout', error);
        await this.sayStillSignedIn();
      }
    }
  }

  /**
   * Whether the user may be signed out. Asks first if this would interrupt something like an
   * upload, even one in another tab, or if a plan is not saved yet.
   */
  private async mayLeave(): Promise<boolean> {
    const isIdle = dispatchEvent(new Event('beforeunload', { cancelable: true }));
    const wouldEnd = !canReload() || (await isWorkUnderWay());
    if (isIdle && !wouldEnd) return true;
    const reason = wouldEnd ? 'message' : 'kept';
    const [message, header, yes, no] = [reason, 'title', 'yes', 'no'].map((key) =>
      this.texts.instant(`logout.unfinished.${key}`),
    );
    return this.alerts.confirm(message, header, yes, no);
  }

  private async sayStillSignedIn(): Promise<void> {
    await this.alerts.open({
      header: this.texts.instant('logout.failed.title'),
      message: this.texts.instant('logout.failed.message'),
      buttons: [this.texts.instant('logout.failed.again')],
      backdropDismiss: false,
    });
  }
}

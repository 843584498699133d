import { inject, Service } from '@angular/core';
import { combineLatest, distinctUntilChanged, filter, map, merge } from 'rxjs';
import { SignOutService } from '../account/sign-out.service';
import { UserAccountService } from '../account/user-account.service';
import { inIframe, isNativeApp } from '../core/device/platform';

const NOBODY = 0;

/**
 * All tabs of a browser share the server's session. One that still shows the former user would write
 * into the next one's account, or sign the former one in again: it loads anew instead.
 */
@Service()
export class OtherTabsService {
  private readonly account = inject(UserAccountService);
  private readonly signOut = inject(SignOutService);

  follow(): void {
    // In a frame, the page around it tells who the user is.
    if (isNativeApp() || inIframe() || typeof BroadcastChannel === 'undefined') return;
    const tabs = new BroadcastChannel('kestrova-user');
    tabs.onmessage = ({ data }) => {
      const shown = Number(this.account.currentUser().user?.userAccountId);
      if (!shown || shown === data) return;
      this.account.giveWay();
      location.reload();
    };
    // While a sign-in is under way, the user shown is the one whom this device remembers.
    const signedIn = combineLatest([this.account.loggedInUser, this.account.loggingIn]).pipe(
      filter(([{ user }, state]) => !!user?.userAccountId && state === 'no'),
      map(([{ user }]) => Number(user?.userAccountId)),
    );
    const signedOut = this.signOut.signedOut.pipe(map(() => NOBODY));
    merge(signedIn, signedOut)
      .pipe(distinctUntilChanged())
      .subscribe((userAccountId) => tabs.postMessage(userAccountId));
  }
}

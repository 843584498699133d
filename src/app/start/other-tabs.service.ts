import { inject, Service } from '@angular/core';
import { combineLatest, distinctUntilChanged, filter, map, merge } from 'rxjs';
import { SignOutService } from '../account/sign-out.service';
import { UserAccountService } from '../account/user-account.service';
import type { UserDetails } from '../account/user-details';
import { AlertService } from '../core/alert.service';
import { inIframe, isNativeApp } from '../core/device/platform';
import { HttpQueueService } from '../core/http/http-queue.service';
import { pause } from '../core/pause';

/** Who uses the server's session: the account, and in a school class the pupil, once chosen. */
interface Turn {
  account: number;
  pupil?: number;
}

const NOBODY: Turn = { account: 0 };
/** A page that is still here after this long was held back by somebody's unsaved work; ms. */
const LEAVING = 2000;

/**
 * All tabs of a browser share the server's session. One that still shows the former user would write
 * into the next one's account, or sign the former one in again: it sends nothing more, and loads anew.
 */
@Service()
export class OtherTabsService {
  private readonly account = inject(UserAccountService);
  private readonly alerts = inject(AlertService);
  private readonly requests = inject(HttpQueueService);
  private readonly signOut = inject(SignOutService);

  follow(): void {
    // In a frame, the page around it tells who the user is.
    if (isNativeApp() || inIframe() || typeof BroadcastChannel === 'undefined') return;
    const tabs = new BroadcastChannel('kestrova-user');
    tabs.onmessage = ({ data }: MessageEvent<Turn>) => {
      const shown = turnOf(this.account.currentUser());
      if (shown.account && isOver(shown, data)) void this.end();
    };
    // While a sign-in is under way, the user shown is the one whom this device remembers.
    const signedIn = combineLatest([this.account.loggedInUser, this.account.loggingIn]).pipe(
      filter(([{ user }, state]) => !!user?.userAccountId && state === 'no'),
      map(([record]) => turnOf(record)),
    );
    const signedOut = this.signOut.signedOut.pipe(map(() => NOBODY));
    merge(signedIn, signedOut)
      .pipe(distinctUntilChanged((one, other) => !isOver(one, other) && one.pupil === other.pupil))
      .subscribe((turn) => tabs.postMessage(turn));
  }

  private async end(): Promise<void> {
    this.requests.close();
    this.account.giveWay();
    location.reload();
    await pause(LEAVING);
    const message = 'Nothing more can be saved from this page. Copy what you need, then reload it.';
    await this.alerts.say(message, 'Somebody else is signed in now');
  }
}

function turnOf({ user, userProfile }: UserDetails): Turn {
  return { account: Number(user?.userAccountId ?? 0), pupil: userProfile?.userProfileId };
}

/** A class account in which nobody has been chosen yet takes nothing from a pupil. */
function isOver(shown: Turn, next: Turn): boolean {
  const isOtherPupil = !!shown.pupil && !!next.pupil && shown.pupil !== next.pupil;
  return shown.account !== next.account || isOtherPupil;
}

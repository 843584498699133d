import { inject, Service } from '@angular/core';
import { combineLatest, distinctUntilChanged, filter, fromEvent, map } from 'rxjs';
import {
  isSomebodyElse,
  OWNER_CHANNEL,
  type SessionOwner,
  sessionOwner,
} from '../account/session-owner';
import { SessionOwnerService } from '../account/session-owner.service';
import { SignInService } from '../account/sign-in.service';
import { UserAccountService } from '../account/user-account.service';
import { inIframe, isNativeApp } from '../core/device/platform';
import { openChannel } from '../core/device/tabs';
import { HttpQueueService } from '../core/http/http-queue.service';

/** How long a check stays valid. Until then, changes are sent without another one. */
const VALID_MS = 3000;
/** Where the next user begins in a tab that the former one has left open. */
const HOME = '/app/home';

/**
 * Notices when another user signs in elsewhere in the same browser, because all its tabs share one
 * session. A tab that still shows the previous user could change the new user's account. It
 * therefore stops sending requests and reloads.
 *
 * The older web site doesn't report its sign-ins to other tabs, so before a change the server is
 * asked who is signed in.
 */
@Service()
export class OtherTabsService {
  private readonly account = inject(UserAccountService);
  private readonly owner = inject(SessionOwnerService);
  private readonly requests = inject(HttpQueueService);
  private readonly signIn = inject(SignInService);

  private lastCheck = 0;
  private check: Promise<void> | undefined;

  start(): void {
    // The phone app has its own session.
    if (isNativeApp()) return;
    this.requests.checkOwner = () => this.checkBeforeChange();
    // In an iframe, the surrounding page says who the user is.
    const tabs = inIframe() ? undefined : openChannel(OWNER_CHANNEL);
    if (!tabs) return;
    tabs.onmessage = ({ data }: MessageEvent<SessionOwner>) => this.follow(data, HOME);
    // During a sign-in, `loggedInUser` is still the user remembered on this device.
    combineLatest([this.account.loggedInUser, this.account.loggingIn])
      .pipe(
        filter(([{ user }, state]) => !!user?.userAccountId && state === 'no'),
        map(([record]) => sessionOwner(record)),
        distinctUntilChanged(
          (one, other) =>
            !isSomebodyElse(one, other) && one.pupil === other.pupil && one.login === other.login,
        ),
      )
      .subscribe((owner) => tabs.postMessage(owner));
    fromEvent(document, 'visibilitychange')
      .pipe(filter(() => !document.hidden))
      .subscribe(() => void this.checkUser(HOME));
  }

  /**
   * Checks who is signed in, before a change is sent. Returns undefined if that is not necessary.
   * Changes at the same time share one check.
   */
  private checkBeforeChange(): Promise<void> | undefined {
    const isKnown = !this.account.currentUser().user || Date.now() - this.lastCheck < VALID_MS;
    if (isKnown || this.account.isLoggingIn) return undefined;
    this.check ??= this.checkUser().finally(() => {
      this.lastCheck = Date.now();
      this.check = undefined;
    });
    return this.check;
  }

  private async checkUser(forward?: string): Promise<void> {
    const shown = this.account.currentUser().user;
    if (!shown || this.account.isLoggingIn) return;
    const hasLeft = this.account.watchDepartures();
    const owner = await this.owner.read();
    if (!owner?.account || hasLeft() || this.account.isLoggingIn) return;
    this.follow(owner, forward);
  }

  /** Without `forward`, another user stays on this page, which they are already using. */
  private follow(owner: SessionOwner, forward?: string): void {
    const shown = sessionOwner(this.account.currentUser());
    if (!shown.account) return;
    if (isSomebodyElse(shown, owner)) void this.account.reloadForNewUser(owner, forward);
    // Load the new login. With the old password, this tab's next sign-in would fail and sign out
    // all tabs.
    else if (owner.login && owner.login !== shown.login)
      void this.signIn.getUserProperties(false, false);
  }
}

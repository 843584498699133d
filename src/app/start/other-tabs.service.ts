import { inject, Service } from '@angular/core';
import { combineLatest, distinctUntilChanged, filter, fromEvent, map, merge } from 'rxjs';
import { isSomebodyElse, NOBODY, type SessionOwner, sessionOwner } from '../account/session-owner';
import { SessionOwnerService } from '../account/session-owner.service';
import { SignInService } from '../account/sign-in.service';
import { SignOutService } from '../account/sign-out.service';
import { UserAccountService } from '../account/user-account.service';
import { inIframe, isNativeApp } from '../core/device/platform';
import { openChannel } from '../core/device/tabs';
import { HttpQueueService } from '../core/http/http-queue.service';

/** For so long after the last look nobody else can have signed in; ms. */
const CERTAIN = 3000;

/**
 * All tabs of a browser share the server's session. One that still shows the former user would write
 * into the next one's account, or sign the former one in again: it sends nothing more, and loads anew.
 * The older site tells nobody whom it signs in, so the server is asked before anything is changed there.
 */
@Service()
export class OtherTabsService {
  private readonly account = inject(UserAccountService);
  private readonly owner = inject(SessionOwnerService);
  private readonly requests = inject(HttpQueueService);
  private readonly signIn = inject(SignInService);
  private readonly signOut = inject(SignOutService);

  private lastLook = 0;
  private look: Promise<void> | undefined;

  start(): void {
    // A phone's app has a session of its own.
    if (isNativeApp()) return;
    this.requests.makeSure = () => this.makeSure();
    // In a frame, the page around it tells who the user is.
    const tabs = inIframe() ? undefined : openChannel('kestrova-user');
    if (!tabs) return;
    tabs.onmessage = ({ data }: MessageEvent<SessionOwner>) => this.follow(data);
    // While a sign-in is under way, the user shown is the one whom this device remembers.
    const signedIn = combineLatest([this.account.loggedInUser, this.account.loggingIn]).pipe(
      filter(([{ user }, state]) => !!user?.userAccountId && state === 'no'),
      map(([record]) => sessionOwner(record)),
    );
    const signedOut = this.signOut.signedOut.pipe(map(() => NOBODY));
    merge(signedIn, signedOut)
      .pipe(
        distinctUntilChanged(
          (one, other) =>
            !isSomebodyElse(one, other) && one.pupil === other.pupil && one.login === other.login,
        ),
      )
      .subscribe((owner) => tabs.postMessage(owner));
    fromEvent(document, 'visibilitychange')
      .pipe(filter(() => !document.hidden))
      .subscribe(() => void this.lookWhoIsThere());
  }

  /** Deeds that belong together, as those of one press do, share a look. */
  private makeSure(): Promise<void> | undefined {
    const isKnown = !this.account.currentUser().user || Date.now() - this.lastLook < CERTAIN;
    if (isKnown || this.account.isLoggingIn) return undefined;
    this.look ??= this.lookWhoIsThere().finally(() => {
      this.lastLook = Date.now();
      this.look = undefined;
    });
    return this.look;
  }

  private async lookWhoIsThere(): Promise<void> {
    const shown = this.account.currentUser().user;
    if (!shown || this.account.isLoggingIn) return;
    const hasLeft = this.account.watchDepartures();
    const owner = await this.owner.read();
    if (!owner?.account || hasLeft() || this.account.isLoggingIn) return;
    this.follow(owner);
  }

  private follow(owner: SessionOwner): void {
    const shown = sessionOwner(this.account.currentUser());
    if (!shown.account) return;
    if (isSomebodyElse(shown, owner)) void this.account.giveWay(owner);
    // With the former password this page would be refused, and sign all of them out.
    else if (owner.login && owner.login !== shown.login)
      void this.signIn.getUserProperties(false, false);
  }
}

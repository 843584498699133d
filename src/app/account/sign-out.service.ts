import { inject, Service } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { finalize, firstValueFrom, type Observable, Subject } from 'rxjs';
import { ApiService } from '../core/api.service';
import { pageLoad } from '../core/device/page-load';
import { isNativeApp } from '../core/device/platform';
import { pause } from '../core/pause';
import { StorageService } from '../core/storage.service';
import { KeptWordsService } from './kept-words.service';
import { dropOlderSiteCookie } from './older-site-cookie';
import { inSessionTurn, PATIENCE } from './session-turn';
import { UserAccountService } from './user-account.service';
import { ownerOf } from './user-record';

/** Ends the session: on the screen, on the device and on the server. */
@Service()
export class SignOutService {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly modals = inject(ModalController);
  private readonly nav = inject(NavController);
  private readonly storage = inject(StorageService);
  private readonly words = inject(KeptWordsService);
  private readonly gone = new Subject<void>();
  /** Tells that the server has ended the session and that this device knows nobody any more. */
  readonly signedOut = this.gone.asObservable();
  private loggingOut = false;
  /** Who was last on the screen: whoever tries again is off it already. */
  private leaver = '';

  /** Whether the server is being asked to end the session. */
  get isUnderWay(): boolean {
    return this.loggingOut;
  }

  logoutAction(): Observable<string> {
    this.loggingOut = true;
    return this.api
      .getKvText('drills/LogoutAction.do', {}, { ttl: 0, page: true, patience: PATIENCE })
      .pipe(finalize(() => (this.loggingOut = false)));
  }

  /** For an account that was deleted: its unsent texts go with it. Fails as `logout` does. */
  async leaveForGood(path: string): Promise<void> {
    await this.endSession();
    this.words.forgetAll(this.leaver);
    await this.goOn(path);
  }

  /**
   * Ends the session, and the page goes on at the path, or else where it stands. Fails when the server
   * did not confirm: the session then still lives there.
   */
  async logout(path?: string): Promise<string> {
    const reply = await this.endSession();
    await this.goOn(path);
    return reply;
  }

  /** Without the user's wish: the page goes on whatever the server says. */
  async drop(path?: string): Promise<void> {
    await this.endSession().catch(() => undefined);
    await this.goOn(path);
  }

  /** The server knows nobody any more; what the device remembers is for the next time. */
  async leave(): Promise<void> {
    await this.takeOff();
    await this.goOn();
  }

  private async endSession(): Promise<string> {
    const emptied = this.storage
      .loggingOut()
      .catch((error) => console.error('The login stays', error));
    dropOlderSiteCookie();
    const done = this.takeOff();
    this.account.setLoggingIn('no');
    await done;
    // To another tab the session would seem lost meanwhile: it would sign the user in again.
    return inSessionTurn(async () => {
      const reply = await firstValueFrom(this.logoutAction()).finally(() => emptied);
      if (!this.account.currentUser().user) {
        // Replies that were on their way have been kept meanwhile, for the next person to find.
        await this.storage.invalidateCache();
        this.gone.next();
      }
      return reply;
    });
  }

  /** Ends with what was still to be done for the user. */
  private async takeOff(): Promise<void> {
    const shown = ownerOf(this.account.currentUser());
    if (shown) setTimeout(async () => (await this.modals.getTop())?.dismiss(), 800);
    this.leaver = shown || this.leaver;
    await Promise.race([Promise.all(this.account.leave()), pause(PATIENCE)]);
  }

  /** Whatever was on the page for somebody ends with it. */
  private async goOn(path?: string): Promise<void> {
    const isTold = isNativeApp() || location.href.includes('localhost');
    if (this.leaver) await pageLoad.anew(path && (isTold ? path : '/'));
    else if (path) void this.nav.navigateRoot(path);
  }
}

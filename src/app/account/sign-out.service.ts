import { inject, Service } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { finalize, firstValueFrom, type Observable, Subject } from 'rxjs';
import { ApiService } from '../core/api.service';
import { isNativeApp } from '../core/device/platform';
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

  /** By the user's wish: what they have not sent goes with them. Fails as `logout` does. */
  async leaveForGood(path: string): Promise<void> {
    // Who tries again is off the screen already.
    this.leaver = ownerOf(this.account.currentUser()) || this.leaver;
    await this.logout(path, () => this.words.forgetAll(this.leaver));
  }

  /** Fails when the server did not confirm: the session then still lives there. */
  async logout(path?: string, tidyUp?: () => void): Promise<string> {
    const emptied = this.storage
      .loggingOut()
      .catch((error) => console.error('The login stays', error));
    dropOlderSiteCookie();
    const lastWork = this.leave();
    this.account.setLoggingIn('no');
    if (lastWork.length) await Promise.all(lastWork);
    // To another tab the session would seem lost meanwhile: it would sign the user in again.
    const reply = await inSessionTurn(() => this.endSession(emptied));
    tidyUp?.();
    if (path) {
      if (isNativeApp() || location.href.includes('localhost')) void this.nav.navigateRoot(path);
      else location.assign(new URL('./', document.baseURI));
    }
    return reply;
  }

  private async endSession(emptied: Promise<void>): Promise<string> {
    const reply = await firstValueFrom(this.logoutAction());
    if (!this.account.currentUser().user) {
      await emptied;
      // Replies that were on their way have been kept meanwhile, for the next person to find.
      await this.storage.invalidateCache();
      this.gone.next();
    }
    return reply;
  }

  /** Takes the user off the screen, with what is open for them; gives what needs the session still. */
  leave(): Promise<unknown>[] {
    const open = this.modals.getTop();
    setTimeout(async () => {
      // Who signs in meanwhile keeps what has opened for them.
      const modal = await (this.account.currentUser().user ? open : this.modals.getTop());
      await modal?.dismiss();
    }, 800);
    return this.account.leave();
  }
}

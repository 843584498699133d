import { inject, Service } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { finalize, firstValueFrom, type Observable } from 'rxjs';
import { ApiService } from '../core/api.service';
import { pageLoad } from '../core/device/page-load';
import { isNativeApp } from '../core/device/platform';
import { safeLocalStorage } from '../core/device/safe-local-storage';
import { openChannel } from '../core/device/tabs';
import { SESSION_TIMEOUT_MS } from '../core/http/timeout';
import { StorageService } from '../core/storage.service';
import { sleep } from '../core/timing';
import { dropOlderSiteCookie } from './older-site-cookie';
import { NOBODY, OWNER_CHANNEL } from './session-owner';
import { withSessionLock } from './session-turn';
import { TextDraftsService } from './text-drafts.service';
import { UserAccountService } from './user-account.service';
import type { UserDetails } from './user-details';
import { ownerOf } from './user-record';

/**
 * Storage key that names the session of a user who has signed out, until the server confirms that it
 * has ended.
 */
const UNFINISHED = 'unfinished sign-out';

/** Ends the session: on the screen, on the device and on the server. */
@Service()
export class SignOutService {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly modals = inject(ModalController);
  private readonly nav = inject(NavController);
  private readonly storage = inject(StorageService);
  private readonly textDrafts = inject(TextDraftsService);
  private loggingOut = false;
  /**
   * Key of the user who was last shown (see `ownerOf`). When a sign-out is tried again, nobody is
   * shown any more.
   */
  private lastUser = '';
  /** Whether an account was signed in. A class has no `lastUser` until a pupil signs in. */
  private hadUser = false;

  /**
   * Whether this user has signed out before, but the server has not confirmed it. Their session would
   * let in whoever opens the app next.
   */
  isUnfinished(record: UserDetails): boolean {
    const left = safeLocalStorage.read(UNFINISHED);
    return !!left && !this.account.currentUser().user && namesOf(record).includes(left);
  }

  /** Ends that session. Resolves to whether the server has confirmed it. */
  finish(): Promise<boolean> {
    return this.endOnServer(true).then(
      () => true,
      () => false,
    );
  }

  /** Call this when somebody has signed in. An unfinished sign-out must not end their session. */
  forgetEarlier(): void {
    safeLocalStorage.remove(UNFINISHED);
  }

  /** Whether the server is being asked to end the session. */
  get isUnderWay(): boolean {
    return this.loggingOut;
  }

  logoutAction(): Observable<string> {
    this.loggingOut = true;
    const options = { ttl: 0, page: true, timeoutMs: SESSION_TIMEOUT_MS };
    return this.api
      .getKvText('drills/LogoutAction.do', {}, options)
      .pipe(finalize(() => (this.loggingOut = false)));
  }

  /** Signs out of a deleted account and deletes its unsent texts. Rejects like `logout`. */
  async leaveForGood(path: string): Promise<void> {
    await this.endSession();
    this.textDrafts.forgetAll(this.lastUser);
    await this.reloadApp(path);
  }

  /**
   * Ends the session and reloads the app; without a path, at the current page. Rejects if the
   * server doesn't confirm: the session then still exists there.
   */
  async logout(path?: string): Promise<string> {
    const reply = await this.endSession();
    await this.reloadApp(path);
    return reply;
  }

  /** Signs out without the user's request. The app reloads even if the server doesn't confirm. */
  async drop(path?: string): Promise<void> {
    await this.endSession().catch(() => undefined);
    await this.reloadApp(path);
  }

  /**
   * Takes the user off the screen after the server has ended the session. The device keeps its data
   * for the next time.
   */
  async leave(): Promise<void> {
    await this.removeUser();
    await this.reloadApp();
  }

  private async endSession(): Promise<string> {
    const record = this.account.currentUser();
    // Note it first, because the browser may close before the server has confirmed it.
    if (record.user) safeLocalStorage.write(UNFINISHED, namesOf(record)[0]);
    else if (this.hadUser && isFinished()) return '';
    const emptied = this.storage
      .loggingOut()
      .catch((error) => console.error('The login stays', error));
    dropOlderSiteCookie();
    const done = this.removeUser();
    this.account.setLoggingIn('no');
    await done;
    return this.endOnServer(this.hadUser, emptied);
  }

  /** With `isNoted`, ends no other session than the one that was noted. */
  private endOnServer(isNoted: boolean, emptied?: Promise<unknown>): Promise<string> {
    // Other tabs have to wait: one of them could take the session for lost and sign the user in
    // again.
    return withSessionLock(async () => {
      if (isNoted && isFinished()) return '';
      const reply = await firstValueFrom(this.logoutAction()).finally(() => emptied);
      this.forgetEarlier();
      if (!this.account.currentUser().user) {
        // Replies that arrived meanwhile were cached, and the next user must not see them.
        await this.storage
          .invalidateCache()
          .catch((error) => console.error('The cache stays', error));
        notifyOtherTabs();
      }
      return reply;
    });
  }

  /** Takes the user off the screen and waits for their last work, such as saves. */
  private async removeUser(): Promise<void> {
    const record = this.account.currentUser();
    if (record.user) {
      setTimeout(async () => (await this.modals.getTop())?.dismiss(), 800);
      this.hadUser = true;
      this.lastUser = ownerOf(record);
    }
    await Promise.race([Promise.all(this.account.leave()), sleep(SESSION_TIMEOUT_MS)]);
  }

  /** Reloads the app if a user was signed in, so that nothing of theirs stays on the page. */
  private async reloadApp(path?: string): Promise<void> {
    const keepsPath = isNativeApp() || location.href.includes('localhost');
    if (this.hadUser) await pageLoad.reload(path && (keepsPath ? path : '/'));
    else if (path) void this.nav.navigateRoot(path);
  }
}

/**
 * Returns names for a session: the end of its id, which is not enough to use the session, and the
 * account's id. The session's id is missing until the server has sent it.
 */
const namesOf = ({ user, kvJSession }: UserDetails): string[] => [
  ...(kvJSession ? [kvJSession.slice(-8)] : []),
  String(user?.userAccountId),
];

/** Whether another tab has finished the sign-out, or somebody has signed in since. */
const isFinished = (): boolean => !safeLocalStorage.read(UNFINISHED);

/** Removes the user from the screen in the other tabs, too. */
function notifyOtherTabs(): void {
  const tabs = openChannel(OWNER_CHANNEL);
  tabs?.postMessage(NOBODY);
  tabs?.close();
}

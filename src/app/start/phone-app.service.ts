/*
 * Connects app-wide services to the streams of the account and the session. The constructor
 * creates the services that work by merely existing; start() then subscribes the others. No
 * subscription is ended here, so a second call of start() would double them.
 */
import { inject, Service } from '@angular/core';
import { distinctUntilChanged, map } from 'rxjs';
import { LostSessionService } from '../account/lost-session.service';
import { UserAccountService } from '../account/user-account.service';
import { inIframe } from '../core/device/platform';
import { styleStatusBar } from '../core/device/status-bar';
import { AppStoreUpdateService } from '../core/diagnostics/app-store-update.service';
import { CrashReportService } from '../core/diagnostics/crash-report.service';
import { KeyboardService } from '../core/keyboard.service';
import { PauseResumeService } from '../core/pause-resume.service';
import { ImageCacheService } from '../ui/img_cache/image-cache.service';
import { UniversalLinksService } from './universal-links.service';

/** Starts the services that only the phone app needs. Browsers never load this file. */
@Service()
export class PhoneAppService {
  private readonly account = inject(UserAccountService);
  private readonly lostSession = inject(LostSessionService);
  private readonly crashes = inject(CrashReportService);
  private readonly links = inject(UniversalLinksService);
  private readonly store = inject(AppStoreUpdateService);
  private readonly pictures = inject(ImageCacheService);

  constructor() {
    // Creating these two is enough to start them.
    inject(KeyboardService);
    inject(PauseResumeService);
  }

  start(): void {
    // The account may publish the same user again, so only a changed id gets through. Without a
    // user the id is undefined, which is passed on too.
    const accountIds = this.account.loggedInUser.pipe(
      map(({ user }) => user?.userAccountId),
      distinctUntilChanged(),
    );
    this.crashes.followUser(accountIds);
    this.lostSession.appVersions.subscribe((versions) =>
      this.store.checkInformAppVersion(versions),
    );
    this.keepPictures();
    // Only the status bar and the links are left out inside an iframe; all steps above run there
    // too.
    if (inIframe()) return;
    styleStatusBar().catch((error) => console.log('status bar', error));
    this.links.initDynamicLinks();
  }

  private keepPictures(): void {
    const headers = { 'Cache-Control': 'private, max-age=0, no-cache' };
    void this.pictures.init({ headers, usePersistentCache: true });
    // The sign-out hands over a function that takes a promise. A failed clearing is caught first,
    // so that promise still resolves.
    this.account.signingOut.subscribe((waitFor) =>
      waitFor(this.pictures.clearCache().catch((error) => console.error('image cache', error))),
    );
  }
}

import { Component, computed, inject, Injector, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, NavigationError, Router } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { distinctUntilChanged, filter, first, firstValueFrom, map } from 'rxjs';
import { LostSessionService } from './account/lost-session.service';
import { SignInService } from './account/sign-in.service';
import { socialSignIn } from './account/social/social-sign-in';
import { UserAccountService } from './account/user-account.service';
import { AnalyticsService } from './core/analytics.service';
import { ChunkErrorHandler, isPageReachable } from './core/chunk-error-handler';
import { inIframe, isNativeApp } from './core/device/platform';
import { ConsoleService } from './core/diagnostics/console.service';
import { FeedbackService } from './core/diagnostics/feedback.service';
import { trackLastUsedElement, skipToContent } from './core/focus/last-used-element';
import { followKeys } from './core/focus/ring';
import { HttpQueueService } from './core/http/http-queue.service';
import { leadIntoLayers } from './core/ionic/lead-into-layers';
import { loadWhenWanted } from './core/load-when-wanted';
import { QueryParametersService } from './core/query-parameters.service';
import { ServerReachService } from './core/server-reach.service';
import { ToastService } from './core/toast.service';
import { AppLoadingSkeletonComponent } from './start/app-loading-skeleton.component';
import { LoadingBarComponent } from './start/loading-bar.component';
import { OffLineComponent } from './start/off-line/off-line.component';
import { PageAheadService } from './start/page-ahead.service';
import { SignedInFrameComponent } from './start/signed-in-frame.component';
import { liveRegion } from './ui/announce';
import { BackNavigationService } from './ui/back-navigation.service';
import { leaveKeysToInputMethods } from './ui/input-method';
import { countEachPressOnce } from './ui/one-press';
import { PageMessageComponent } from './ui/page-message.component';
import { PageTitleService } from './ui/page-title.service';
import { ignoreStrayDrops } from './ui/stray-drops';

@Component({
  selector: 'app-root',
  imports: [
    AppLoadingSkeletonComponent,
    IonApp,
    IonRouterOutlet,
    LoadingBarComponent,
    OffLineComponent,
    PageMessageComponent,
    SignedInFrameComponent,
  ],
  templateUrl: './app.component.html',
  styleUrl: './app.component.scss',
})
export class AppComponent {
  private readonly account = inject(UserAccountService);
  private readonly signIn = inject(SignInService);
  private readonly router = inject(Router);
  private readonly injector = inject(Injector);
  private readonly user = toSignal(this.account.loggedInUser, { requireSync: true });
  private readonly signedIn = computed(() => !!this.user().user?.userAccountId);
  protected readonly hasFrame = loadWhenWanted(
    () => import('./start/signed-in-frame.component'),
    this.signedIn,
  );
  protected readonly hasOffLine = loadWhenWanted(
    () => import('./start/off-line/off-line.component'),
    this.signedIn,
  );
  /**
   * While true, a cover hides the page: a skeleton of the home page for remembered users, the logo
   * for others.
   */
  protected readonly firstLoad = signal(!inIframe());
  protected readonly isRemembered = signal(false);
  protected readonly reach = inject(ServerReachService);
  protected readonly errors = inject(ChunkErrorHandler);

  constructor() {
    leaveKeysToInputMethods();
    countEachPressOnce();
    ignoreStrayDrops();
    trackLastUsedElement();
    followKeys();
    leadIntoLayers();
    liveRegion();
    // These services start to listen when they are created.
    inject(PageTitleService);
    inject(ConsoleService);
    inject(FeedbackService);
    inject(LostSessionService);
    inject(BackNavigationService);
    inject(ToastService).presentStored();
    inject(AnalyticsService).followUser(this.accountIds());
    this.account.signingOut.subscribe(() => {
      // Until the page reloads, nothing of the user may be seen.
      if (this.signedIn()) this.firstLoad.set(true);
    });
    this.answerSocialRelogins();
    void inject(PageAheadService).start();
    void this.initializeApp();
  }

  private accountIds() {
    return this.account.loggedInUser.pipe(
      map(({ user }) => user?.userAccountId),
      distinctUntilChanged(),
    );
  }

  /**
   * Loads the social sign-in when a session must be renewed with it. After that, it handles further
   * renewals itself.
   */
  private answerSocialRelogins(): void {
    inject(HttpQueueService)
      .getFiredAutoLogin()
      .pipe(first(({ trigger, isSocial }) => trigger && !!isSocial))
      .subscribe(() => void socialSignIn(this.injector));
  }

  /** Opens the first page again, which did not load. */
  protected async openAgain(): Promise<void> {
    if (await isPageReachable()) this.errors.reload();
  }

  protected skip(event: Event): void {
    event.preventDefault();
    skipToContent();
  }

  private async initializeApp(): Promise<void> {
    inject(QueryParametersService).setOpenParams(location.search);
    const firstPage = firstValueFrom(
      this.router.events.pipe(
        filter((event) => event instanceof NavigationEnd || event instanceof NavigationError),
      ),
    );
    if (isNativeApp()) {
      const injector = this.injector;
      void import('./start/phone-app.service').then(({ PhoneAppService }) =>
        injector.get(PhoneAppService).start(),
      );
    }
    if (inIframe()) {
      const injector = this.injector;
      void import('./account/old-kestrova-slave.service').then(({ OldKestrovaSlaveService }) =>
        injector.get(OldKestrovaSlaveService).init(),
      );
    }
    await this.login().catch((error) => console.error('The start-up login failed', error));
    // Also after a failure or without a remembered user, because every guarded page waits for this.
    this.account.setLoggingIn('no');
    await firstPage;
    this.firstLoad.set(false);
  }

  /** Signs a remembered user in again, before any page asks who is signed in. */
  private async login(): Promise<boolean> {
    const state = await firstValueFrom(this.account.loggingIn);
    if (state !== 'notTried') {
      await firstValueFrom(this.account.loggingIn.pipe(filter((now) => now === 'no')));
      return this.signedIn();
    }
    if (this.signedIn()) {
      this.account.setLoggingIn('no');
      return true;
    }
    const record = await this.signIn.autoLogin();
    if (!record) {
      if (isGuarded(location.pathname)) this.signIn.askEarly();
      return false;
    }
    this.isRemembered.set(true);
    if (!record.isSocialLogin || record.password?.trim()) return this.signIn.login(record);
    return (await socialSignIn(this.injector)).autoSocial(record, true);
  }
}

/** Whether the address opens the tab frame, whose guard asks who is signed in. */
const isGuarded = (path: string): boolean => /^\/(kv\/)?(app(\/|$)|$)/.test(path);

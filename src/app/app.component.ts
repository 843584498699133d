import { Component, computed, inject, Injector, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, NavigationError, Router } from '@angular/router';
import { IonApp, IonRouterOutlet } from '@ionic/angular';
import { distinctUntilChanged, filter, firstValueFrom, map } from 'rxjs';
import { UserAccountService } from './account/user-account.service';
import { AnalyticsService } from './core/analytics.service';
import { inIframe, isNativeApp } from './core/device/platform';
import { ConsoleService } from './core/diagnostics/console.service';
import { FeedbackService } from './core/diagnostics/feedback.service';
import { QueryParametersService } from './core/query-parameters.service';
import { AppLoadingSkeletonComponent } from './start/app-loading-skeleton.component';
import { LoadingBarComponent } from './start/loading-bar.component';
import { OffLineComponent } from './start/off-line/off-line.component';
import { SignedInFrameComponent } from './start/signed-in-frame.component';

@Component({
  selector: 'app-root',
  imports: [
    AppLoadingSkeletonComponent,
    IonApp,
    IonRouterOutlet,
    LoadingBarComponent,
    OffLineComponent,
    SignedInFrameComponent,
  ],
  templateUrl: './app.component.html',
  styleUrl: './app.component.scss',
})
export class AppComponent {
  private readonly account = inject(UserAccountService);
  private readonly router = inject(Router);
  private readonly injector = inject(Injector);
  private readonly user = toSignal(this.account.loggedInUser, { requireSync: true });
  protected readonly signedIn = computed(() => !!this.user().user?.userAccountId);
  /** While true, the first-load placeholder covers the page. */
  protected readonly firstLoad = signal(!inIframe());

  constructor() {
    inject(ConsoleService);
    inject(FeedbackService);
    inject(AnalyticsService).followUser(this.accountIds());
    void this.initializeApp();
  }

  private accountIds() {
    return this.account.loggedInUser.pipe(
      map(({ user }) => user?.userAccountId),
      distinctUntilChanged(),
    );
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
    await this.login().catch((error) => console.error('The start-up login failed', error));
    await firstPage;
    this.firstLoad.set(false);
  }

  /** A remembered user is signed in again before any page asks. */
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
    const record = await this.account.autoLogin();
    return record ? this.account.login(record) : false;
  }
}

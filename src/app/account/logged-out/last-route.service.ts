import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { Platform } from '@ionic/angular/platform';
import {
  BehaviorSubject,
  distinctUntilChanged,
  filter,
  first,
  firstValueFrom,
  switchMap,
} from 'rxjs';
import { isNativeApp } from '../../core/device/platform';
import { withoutSecrets } from '../../core/http/addresses';
import { StorageService } from '../../core/storage.service';
import { ReturnUrlService } from '../return-url.service';
import { UserAccountService } from '../user-account.service';

const KEY = 'lastPage';
const DASHBOARD = '/app/home';
const EXCLUDED = ['/resume-loader', '/app/skeleton'];
/** Matches the pages on which the user waits for the restored one. */
const WAITING = /^\/(app\/home|welcome|logged-out)?($|[/?#;])/;

/**
 * After signing in, opens the page whose address the user has opened. In the phone app, opens the
 * last page if there is no such address.
 */
@Service()
export class LastRouteService {
  private readonly nav = inject(NavController);
  private readonly storage = inject(StorageService);
  private readonly account = inject(UserAccountService);
  private readonly returnUrl = inject(ReturnUrlService);
  private readonly router = inject(Router);
  private readonly navigations = this.router.events.pipe(
    filter((event) => event instanceof NavigationEnd),
    takeUntilDestroyed(),
  );
  private readonly restored = new BehaviorSubject(false);
  readonly didLoadLast = this.restored.pipe(distinctUntilChanged());

  constructor() {
    const platform = inject(Platform);
    void platform.ready().then(() => {
      if (!isNativeApp()) return;
      void this.loadLast();
      this.subscribeToNavs();
    });
  }

  /**
   * Redirects signed-in users from a page for visitors. Call this in the page's constructor. `own`
   * matches the page's address, because the page stays alive under one that is opened over it.
   */
  redirectSignedIn(own: RegExp): void {
    this.account.loggedInUser.pipe(takeUntilDestroyed()).subscribe(({ user }) => {
      if (user && own.test(this.router.url)) void this.loadLastNow();
    });
  }

  async storePage(address: string): Promise<void> {
    if (!EXCLUDED.includes(address)) await this.storage.setItem(KEY, withoutSecrets(address));
  }

  /**
   * Restores the page after the first navigation. A signed-out user would only be sent away again.
   */
  async loadLast(): Promise<void> {
    await firstValueFrom(this.navigations, { defaultValue: undefined });
    const page = await this.lastPage();
    const signedIn = !!this.account.currentUser().user;
    if (page && page !== DASHBOARD && signedIn) await this.loadLastNow();
  }

  async loadLastNow(): Promise<void> {
    const asked = this.returnUrl.address;
    // Always read this first: signing in opens the dashboard at the same time, and the later
    // navigation wins.
    const last = await this.lastPage();
    const page = asked && asked !== DASHBOARD ? asked : last;
    const isInside = page && !page.includes('welcome') && !page.includes('logged-out');
    // Reading takes time on a slow device, and the user may have opened another page meanwhile.
    const shown = this.router.currentNavigation()?.extractedUrl ?? this.router.url;
    if (WAITING.test(`${shown}`))
      void this.nav.navigateRoot(isInside ? page : DASHBOARD, { replaceUrl: true });
    this.restored.next(true);
  }

  /** Stores the address of every page after the first restore. */
  subscribeToNavs(): void {
    this.didLoadLast
      .pipe(
        first(Boolean),
        switchMap(() => this.navigations),
      )
      .subscribe(({ urlAfterRedirects }) => void this.storePage(urlAfterRedirects));
  }

  private lastPage(): Promise<string | undefined> {
    return this.storage.getItem<string>(KEY).catch(() => undefined);
  }
}

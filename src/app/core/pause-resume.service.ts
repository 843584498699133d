import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { BehaviorSubject, distinctUntilChanged } from 'rxjs';
import { watchAppState } from './device/app-state';
import { clearDeliveredNotifications } from './device/delivered-notifications';

/** After this time in the background, the pages are built again; ms. */
const RESUME_TIMEOUT = 1_800_000;

/** Refreshes the phone app when it returns from the background. */
@Service()
export class PauseResumeService {
  private readonly nav = inject(NavController);
  private readonly isRefreshing = new BehaviorSubject(false);
  /** True from a pause until the pages are shown again. */
  readonly refreshing = this.isRefreshing.pipe(distinctUntilChanged());
  private lastPausedTime = 0;

  constructor() {
    watchAppState({
      pause: () => this.notePause(),
      resume: () => {
        void this.checkNeedRefresh();
        this.clearAppBadge();
      },
    });
  }

  notePause(): void {
    this.lastPausedTime = Date.now();
    this.isRefreshing.next(true);
  }

  async checkNeedRefresh(): Promise<void> {
    const isLongAgo = Date.now() - this.lastPausedTime > RESUME_TIMEOUT;
    if (this.lastPausedTime && isLongAgo) await this.doRefreshViews();
    else this.isRefreshing.next(false);
  }

  /**
   * Leaves all pages and opens the start page again, so that nothing outdated stays on the screen.
   */
  async doRefreshViews(): Promise<void> {
    this.isRefreshing.next(true);
    const away = '/app/skeleton';
    await this.nav
      .navigateRoot(away)
      .catch((error) => console.log('pause resume refreshPath ', away, error));
    try {
      await this.nav.navigateForward('/');
    } catch (error) {
      console.log('In doRefreshViews', error);
      await this.nav
        .navigateForward('/app/home')
        .catch((failure) => console.log('pause resume nav home', failure));
    }
    this.isRefreshing.next(false);
  }

  clearAppBadge(): void {
    clearDeliveredNotifications().catch((error) => console.log('app badge', error));
  }
}

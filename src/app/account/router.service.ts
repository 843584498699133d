import { inject, Service } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { filter, firstValueFrom } from 'rxjs';
import { PauseResumeService } from '../core/pause-resume.service';
import { sleep } from '../core/timing';
import { BackNavigationService } from '../ui/back-navigation.service';
import { ReturnUrlService } from './return-url.service';
import { UserAccountService } from './user-account.service';

/** Opens the pages that notifications, links from outside and the page around the app ask for. */
@Service()
export class RouterService {
  private readonly account = inject(UserAccountService);
  private readonly returnUrl = inject(ReturnUrlService);
  private readonly router = inject(Router);
  private readonly nav = inject(NavController);
  private readonly pauseResume = inject(PauseResumeService);
  private readonly backNavigation = inject(BackNavigationService);
  private running = false;

  /**
   * Opens a path as the new root and checks for `wait` ms whether it is shown; if not, opens it
   * once more. With `yieldToOthers`, a call ends early if another one is already checking.
   */
  async ensureOpenRouting(path: string, yieldToOthers = false, wait = 500): Promise<boolean> {
    const isLatest = this.backNavigation.beginJump();
    await firstValueFrom(this.pauseResume.refreshing.pipe(filter((refreshing) => !refreshing)));
    // Some notifications leave out the first slash.
    const address = path.replace(/^\/?/, '/');
    if (!this.account.currentUser().user) this.returnUrl.keep(address, true);
    // The user may want to stay in what is open over the page.
    else if (!(await this.backNavigation.closeOverlays())) return false;
    if (!isLatest()) return false;
    const { url } = this.router;
    const isOpen = await this.backNavigation.jump(address, 'root');
    if (yieldToOthers && this.running) return false;
    this.running = true;
    let arrived = false;
    const watch = this.router.events.subscribe((event) => {
      if (event instanceof NavigationEnd && event.urlAfterRedirects.includes(path)) arrived = true;
    });
    await sleep(wait);
    watch.unsubscribe();
    // If another page has opened or is opening, a second try would undo what the user has done.
    const isElsewhere = this.router.url !== url || !!this.router.currentNavigation();
    if (!isOpen && !isElsewhere) void this.nav.navigateForward(address);
    this.running = false;
    return arrived;
  }
}

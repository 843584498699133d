import { inject, Service } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { filter, firstValueFrom } from 'rxjs';
import { pause } from '../core/pause';
import { PauseResumeService } from '../core/pause-resume.service';
import { StepsBackService } from '../ui/steps-back.service';
import { AskedPageService } from './asked-page.service';
import { UserAccountService } from './user-account.service';

/** Leads to where a notification, a link from outside or the page around the app wants to go. */
@Service()
export class RouterService {
  private readonly account = inject(UserAccountService);
  private readonly asked = inject(AskedPageService);
  private readonly router = inject(Router);
  private readonly nav = inject(NavController);
  private readonly pauseResume = inject(PauseResumeService);
  private readonly steps = inject(StepsBackService);
  private running = false;

  /**
   * Opens a path as the new root and looks for `wait` ms whether it arrived; a path that did not is
   * opened once more. With `yieldToOthers` a call that finds another one watching ends there.
   */
  async ensureOpenRouting(path: string, yieldToOthers = false, wait = 500): Promise<boolean> {
    await firstValueFrom(this.pauseResume.refreshing.pipe(filter((refreshing) => !refreshing)));
    // Notifications name some pages without it.
    const address = path.replace(/^\/?/, '/');
    if (!this.account.currentUser().user) this.asked.keep(address, true);
    // Somebody may rather stay in the work that lies over the page.
    else if (!(await this.steps.putAway())) return false;
    // No navigation would uncover a page that is there already.
    if (this.router.url.split(/[?#]/)[0] === address) await this.steps.closeItems();
    await this.nav.navigateRoot(path);
    if (yieldToOthers && this.running) return false;
    this.running = true;
    let arrived = false;
    const watch = this.router.events.subscribe((event) => {
      if (event instanceof NavigationEnd && event.urlAfterRedirects.includes(path)) arrived = true;
    });
    await pause(wait);
    watch.unsubscribe();
    if (!arrived) void this.nav.navigateForward(path);
    this.running = false;
    return arrived;
  }
}

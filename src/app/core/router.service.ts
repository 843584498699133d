import { inject, Service } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { filter, firstValueFrom } from 'rxjs';
import { pause } from './pause';
import { PauseResumeService } from './pause-resume.service';

@Service()
export class RouterService {
  private readonly router = inject(Router);
  private readonly nav = inject(NavController);
  private readonly pauseResume = inject(PauseResumeService);
  private running = false;

  /**
   * Opens a path as the new root and looks for `wait` ms whether it arrived; a path that did not is
   * opened once more. With `yieldToOthers` a call that finds another one watching ends there.
   */
  async ensureOpenRouting(path: string, yieldToOthers = false, wait = 500): Promise<boolean> {
    await firstValueFrom(this.pauseResume.refreshing.pipe(filter((refreshing) => !refreshing)));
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

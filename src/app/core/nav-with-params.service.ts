import { inject, Service } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';

/**
 * Changes the query of the current page. Other parts of the app react to it: a profile, for
 * example, opens over the page.
 */
@Service()
export class NavWithParamsService {
  private readonly nav = inject(NavController);
  private currentUrl = '';
  /** Data that the last caller passed along with the query. */
  lastNavParams: Record<string, unknown> | undefined;

  constructor() {
    const router = inject(Router);
    // The first navigation may still be running.
    this.currentUrl = `${router.currentNavigation()?.extractedUrl ?? router.url}`;
    router.events.subscribe((event) => {
      if (event instanceof NavigationStart) this.currentUrl = event.url;
    });
  }

  doNav(params: Record<string, string | number>, navParams?: Record<string, unknown>): void {
    const items = Object.entries(params).map(([name, value]) => `${name}=${value}`);
    // The router ignores an address that it already shows, so add the time to make a difference.
    const [first] = Object.keys(params);
    if (first && location.href.includes(first)) items.unshift(`dt=${Date.now()}`);
    this.lastNavParams = navParams;
    // Replace the current entry of the history, so that Back leads from the profile to this page
    // only once.
    const extras = { replaceUrl: true, state: history.state as Record<string, unknown> };
    void this.nav.navigateForward(`${this.currentUrl.split('?')[0]}?${items.join('&')}`, extras);
  }
}

import { inject, Service } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';

/** Navigates to the current page with another query, which others answer: a profile opens over it. */
@Service()
export class NavWithParamsService {
  private readonly nav = inject(NavController);
  private currentUrl = '';
  /** What the last caller handed over beside the query. */
  lastNavParams: Record<string, unknown> | undefined;

  constructor() {
    const router = inject(Router);
    // The first page may still be on its way.
    this.currentUrl = `${router.currentNavigation()?.extractedUrl ?? router.url}`;
    router.events.subscribe((event) => {
      if (event instanceof NavigationStart) this.currentUrl = event.url;
    });
  }

  doNav(params: Record<string, string | number>, navParams?: Record<string, unknown>): void {
    const items = Object.entries(params).map(([name, value]) => `${name}=${value}`);
    // The router takes an address that it already shows for no navigation.
    const [first] = Object.keys(params);
    if (first && location.href.includes(first)) items.unshift(`dt=${Date.now()}`);
    this.lastNavParams = navParams;
    // In the place of the current entry: the way back leads from the profile to this page, not twice.
    const extras = { replaceUrl: true, state: history.state as Record<string, unknown> };
    void this.nav.navigateForward(`${this.currentUrl.split('?')[0]}?${items.join('&')}`, extras);
  }
}

import { Location } from '@angular/common';
import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';

/**
 * Changes the query of the current page. Other parts of the app react to it: a profile, for
 * example, opens over the page.
 */
@Service()
export class NavWithParamsService {
  private readonly nav = inject(NavController);
  private readonly router = inject(Router);
  private readonly location = inject(Location);
  /** Data that the last caller passed along with the query. */
  lastNavParams: Record<string, unknown> | undefined;

  doNav(params: Record<string, string | number>, navParams?: Record<string, unknown>): void {
    const items = Object.entries(params).map(([name, value]) => `${name}=${value}`);
    // The router ignores an address that it already shows, so add the time to make a difference.
    const [first] = Object.keys(params);
    if (first && location.href.includes(first)) items.unshift(`dt=${Date.now()}`);
    this.lastNavParams = navParams;
    // Replace the current entry of the history, so that Back leads from the profile to this page
    // only once.
    const extras = { replaceUrl: true, state: history.state as Record<string, unknown> };
    void this.nav.navigateForward(`${this.currentPath()}?${items.join('&')}`, extras);
  }

  /** Returns the address of the page that is opening, or else of the current one. */
  private currentPath(): string {
    const opening = this.router.currentNavigation();
    // The router doesn't know the current address if the content viewer has changed it.
    return `${opening?.extractedUrl ?? this.location.path()}`.split('?')[0];
  }
}

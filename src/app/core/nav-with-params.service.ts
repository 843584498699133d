import { Location } from '@angular/common';
import { inject, Service } from '@angular/core';
import { Subject } from 'rxjs';
import { AppPlatformLocation } from './app-platform-location';

/**
 * Changes the query of the current address. Other parts of the app react to it: a profile, for
 * example, opens over the page.
 */
@Service()
export class NavWithParamsService {
  private readonly platformLocation = inject(AppPlatformLocation);
  private readonly location = inject(Location);
  private readonly changes = new Subject<{ address: string; before: string }>();
  /** Emits each new address, and the one that it replaces. */
  readonly changed = this.changes.asObservable();
  /** Data that the last caller passed along with the query. */
  lastNavParams: Record<string, unknown> | undefined;

  doNav(params: Record<string, string | number>, navParams?: Record<string, unknown>): void {
    const before = this.location.path();
    const items = Object.entries(params).map(([name, value]) => `${name}=${value}`);
    const [first] = Object.keys(params);
    if (first && location.href.includes(first)) items.unshift(`dt=${Date.now()}`);
    this.lastNavParams = navParams;
    // The content viewer puts "/kv" before its addresses.
    const path = before.split('?')[0].replace(/^\/kv(?=\/)/, '');
    const address = `${path}?${items.join('&')}`;
    this.platformLocation.show(address);
    this.changes.next({ address, before });
  }
}

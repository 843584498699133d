import { BrowserPlatformLocation, Location, type LocationChangeListener } from '@angular/common';
import { Service } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

/**
 * The browser's history and address bar. The router only gets addresses that somebody asks for:
 *
 * - What changes by itself, such as the item in the viewer, is only shown in the address bar.
 * - If Back closes something on the page, the address stays and the router is not notified.
 */
@Service()
export class AppPlatformLocation extends BrowserPlatformLocation {
  /** The last address that was opened or shown. Older history entries may have another one. */
  readonly latest = new BehaviorSubject(this.href);
  /**
   * Called first when the user goes back or forward. Returns true if it has handled that, and the
   * router should ignore it.
   */
  handleBack = (): boolean => false;

  /**
   * Changes only the address bar, for sharing and reloading. Addresses without "/kv/" get the folder
   * from which the app was loaded.
   */
  show(address: string): void {
    const folder = address.startsWith('/kv/') ? '' : this.getBaseHrefFromDOM();
    this.replaceState(history.state, '', Location.joinWithSlash(folder, address));
  }

  override pushState(state: unknown, title: string, address: string): void {
    super.pushState(state, title, address);
    this.latest.next(this.href);
  }

  override replaceState(state: unknown, title: string, address: string): void {
    super.replaceState(state, title, address);
    this.latest.next(this.href);
  }

  override onPopState(listener: LocationChangeListener): VoidFunction {
    return super.onPopState((event) => {
      if (this.handleBack()) {
        // A quick second press may pass entries of other pages, which keep their addresses.
        if (history.state?.under) this.replaceState(history.state, '', this.latest.value);
        return;
      }
      this.latest.next(this.href);
      listener(event);
    });
  }
}

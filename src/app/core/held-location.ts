import { BrowserPlatformLocation, type LocationChangeListener } from '@angular/common';
import { Service } from '@angular/core';

/**
 * The browser's history for the router. While a page holds it, the router is not told of back and
 * forward steps: it would follow them although the page stays open, or is already being replaced.
 */
@Service()
export class HeldLocation extends BrowserPlatformLocation {
  private readonly holds = new Set<object>();
  /**
   * Called first at each step. Returns true if it has handled the step, which the router then
   * ignores.
   */
  taker = (): boolean => false;

  /** Returns a function that releases the history. */
  hold(): () => void {
    const hold = {};
    this.holds.add(hold);
    return () => this.holds.delete(hold);
  }

  override onPopState(listener: LocationChangeListener): VoidFunction {
    return super.onPopState((event) => {
      if (!this.taker() && !this.holds.size) listener(event);
    });
  }
}

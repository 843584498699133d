import { BrowserPlatformLocation, type LocationChangeListener } from '@angular/common';
import { Service } from '@angular/core';

/**
 * The browser's history as the router knows it. While a page holds it, the router hears of no step:
 * it would go to where the step led, though the page means to stay, or is just being left for
 * another one.
 */
@Service()
export class HeldLocation extends BrowserPlatformLocation {
  private readonly holds = new Set<object>();
  /** Hears of each step first. When it answers true the step was meant for it, and not for the router. */
  taker = (): boolean => false;

  /** Gives back how to let go. */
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

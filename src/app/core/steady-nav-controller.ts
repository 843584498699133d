import { inject, Injectable } from '@angular/core';
import {
  NavigationCancel,
  NavigationCancellationCode,
  NavigationStart,
  Router,
} from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';

type Direction = Parameters<NavController['setDirection']>;

/**
 * Keeps the direction of a navigation that takes the place of one under way. The toolkit drops it
 * when the older one is called off: a new root then came to lie over the old pages, which lived on.
 */
// Its base takes what it needs through the constructor, which a service may not.
@Injectable()
export class SteadyNavController extends NavController {
  private wanted: Direction | undefined;

  protected readonly following = inject(Router).events.subscribe((event) => {
    if (event instanceof NavigationStart) this.wanted = undefined;
    const isReplaced =
      event instanceof NavigationCancel &&
      event.code === NavigationCancellationCode.SupersededByNewNavigation;
    if (isReplaced && this.wanted) super.setDirection(...this.wanted);
  });

  override setDirection(...direction: Direction): void {
    this.wanted = direction;
    super.setDirection(...direction);
  }
}

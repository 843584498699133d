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
 * Keeps the direction of a navigation that replaces a running one. Ionic forgets it when the older
 * navigation is cancelled, and then puts a new root page on top of the old pages instead of
 * removing them.
 */
// Not a `@Service`, because the base class gets its dependencies through the constructor.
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

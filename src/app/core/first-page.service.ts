import { inject, Service, signal } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter, firstValueFrom, race, timer } from 'rxjs';
import { idle, pause } from './pause';

/** Once the way to it has ended, a page draws what it opens with; ms. */
const HEAD_START = 500;
/** Then its pictures come; ms. */
const PICTURES = 500;
/** But nobody has to do without the rest for longer than this; ms. */
const LONGEST_WAY = 3000;
const LONGEST_WORK = 1000;

/**
 * The first page that a signed-in user opens comes before what surrounds it, and before what nobody
 * sees at once.
 */
@Service()
export class FirstPageService {
  private readonly router = inject(Router);
  private readonly stands = signal(false);
  readonly isThere = this.stands.asReadonly();
  /** Whether somebody presses in it already while the rest is still coming: nothing may cover it then. */
  isUsed = false;
  /** Resolves when its pictures have had their turn, too. */
  readonly whole = this.giveHeadStart();

  private async giveHeadStart(): Promise<void> {
    const arrival = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
    if (this.router.currentNavigation()) {
      await firstValueFrom(race(arrival, timer(LONGEST_WAY)));
    }
    const use = () => (this.isUsed = true);
    addEventListener('pointerdown', use, { capture: true });
    await pause(HEAD_START);
    await idle(LONGEST_WORK);
    this.stands.set(true);
    await pause(PICTURES);
    await idle(LONGEST_WORK);
    removeEventListener('pointerdown', use, { capture: true });
    this.isUsed = false;
  }
}

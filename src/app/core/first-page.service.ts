import { inject, Service, signal } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter, firstValueFrom, race, timer } from 'rxjs';
import { idle, pause } from './pause';

/** Time for the first page to draw its contents after the navigation; ms. */
const HEAD_START = 500;
/** Time for its pictures after that; ms. */
const PICTURES = 500;
/** Longest waits for the navigation and for an idle browser; ms. */
const LONGEST_WAY = 3000;
const LONGEST_WORK = 1000;

/**
 * Gives the first page of a signed-in user a head start before its surroundings and anything not
 * visible at once.
 */
@Service()
export class FirstPageService {
  private readonly router = inject(Router);
  private readonly stands = signal(false);
  readonly isThere = this.stands.asReadonly();
  /**
   * True after the user has pressed something while the rest is still loading. Nothing may cover
   * the page then.
   */
  isUsed = false;
  /** Resolves when the first page has also had time for its pictures. */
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

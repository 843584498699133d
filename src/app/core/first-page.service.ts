import { inject, Service, signal } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter, firstValueFrom, race, timer } from 'rxjs';
import { idle, sleep } from './timing';

/** Time for the first page to draw its contents after the navigation; ms. */
const HEAD_START = 500;
/** Time for its pictures after that; ms. */
const PICTURES = 500;
/** Longest waits for the navigation and for an idle browser; ms. */
const NAVIGATION_TIMEOUT_MS = 3000;
const IDLE_TIMEOUT_MS = 1000;

/**
 * Gives the first page of a signed-in user a head start before its surroundings and anything not
 * visible at once.
 */
@Service()
export class FirstPageService {
  private readonly router = inject(Router);
  private readonly stands = signal(false);
  readonly isLoaded = this.stands.asReadonly();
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
      await firstValueFrom(race(arrival, timer(NAVIGATION_TIMEOUT_MS)));
    }
    const use = () => (this.isUsed = true);
    addEventListener('pointerdown', use, { capture: true });
    await sleep(HEAD_START);
    await idle(IDLE_TIMEOUT_MS);
    this.stands.set(true);
    await sleep(PICTURES);
    await idle(IDLE_TIMEOUT_MS);
    removeEventListener('pointerdown', use, { capture: true });
    this.isUsed = false;
  }
}

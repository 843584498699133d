import { inject, Service, signal } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter, firstValueFrom, race, timer } from 'rxjs';
import { idle, sleep } from './timing';

/** Time for the first page to draw its contents after the navigation; ms. */
const CONTENT_TIME_MS = 500;
/** Time for its pictures after that; ms. */
const PICTURE_TIME_MS = 500;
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
  private readonly loaded = signal(false);
  /** True after the first page has had time to draw its contents. */
  readonly isLoaded = this.loaded.asReadonly();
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
    await sleep(CONTENT_TIME_MS);
    await idle(IDLE_TIMEOUT_MS);
    this.loaded.set(true);
    await sleep(PICTURE_TIME_MS);
    await idle(IDLE_TIMEOUT_MS);
    removeEventListener('pointerdown', use, { capture: true });
    this.isUsed = false;
  }
}

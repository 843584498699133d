import { Service } from '@angular/core';
import { filter, firstValueFrom, map, ReplaySubject } from 'rxjs';

/** Minimum time between two interrupting adverts, in ms. */
const PAUSE = 120_000;

/** Requests interrupting adverts and reports when one has closed. */
@Service()
export class ReelPlayerService {
  private lastShown = 0;
  /** Emits true to show an advert, and false when a player has closed. */
  readonly showInterstitialBehaviour = new ReplaySubject<boolean>(1);

  /**
   * Shows an advert and resolves when it has closed. Returns undefined if the last one was too
   * recent.
   */
  showInterstitial(): Promise<true> | undefined {
    const now = Date.now();
    if (now - this.lastShown <= PAUSE) return undefined;
    this.lastShown = now;
    this.showInterstitialBehaviour.next(true);
    return firstValueFrom(
      this.showInterstitialBehaviour.pipe(
        filter((isWanted) => !isWanted),
        map(() => true as const),
      ),
    );
  }
}

import { Service } from '@angular/core';
import { filter, firstValueFrom, map, ReplaySubject } from 'rxjs';

/** Between two adverts that interrupt the user; ms. */
const PAUSE = 120_000;

/** Asks for a reel in between, and tells when a player has been closed. */
@Service()
export class ReelPlayerService {
  private lastShown = 0;
  /** True: show one now; false: a player was closed. */
  readonly showInterstitialBehaviour = new ReplaySubject<boolean>(1);

  /** Settles when the next player is closed; nothing while the last advert is too near. */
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

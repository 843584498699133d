import { computed, Service, signal } from '@angular/core';
import { firstValueFrom, Subject } from 'rxjs';
import { waitForRetry } from './load-when-wanted';

/** Pause before the second try; ms. */
const SOON = 2000;

/**
 * Repeats requests that the app can't work without until they succeed. Meanwhile the app shows a
 * message with a button to try again.
 */
@Service()
export class ServerReachService {
  private readonly wanting = signal(0);
  /** True while something is missing that the app can't work without. */
  readonly isWanting = computed(() => this.wanting() > 0);
  private readonly wishes = new Subject<void>();

  tryAgain(): void {
    this.wishes.next();
  }

  /** Repeats a request whose first try has failed, until there is an answer. */
  async untilAnswered<T>(ask: () => Promise<T | undefined>): Promise<T> {
    this.wanting.update((count) => count + 1);
    try {
      for (let pause: number | undefined = SOON; ; pause = undefined) {
        await Promise.race([waitForRetry(pause), firstValueFrom(this.wishes)]);
        const answer = await ask();
        if (answer !== undefined) return answer;
      }
    } finally {
      this.wanting.update((count) => count - 1);
    }
  }
}

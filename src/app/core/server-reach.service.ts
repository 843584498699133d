import { computed, Service, signal } from '@angular/core';
import { firstValueFrom, Subject } from 'rxjs';
import { waitForRetry } from './load-when-wanted';

/** Pause before the second try; ms. */
const FIRST_RETRY_MS = 2000;

/**
 * Repeats requests that the app can't work without until they succeed. Meanwhile the app shows a
 * message with a button to try again.
 */
@Service()
export class ServerReachService {
  private readonly waiting = signal(0);
  /** True while something is missing that the app can't work without. */
  readonly isWanting = computed(() => this.waiting() > 0);
  private readonly retries = new Subject<void>();

  tryAgain(): void {
    this.retries.next();
  }

  /** Repeats a request whose first try has failed, until there is an answer. */
  async untilAnswered<T>(ask: () => Promise<T | undefined>): Promise<T> {
    this.waiting.update((count) => count + 1);
    try {
      for (let pause: number | undefined = FIRST_RETRY_MS; ; pause = undefined) {
        await Promise.race([waitForRetry(pause), firstValueFrom(this.retries)]);
        const answer = await ask();
        if (answer !== undefined) return answer;
      }
    } finally {
      this.waiting.update((count) => count - 1);
    }
  }
}

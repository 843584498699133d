import { computed, Service, signal } from '@angular/core';
import { firstValueFrom, Subject } from 'rxjs';
import { nextTry } from './late-part';

/** How soon something is asked for a second time; ms. */
const SOON = 2000;

/**
 * For what nothing works without, as long as the server keeps it from this device: it is asked for
 * until it comes. Meanwhile the app says so, and lets people ask at once.
 */
@Service()
export class ServerReachService {
  private readonly wanting = signal(0);
  /** Something that the app can't do without has not come. */
  readonly isWanting = computed(() => this.wanting() > 0);
  private readonly wishes = new Subject<void>();

  tryAgain(): void {
    this.wishes.next();
  }

  /** Asks again, after a first try without success, until there is an answer. */
  async untilAnswered<T>(ask: () => Promise<T | undefined>): Promise<T> {
    this.wanting.update((count) => count + 1);
    try {
      for (let pause: number | undefined = SOON; ; pause = undefined) {
        await Promise.race([nextTry(pause), firstValueFrom(this.wishes)]);
        const answer = await ask();
        if (answer !== undefined) return answer;
      }
    } finally {
      this.wanting.update((count) => count - 1);
    }
  }
}

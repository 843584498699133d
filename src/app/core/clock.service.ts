import { computed, Service, signal } from '@angular/core';
import { startOfDay } from './written-dates';

const MINUTE = 60_000;

/**
 * The current time for what stays on the screen. Updated each minute, and when the user returns to
 * the page.
 */
@Service()
export class ClockService {
  private readonly time = signal(Date.now());
  /** Epoch ms. */
  readonly now = this.time.asReadonly();
  /** Start of the current day; epoch ms. */
  readonly today = computed(() => startOfDay(this.time()));

  constructor() {
    const notify = () => this.time.set(Date.now());
    setInterval(notify, MINUTE);
    document.addEventListener('visibilitychange', notify);
  }
}

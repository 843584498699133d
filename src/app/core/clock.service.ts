import { computed, Service, signal } from '@angular/core';
import { startOfDay } from './written-dates';

const MINUTE = 60_000;

/** The time for what stays on the screen, told anew each minute and whenever somebody comes back. */
@Service()
export class ClockService {
  private readonly time = signal(Date.now());
  /** Epoch ms. */
  readonly now = this.time.asReadonly();
  /** When the present day began; epoch ms. */
  readonly today = computed(() => startOfDay(this.time()));

  constructor() {
    const tell = () => this.time.set(Date.now());
    setInterval(tell, MINUTE);
    document.addEventListener('visibilitychange', tell);
  }
}

import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { BehaviorSubject, delay, distinctUntilChanged, filter, fromEvent, merge, skip } from 'rxjs';
import { watchNetwork } from './device/network';

/** Whether the device has a network. */
@Service()
export class OfflineService {
  private readonly connected = new BehaviorSubject(true);
  readonly networkConnected = this.connected.pipe(distinctUntilChanged());
  /** Emits when the device is back online and has had a moment to get ready. */
  readonly reconnected = this.networkConnected.pipe(
    skip(1),
    filter((connected) => connected),
    delay(500),
  );

  /**
   * Emits when the user returns to the page, or the device is back online: what is shown may be old.
   * After a night, the first request often fails, because the device isn't online yet.
   */
  readonly returned = merge(
    fromEvent(document, 'visibilitychange').pipe(
      filter(() => document.visibilityState === 'visible'),
    ),
    this.reconnected,
  );

  constructor() {
    watchNetwork((connected) => this.connected.next(connected));
  }

  /** Call this when a server has answered: some devices take a working network for none. */
  confirm(): void {
    this.connected.next(true);
  }
}

/**
 * Calls `work` whenever the user returns to the page or the device is back online, until the calling
 * component or service is destroyed.
 */
export function whenReturned(work: () => void): void {
  inject(OfflineService).returned.pipe(takeUntilDestroyed()).subscribe(work);
}

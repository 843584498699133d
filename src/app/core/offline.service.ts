import { Service } from '@angular/core';
import { BehaviorSubject, delay, distinctUntilChanged, filter, skip } from 'rxjs';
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

  constructor() {
    watchNetwork((connected) => this.connected.next(connected));
  }
}

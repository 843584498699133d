import { Service } from '@angular/core';
import { BehaviorSubject, distinctUntilChanged } from 'rxjs';
import { watchNetwork } from './device/network';

/** Whether the device has a network. */
@Service()
export class OfflineService {
  private readonly connected = new BehaviorSubject(true);
  readonly networkConnected = this.connected.pipe(distinctUntilChanged());

  constructor() {
    watchNetwork((connected) => this.connected.next(connected));
  }
}

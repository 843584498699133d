import { BehaviorSubject, defer, from, type Observable, of, skip, switchMap, take } from 'rxjs';
import { isNativeApp } from '../core/device/platform';

/** Shortest time between two requests to the server; ms. */
const MIN_INTERVAL_MS = 15_000;
/** Timeout of a request; ms. */
const TIMEOUT_MS = 5000;

/** Watches whether the device has a network and can reach the server. */
export class NetworkWatch {
  private readonly flag = new BehaviorSubject(true);
  readonly connected = this.flag.asObservable();
  private pause: ReturnType<typeof setTimeout> | undefined;
  private readonly socketOpen: Observable<boolean>;
  private readonly address: () => string;

  /** `address` returns the URL of the web server to ask. */
  constructor(socketOpen: Observable<boolean>, address: () => string) {
    this.socketOpen = socketOpen;
    this.address = address;
  }

  get isConnected(): boolean {
    return this.flag.value;
  }

  /** Marks the network as available, which an open socket or an answer proves. */
  confirm(): void {
    this.flag.next(true);
  }

  /** Emits whether the server answers. Asks it only in the phone app, and at most every 15 s. */
  reachServer(force = false): Observable<boolean> {
    if (!isNativeApp()) return of(true);
    return defer(() => {
      const mayAsk = !this.pause || (force && !this.flag.value);
      return mayAsk ? from(this.ask()).pipe(switchMap((answer) => answer)) : this.connected;
    });
  }

  private async ask(): Promise<Observable<boolean>> {
    clearTimeout(this.pause);
    this.pause = setTimeout(() => (this.pause = undefined), MIN_INTERVAL_MS);
    const timeout = new AbortController();
    setTimeout(() => timeout.abort(), TIMEOUT_MS);
    const { signal } = timeout;
    // The app's page may not read the reply of another host, but any reply shows that it is there.
    const request = fetch(this.address(), {
      method: 'HEAD',
      mode: 'no-cors',
      credentials: 'omit',
      signal,
    });
    const reached = await request.then(
      () => true,
      () => false,
    );
    if (reached) this.confirm();
    // Without an answer, the socket decides: if it is open, the server can be reached.
    return reached ? of(true) : this.socketOpen;
  }

  /**
   * Follows the network state that the device reports. Calls `back` each time the network has
   * returned.
   */
  follow(device: Observable<boolean>, back: () => void): void {
    const now = (use: (connected: boolean) => void) => device.pipe(take(1)).subscribe(use);
    now((connected) =>
      this.reachServer()
        .pipe(take(1))
        .subscribe((reached) => this.flag.next(reached && connected)),
    );
    device.pipe(skip(1)).subscribe((connected) => {
      if (connected) {
        this.confirm();
        this.reachServer(true).pipe(take(1)).subscribe(back);
      } else {
        // Phones report a short loss when they switch networks, so look again after a second.
        setTimeout(() => now((still) => this.flag.next(still)), 1000);
      }
    });
  }
}

import { BehaviorSubject, defer, from, type Observable, of, skip, switchMap, take } from 'rxjs';
import { isNativeApp } from '../core/device/platform';

/** Ms between two questions to the server. */
const PAUSE = 15_000;
/** Ms that the server has to answer. */
const PATIENCE = 5000;

/** Whether the device has a network, and whether the server can be reached over it. */
export class NetworkWatch {
  private readonly flag = new BehaviorSubject(true);
  readonly connected = this.flag.asObservable();
  private pause: ReturnType<typeof setTimeout> | undefined;
  private readonly socketOpen: Observable<boolean>;
  private readonly address: () => string;

  /** `address` is the web server that is asked for a sign of life. */
  constructor(socketOpen: Observable<boolean>, address: () => string) {
    this.socketOpen = socketOpen;
    this.address = address;
  }

  get isConnected(): boolean {
    return this.flag.value;
  }

  /** An open socket proves that there is a network. */
  confirm(): void {
    this.flag.next(true);
  }

  /** Whether the server answers; asked in the phone app alone, and at most every 15 s. */
  reachServer(force = false): Observable<boolean> {
    if (!isNativeApp()) return of(true);
    return defer(() => {
      const mayAsk = !this.pause || (force && !this.flag.value);
      return mayAsk ? from(this.ask()).pipe(switchMap((answer) => answer)) : this.connected;
    });
  }

  private async ask(): Promise<Observable<boolean>> {
    clearTimeout(this.pause);
    this.pause = setTimeout(() => (this.pause = undefined), PAUSE);
    const patience = new AbortController();
    setTimeout(() => patience.abort(), PATIENCE);
    const { signal } = patience;
    const request = fetch(this.address(), { method: 'HEAD', credentials: 'omit', signal });
    const reached = await request.then(
      ({ ok }) => ok,
      () => false,
    );
    if (reached) this.confirm();
    // Without an answer the socket decides: an open one proves that the server is there.
    return reached ? of(true) : this.socketOpen;
  }

  /** Follows what the device tells about its network; `back` runs each time it has returned. */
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
        // Phones report a short loss while they change from one network to another.
        setTimeout(() => now((still) => this.flag.next(still)), 1000);
      }
    });
  }
}

import { inject, Service } from '@angular/core';
import {
  BehaviorSubject,
  defer,
  distinctUntilChanged,
  filter,
  map,
  type Observable,
  of,
  Subject,
  type Subscription,
  take,
} from 'rxjs';
import { watchAppState } from '../core/device/app-state';
import { EndPointService } from '../core/end-point.service';
import { OfflineService } from '../core/offline.service';
import { SETTINGS } from '../core/settings';
import { LiveIdentity } from './live-identity';
import { NetworkWatch } from './network-watch';
import { Ping, pingMessage } from './ping';
import { PushConnection } from './push-client';
import { chatPrefix, socketAddress } from './socket-address';

/**
 * "501": the server closed with that status. "noAutoReconnect": closed at a caller's request, who
 * wants it to stay closed.
 */
export type SocketState = 'noWsStart' | 'isOpenWs' | 'noWs' | '501' | 'noAutoReconnect';

export type ReconnectStatus = 'No internet' | 'Reconnected' | 'Waiting' | 'Reconnecting';

/**
 * "closing" and "opening" are the app's own doing. "newUser": the opening is for somebody else than
 * the one before. "opened" comes before anything is sent, "lost" after the connection broke off.
 */
export type ConnectionStep = 'closing' | 'opening' | 'newUser' | 'opened' | 'lost';

/** Holds the socket open: its states, its signs of life, and every reconnect. */
@Service()
export class LiveConnection {
  private readonly identity = inject(LiveIdentity);
  private readonly settings = inject(SETTINGS);
  private readonly endPoint = inject(EndPointService);
  private readonly offline = inject(OfflineService);

  private readonly state = new BehaviorSubject<SocketState>('noWsStart');
  readonly socketConnected = this.state.pipe(distinctUntilChanged());
  private readonly network = new NetworkWatch(
    this.socketConnected.pipe(map((state) => state === 'isOpenWs')),
    () => this.settings[this.identity.baseAppId === 'kestrova' ? 'publicSite' : 'chatWebApp'],
  );
  readonly networkConnected = this.network.connected;
  private readonly steps = new Subject<ConnectionStep>();
  private readonly received = new Subject<string>();
  /** What the server sends, as it came. */
  readonly messages = this.received.asObservable();

  /** While an opening is under way, nothing opens another one by itself. */
  private reConnecting = true;
  private connectionInstance = 0;
  private connection: PushConnection | undefined;
  private lastReconnectionTime = 0;
  private lastUser: number | undefined;
  readonly ping = new Ping();

  get isOpen(): boolean {
    return this.state.value === 'isOpenWs' && this.network.isConnected;
  }

  /** Whether it was closed at a caller's request, who wants it to stay closed. */
  get isUnwanted(): boolean {
    return this.state.value === 'noAutoReconnect';
  }

  /** By which the server knows this connection. */
  get trackingId(): string | undefined {
    return this.connection?.trackingId;
  }

  /** Has a work done at each such step, before the connection goes on. */
  at(step: ConnectionStep, work: () => void): void {
    this.steps.pipe(filter((now) => now === step)).subscribe(work);
  }

  // --- Opening and closing ------------------------------------------------------------------

  /** Opens a new connection for the present identity, or for a scanned code. */
  initSocket(qr?: { qrId: string }): void {
    this.reConnecting = true;
    this.closeConnection();
    this.steps.next('opening');
    this.noticeNewUser();
    this.identity.nameDevice();
    const url = this.address(qr?.qrId);
    this.connectionInstance++;
    this.connection = new PushConnection({
      url,
      contentType: 'application/json',
      reconnectInterval: 5000,
      maxReconnectOnClose: 1,
      timeout: 60_000,
      onOpen: () => this.onOpen(),
      onMessage: (text) => {
        this.state.next('isOpenWs');
        this.received.next(text);
      },
      onClose: (status) => this.onClose(status),
      onError: () => this.setNoWs(),
      onTransportFailure: () => this.setNoWs(),
      onClientTimeout: () => {
        this.reConnecting = false;
        this.setNoWs();
        this.maybeReconnect();
      },
    });
  }

  private noticeNewUser(): void {
    const { userAccountId } = this.identity;
    if (!userAccountId) return;
    if (this.lastUser && this.lastUser !== userAccountId) this.steps.next('newUser');
    this.lastUser = userAccountId;
  }

  private address(qrId?: string): string {
    const { endPoint, settings, connectionInstance: instance } = this;
    const { userAccountId, appId, chatAddress } = this.identity;
    let prefix = chatAddress || chatPrefix(settings.chatServer);
    if (endPoint.isTavrelApp()) prefix = chatPrefix(endPoint.getTavrelHost());
    else if (endPoint.isTestInstanceApp()) prefix = chatPrefix(endPoint.getTestInstanceHost());
    return socketAddress(prefix, { instance, userAccountId, appId, qrId });
  }

  private onOpen(): void {
    this.reConnecting = false;
    this.ping.forget();
    this.lastReconnectionTime = Date.now();
    this.steps.next('opened');
    // First the socket: a waiting check that saw only the network return would open another one.
    this.state.next('isOpenWs');
    this.network.confirm();
  }

  private onClose(status: number): void {
    if (status !== 501) this.setNoWs();
    else if (this.network.isConnected) this.state.next('501');
    this.steps.next('lost');
  }

  closeConnection(noAutoReconnect = false): void {
    this.steps.next('closing');
    this.disconnect();
    this.setNoWs(noAutoReconnect);
  }

  disconnect(): void {
    this.connection?.unsubscribe();
    this.connection = undefined;
  }

  /** Marks the connection closed. */
  setNoWs(noAutoReconnect = false): void {
    if (noAutoReconnect) this.state.next('noAutoReconnect');
    else if (this.state.value === 'isOpenWs') this.state.next('noWs');
  }

  /** Throws when the connection is not open. */
  send(text: string): void {
    if (!this.connection) throw new Error('There is no live connection.');
    this.connection.push(text);
  }

  // --- Signs of life ------------------------------------------------------------------------

  /** Whether the server answers; asked in the phone app alone, and at most every 15 s. */
  reachServer(force = false): Observable<boolean> {
    return this.network.reachServer(force);
  }

  /** Sends a ping; one callback runs when it is answered, the other one when it is not. */
  pingSocket(
    success = () => this.identity.log('The server answers'),
    fail = () => this.identity.log('The server does not answer'),
    userName = '',
    appId = 'corvane',
  ): string | null | undefined {
    const age = Date.now() - this.lastReconnectionTime;
    // So soon after an opening the answer would tell nothing new.
    if (!this.lastReconnectionTime || age < 10_000) return undefined;
    if (!this.connection) return null;
    const { userAccountId, widget } = this.identity;
    const text = pingMessage({ appId, userAccountId, userName, ...widget });
    try {
      this.ping.ask(() => this.send(text), success, fail);
      return 'made push';
    } catch (error) {
      return `error in push: ${error}`;
    }
  }

  // --- Reconnecting -------------------------------------------------------------------------

  maybeReconnect(): void {
    if (!this.network.isConnected || this.state.value === 'isOpenWs' || this.reConnecting) return;
    this.initSocket();
  }

  /** The user's own retry: acts when subscribed, and says what it came to. */
  tryReconnect(): Observable<ReconnectStatus> {
    return defer(() => {
      if (!this.network.isConnected) return of('No internet' as const);
      this.reConnecting = false;
      if (this.state.value === 'isOpenWs') return of('Reconnected' as const);
      if (this.isUnwanted) return of('Waiting' as const);
      this.maybeReconnect();
      return of('Reconnecting' as const);
    });
  }

  /** Closes for a device that is put away, once `answered` emits, and connects when it is back. */
  followDevice(answered: Observable<unknown>): void {
    let isAway = false;
    let closing: Subscription | undefined;
    watchAppState({
      resume: () => {
        isAway = false;
        this.maybeReconnect();
      },
      pause: () => {
        isAway = true;
        closing?.unsubscribe();
        closing = answered.pipe(take(1)).subscribe(() => {
          this.closeConnection();
          if (!isAway) this.maybeReconnect();
        });
      },
    });
    addEventListener('pagehide', () => this.setNoWs());
    document.addEventListener('visibilitychange', () => this.maybeReconnect());
    this.network.follow(this.offline.networkConnected, () => this.maybeReconnect());
  }
}

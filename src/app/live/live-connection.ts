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
 * "501": the server closed the connection with this status. "noAutoReconnect": the app closed it
 * and wants it to stay closed.
 */
export type SocketState = 'noWsStart' | 'isOpenWs' | 'noWs' | '501' | 'noAutoReconnect';

export type ReconnectStatus = 'No internet' | 'Reconnected' | 'Waiting' | 'Reconnecting';

/**
 * "closing" and "opening": the app is about to close or open the connection. "newUser": it opens it
 * for another user than before. "opened": nothing has been sent yet. "lost": the connection broke.
 */
export type ConnectionStep = 'closing' | 'opening' | 'newUser' | 'opened' | 'lost';

/** Manages the socket: its state, pings and reconnects. */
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
  /** Emits the server's messages as plain text. */
  readonly messages = this.received.asObservable();

  /** While this is true, a connection is being opened, and `maybeReconnect` does nothing. */
  private reConnecting = true;
  private connectionInstance = 0;
  private connection: PushConnection | undefined;
  private lastReconnectionTime = 0;
  private lastUser: number | undefined;
  readonly ping = new Ping();

  get isOpen(): boolean {
    return this.state.value === 'isOpenWs' && this.network.isConnected;
  }

  /** Whether the app closed the connection and wants it to stay closed. */
  get isUnwanted(): boolean {
    return this.state.value === 'noAutoReconnect';
  }

  /** Identifies this connection on the server. */
  get trackingId(): string | undefined {
    return this.connection?.trackingId;
  }

  /** Runs a function at each such step, before the connection continues. */
  at(step: ConnectionStep, work: () => void): void {
    this.steps.pipe(filter((now) => now === step)).subscribe(work);
  }

  // --- Opening and closing ------------------------------------------------------------------

  /** Opens a new connection for the current user, or for a scanned QR code. */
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
    // Report the socket first. A waiting check that saw only the network return would open another
    // connection.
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

  /** Marks the connection as closed. */
  setNoWs(noAutoReconnect = false): void {
    if (noAutoReconnect) this.state.next('noAutoReconnect');
    else if (this.state.value === 'isOpenWs') this.state.next('noWs');
  }

  /** Throws if there is no open connection. */
  send(text: string): void {
    if (!this.connection) throw new Error('There is no live connection.');
    this.connection.push(text);
  }

  // --- Checking the connection --------------------------------------------------------------

  /** Emits whether the server answers. Asks it only in the phone app, and at most every 15 s. */
  reachServer(force = false): Observable<boolean> {
    return this.network.reachServer(force);
  }

  /** Sends a ping, then calls `success` or `fail`, depending on whether it is answered. */
  pingSocket(
    success = () => this.identity.log('The server answers'),
    fail = () => this.identity.log('The server does not answer'),
    userName = '',
    appId = 'corvane',
  ): string | null | undefined {
    const age = Date.now() - this.lastReconnectionTime;
    // Soon after connecting, a ping is not needed.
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

  /** Reconnects at the user's request. Starts when subscribed, and emits the result. */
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

  /**
   * Closes the connection when the app goes to the background, as soon as `answered` emits, and
   * reopens it when the app returns.
   */
  followDevice(answered: Observable<unknown>): void {
    let isAway = false;
    let closing: Subscription | undefined;
    const reconnect = () => {
      if (!isAway) this.maybeReconnect();
    };
    watchAppState({
      resume: () => {
        isAway = false;
        reconnect();
      },
      pause: () => {
        isAway = true;
        closing?.unsubscribe();
        closing = answered.pipe(take(1)).subscribe(() => {
          this.closeConnection();
          reconnect();
        });
      },
    });
    addEventListener('pagehide', () => this.setNoWs());
    document.addEventListener('visibilitychange', reconnect);
    this.network.follow(this.offline.networkConnected, reconnect);
  }
}

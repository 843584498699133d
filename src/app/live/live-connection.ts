import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import {
  BehaviorSubject,
  combineLatest,
  defer,
  distinctUntilChanged,
  map,
  type Observable,
  of,
  type Subscription,
  take,
  tap,
} from 'rxjs';
import { watchAppState } from '../core/device/app-state';
import { EndPointService } from '../core/end-point.service';
import { OfflineService } from '../core/offline.service';
import { SETTINGS } from '../core/settings';
import { ToastService } from '../core/toast.service';
import { NetworkWatch } from './network-watch';
import { Ping } from './ping';
import { PushConnection } from './push-client';
import { chatPrefix, socketAddress } from './socket-address';

/** Who opens the connection. */
export interface SocketCredentials {
  userAccountId: number;
  userHash: string;
  lastClubCode: string;
  noPushTokens?: boolean;
}

/**
 * "501": the server closed with that status. "noAutoReconnect": closed at a caller's request, who
 * wants it to stay closed.
 */
export type SocketState = 'noWsStart' | 'isOpenWs' | 'noWs' | '501' | 'noAutoReconnect';

export type ReconnectStatus = 'No internet' | 'Reconnected' | 'Waiting' | 'Reconnecting';

/** The marker by which this app asks for a check: without `strict` the socket then does not count. */
const THIS_APP = 'KESTROVA';

/** What another product's widget adds to the calls; this app sets none. */
type WidgetField = 'activeWidget' | 'apiKey' | 'origin' | 'wak';

/** Ports of the pages that developers serve. */
const DEVELOPMENT_PORTS = ['4200', '9999', '8100', '9966'];

/** Holds the socket open: its states, the checks that callers wait on, and every reconnect. */
export abstract class LiveConnection {
  protected readonly settings = inject(SETTINGS);
  protected readonly toasts = inject(ToastService);
  protected readonly texts = inject(TranslateService);
  private readonly endPoint = inject(EndPointService);
  private readonly offline = inject(OfflineService);

  private readonly state = new BehaviorSubject<SocketState>('noWsStart');
  readonly socketConnected = this.state.pipe(distinctUntilChanged());
  private readonly network = new NetworkWatch(
    this.socketConnected.pipe(map((state) => state === 'isOpenWs')),
    () => this.settings[this.BASE_APP_ID === 'kestrova' ? 'publicSite' : 'chatWebApp'],
  );
  readonly networkConnected = this.network.connected;

  protected APP_ID = 'corvane';
  private BASE_APP_ID = 'corvane';
  protected userAccountId: number | undefined;
  protected userHash: string | undefined;
  protected currentClubCode: string | undefined;
  private localhost: string | undefined;
  /** While an opening is under way, nothing opens another one by itself. */
  private reConnecting = true;
  private connectionInstance = 0;
  private connection: PushConnection | undefined;
  private lastReconnectionTime = 0;
  protected readonly ping = new Ping();
  protected readonly widget: Partial<Record<WidgetField, string>> = {};

  /** A new connection is open; told before anything is sent on it. */
  protected abstract opened(): void;
  protected abstract closed(): void;
  protected abstract received(text: string): void;
  /** The identity of the connection is known, and a new opening begins. */
  protected abstract opening(): void;
  /** Emits when no sent call waits for the server any more. */
  protected abstract readonly allAcknowledged: Observable<unknown>;

  protected get isOpen(): boolean {
    return this.state.value === 'isOpenWs' && this.network.isConnected;
  }

  protected get trackingId(): string | undefined {
    return this.connection?.trackingId;
  }

  // --- Opening and closing ------------------------------------------------------------------

  initSocketWithCredentials(
    { userAccountId, userHash, lastClubCode }: SocketCredentials,
    appId = 'corvane',
    localhost?: string,
    baseAppId = 'corvane',
  ): void {
    this.APP_ID = appId;
    this.BASE_APP_ID = baseAppId;
    this.localhost = localhost;
    this.userAccountId = userAccountId;
    this.userHash = userHash;
    this.currentClubCode = lastClubCode || '';
    this.initSocket();
  }

  initSocketQR(qr: { qrId: string }, appId = 'corvane', baseAppId = 'corvane'): void {
    this.closeConnection();
    this.APP_ID = appId;
    this.BASE_APP_ID = baseAppId;
    this.initSocket(qr);
  }

  initSocketPuppet(
    puppet: { uaId: number; userHash: string; clubCode: string },
    appId = 'corvane',
    baseAppId = 'corvane',
  ): void {
    this.closeConnection();
    this.APP_ID = appId;
    this.BASE_APP_ID = baseAppId;
    this.userAccountId = puppet.uaId;
    this.userHash = puppet.userHash;
    this.currentClubCode = puppet.clubCode;
    this.initSocket();
  }

  initSocket(qr?: { qrId: string }): void {
    this.reConnecting = true;
    this.closeConnection();
    this.opening();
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
        this.received(text);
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

  private address(qrId?: string): string {
    const { endPoint, settings, userAccountId, connectionInstance: instance } = this;
    let prefix = this.localhost || chatPrefix(settings.chatServer);
    if (endPoint.isTavrelApp()) prefix = chatPrefix(endPoint.getTavrelHost());
    else if (endPoint.isTestInstanceApp()) prefix = chatPrefix(endPoint.getTestInstanceHost());
    return socketAddress(prefix, { instance, userAccountId, appId: this.APP_ID, qrId });
  }

  private onOpen(): void {
    this.reConnecting = false;
    this.ping.forget();
    this.lastReconnectionTime = Date.now();
    this.opened();
    // First the socket: a waiting check that saw only the network return would open another one.
    this.state.next('isOpenWs');
    this.network.confirm();
  }

  private onClose(status: number): void {
    if (status !== 501) this.setNoWs();
    else if (this.network.isConnected) this.state.next('501');
    this.closed();
  }

  closeConnection(noAutoReconnect = false): void {
    this.disconnect();
    this.setNoWs(noAutoReconnect);
  }

  disconnect(): void {
    this.connection?.unsubscribe();
    this.connection = undefined;
  }

  /** Marks the connection closed. */
  protected setNoWs(noAutoReconnect = false): void {
    if (noAutoReconnect) this.state.next('noAutoReconnect');
    else if (this.state.value === 'isOpenWs') this.state.next('noWs');
  }

  protected send(text: string): void {
    if (!this.connection) throw new Error('There is no live connection.');
    this.connection.push(text);
  }

  // --- Checks -------------------------------------------------------------------------------

  /**
   * Whether network, server and socket are all up, told again whenever one of them changes; a
   * connection found missing is opened again. With the marker "KESTROVA" and not `strict`, the
   * socket does not count.
   */
  superConnectCheck(
    message?: string,
    header?: string,
    marker?: string,
    strict = false,
  ): Observable<boolean> {
    const socketCounts = marker !== THIS_APP || strict;
    return this.watchAll().pipe(
      map(([network, state, server]) => {
        return network && server && (!socketCounts || state === 'isOpenWs');
      }),
      tap((connected) => {
        if (connected) return;
        this.sayOffline(message, header);
        if (this.state.value !== 'noAutoReconnect') this.maybeReconnect();
      }),
    );
  }

  offlineConnectCheck(
    message?: string,
    header?: string,
    marker?: string,
  ): Observable<'noNet' | 'superConnected' | SocketState> {
    return this.watchAll().pipe(
      map(([network, state, server]) => {
        if (!network) return 'noNet';
        return server && (marker === THIS_APP || state === 'isOpenWs') ? 'superConnected' : state;
      }),
      tap((answer) => answer !== 'superConnected' && this.sayOffline(message, header)),
    );
  }

  private watchAll(): Observable<[boolean, SocketState, boolean]> {
    return combineLatest([this.networkConnected, this.socketConnected, this.reachServer()]);
  }

  private sayOffline(message?: string, header?: string): void {
    if (!message) return;
    const title = header ?? this.texts.instant('socketErrors.defaultOfflineToastHeader');
    void this.toasts.presentToast(message, title);
  }

  /** Whether the server answers; asked in the phone app alone, and at most every 15 s. */
  reachServer(force = false): Observable<boolean> {
    return this.network.reachServer(force);
  }

  /** Sends a ping; one callback runs when it is answered, the other one when it is not. */
  protected pingSocket(
    success = () => this.log('The server answers'),
    fail = () => this.log('The server does not answer'),
    userName = '',
    appId = 'corvane',
  ): string | null | undefined {
    const age = Date.now() - this.lastReconnectionTime;
    // So soon after an opening the answer would tell nothing new.
    if (!this.lastReconnectionTime || age < 10_000) return undefined;
    if (!this.connection) return null;
    const ping = {
      author: 'Kestrova',
      message: 'Pinging server',
      room: '--',
      appId,
      userAccountId: this.userAccountId,
      admin: false,
      userName,
      currentSportCode: -1,
      payload: '',
      ping: true,
      ...(this.widget.activeWidget && { activeWidget: this.widget.activeWidget }),
    };
    try {
      this.ping.ask(() => this.send(JSON.stringify(ping)), success, fail);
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
      if (this.state.value === 'noAutoReconnect') return of('Waiting' as const);
      this.maybeReconnect();
      return of('Reconnecting' as const);
    });
  }

  protected followDevice(): void {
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
        closing = this.allAcknowledged.pipe(take(1)).subscribe(() => {
          this.closeConnection();
          if (!isAway) this.maybeReconnect();
        });
      },
    });
    addEventListener('pagehide', () => this.setNoWs());
    document.addEventListener('visibilitychange', () => this.maybeReconnect());
    this.network.follow(this.offline.networkConnected, () => this.maybeReconnect());
  }

  /** Whether the signed-in account is one whose connection is being looked into. */
  protected get debugs(): boolean {
    return this.settings.debugAccounts.includes(String(this.userAccountId));
  }

  protected log(...details: unknown[]): void {
    if (this.debugs || DEVELOPMENT_PORTS.includes(location.port)) console.log('WS:', ...details);
  }
}

import { Service } from '@angular/core';
import { BehaviorSubject, NEVER, type Observable, of } from 'rxjs';
import type { SocketData, WsSendData } from './socket-data';

export type { SocketData, WsSendData } from './socket-data';

/** Who opens the connection. */
export interface SocketCredentials {
  userAccountId: number;
  userHash: string;
  lastClubCode: string;
  noPushTokens?: boolean;
}

export type SocketState = 'noWsStart' | 'isOpenWs' | 'noWs' | '501' | 'noAutoReconnect';

export type ReconnectStatus = 'No internet' | 'Reconnected' | 'Waiting' | 'Reconnecting';

/** The one live connection of the app. */
@Service()
export class WebsocketService {
  private readonly records = new BehaviorSubject<SocketData>({});
  readonly socketData = this.records.asObservable();
  readonly socketConnected: Observable<SocketState> = of('noWsStart');
  readonly networkConnected: Observable<boolean> = of(true);
  readonly queueLength: Observable<number> = of(0);

  initSocketWithCredentials(
    _credentials: SocketCredentials,
    _appId = 'corvane',
    _localhost?: string,
    _baseAppId = 'corvane',
  ): void {}

  closeConnection(_noAutoReconnect = false): void {}

  maybeReconnect(): void {}

  /** Acts when subscribed. */
  tryReconnect(): Observable<ReconnectStatus> {
    return of('Waiting');
  }

  superConnectCheck(
    _message?: string,
    _header?: string,
    _marker?: string,
    _strict?: boolean,
  ): Observable<boolean> {
    return of(true);
  }

  /** Queues a call; its reply comes on `socketData`. */
  push(_call: WsSendData): void {}

  getCleanFirst_R(_method: string, _uuid?: string): Observable<SocketData> {
    return NEVER;
  }

  getCleanFirst_B(_method: string): Observable<SocketData> {
    return NEVER;
  }

  /** For every message: the message when it is a reply of the method, else absent. */
  getR(_method: string): Observable<SocketData | undefined> {
    return of(undefined);
  }

  /** What a message holds for one method; absent when it belongs to another. */
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each method has its own payload
  getMyData(_method: string, _record: SocketData, _broadcast = false): any {}

  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  getData(_method: string, _broadcast = false): Observable<any> {
    return NEVER;
  }
}

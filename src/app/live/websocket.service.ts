import { Service } from '@angular/core';
import { BehaviorSubject, type Observable, of } from 'rxjs';

/** Who opens the connection. */
export interface SocketCredentials {
  userAccountId: number;
  userHash: string;
  lastClubCode: string;
  noPushTokens?: boolean;
}

/** A call over the live connection: its method and that method's own fields. */
export interface WsSendData {
  method: string;
  metadata?: { uuid?: string; [field: string]: unknown };
  [field: string]: unknown;
}

/** A message of the live connection as its listeners get it; empty at first. */
export interface SocketData {
  method?: string;
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each method has its own payload
  data?: any;
  userAccountId?: number;
  clubCode?: string;
  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  broadcastData?: any;
  responseType?: string;
  responseMessage?: string;
  metadata?: { uuid?: string };
}

/** The one live connection of the app. */
@Service()
export class WebsocketService {
  private readonly records = new BehaviorSubject<SocketData>({});
  readonly socketData = this.records.asObservable();

  initSocketWithCredentials(
    _credentials: SocketCredentials,
    _appId = 'corvane',
    _localhost?: string,
    _baseAppId = 'corvane',
  ): void {}

  push(_call: WsSendData): void {}

  superConnectCheck(
    _message?: string,
    _header?: string,
    _marker?: string,
    _strict?: boolean,
  ): Observable<boolean> {
    return of(true);
  }
}

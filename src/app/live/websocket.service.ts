import { inject, Service } from '@angular/core';
import { filter, type Observable } from 'rxjs';
import { CallSender } from './call-sender';
import { LiveCalls, LOGOUT_CLUB } from './live-calls';
import { LiveChecks } from './live-checks';
import { LiveConnection } from './live-connection';
import { LiveIdentity } from './live-identity';
import { LiveInbox } from './live-inbox';
import { LiveRecords } from './live-records';

export type { ReconnectStatus, SocketState } from './live-connection';
export type { SocketData, WsSendData } from './socket-data';

/** The user for whom the connection is opened. */
export interface SocketCredentials {
  userAccountId: number;
  userHash: string;
  lastClubCode: string;
  noPushTokens?: boolean;
}

/**
 * The app's only live connection, as the sections use it: `push` sends calls, and `socketData`
 * emits replies and broadcasts. The work is done by the services it injects.
 */
@Service()
export class WebsocketService {
  private readonly identity = inject(LiveIdentity);
  private readonly connection = inject(LiveConnection);
  private readonly checks = inject(LiveChecks);
  private readonly calls = inject(LiveCalls);
  private readonly records = inject(LiveRecords);
  private readonly sender = inject(CallSender);

  readonly socketConnected = this.connection.socketConnected;
  readonly networkConnected = this.connection.networkConnected;
  readonly initSocket = this.connection.initSocket.bind(this.connection);
  readonly closeConnection = this.connection.closeConnection.bind(this.connection);
  readonly disconnect = this.connection.disconnect.bind(this.connection);
  readonly reachServer = this.connection.reachServer.bind(this.connection);
  readonly maybeReconnect = this.connection.maybeReconnect.bind(this.connection);
  readonly tryReconnect = this.connection.tryReconnect.bind(this.connection);
  readonly superConnectCheck = this.checks.superConnectCheck.bind(this.checks);
  readonly offlineConnectCheck = this.checks.offlineConnectCheck.bind(this.checks);

  readonly push = this.calls.push.bind(this.calls);
  readonly queueLength = this.calls.queueLength;
  readonly qetActiveSocket = this.calls.qetActiveSocket.bind(this.calls);
  readonly clearQueue = this.calls.clearQueue.bind(this.calls);
  readonly formPost = this.sender.formPost.bind(this.sender);

  readonly socketData = this.records.socketData;
  readonly getCleanFirst_R = this.records.getCleanFirst_R.bind(this.records);
  readonly getCleanFirst_B = this.records.getCleanFirst_B.bind(this.records);
  readonly getR = this.records.getR.bind(this.records);
  readonly getMyData = this.records.getMyData.bind(this.records);
  readonly getData = this.records.getData.bind(this.records);

  constructor() {
    inject(LiveInbox);
    this.connection.followDevice(this.calls.ackerTracker.pipe(filter((list) => !list.length)));
  }

  initSocketWithCredentials(
    { userAccountId, userHash, lastClubCode }: SocketCredentials,
    appId = 'corvane',
    chatAddress?: string,
    baseAppId = 'corvane',
  ): void {
    const clubCode = lastClubCode || '';
    const whose = { userAccountId, userHash, clubCode, appId, baseAppId, chatAddress };
    this.identity.become(whose);
    this.initSocket();
  }

  initSocketQR(qr: { qrId: string }, appId = 'corvane', baseAppId = 'corvane'): void {
    this.closeConnection();
    this.identity.become({ appId, baseAppId });
    this.initSocket(qr);
  }

  initSocketPuppet(
    { uaId, userHash, clubCode }: { uaId: number; userHash: string; clubCode: string },
    appId = 'corvane',
    baseAppId = 'corvane',
  ): void {
    this.closeConnection();
    this.identity.become({ userAccountId: uaId, userHash, clubCode, appId, baseAppId });
    this.initSocket();
  }

  setCurrentClubCode(clubCode: string): void {
    this.identity.clubCode = clubCode;
    this.calls.run();
  }

  setActiveWidget(value: string): void {
    this.identity.widget.activeWidget = value;
  }
  setApiKey(value: string): void {
    this.identity.widget.apiKey = value;
  }
  setOrigin(value: string): void {
    this.identity.widget.origin = value;
  }
  setWak(value: string): void {
    this.identity.widget.wak = value;
  }

  getQueueLength(): Observable<number> {
    return this.queueLength;
  }

  getLogoutClub(): { club: string; addressBookId: number } {
    return { club: LOGOUT_CLUB, addressBookId: -1 };
  }
}

import { inject, Service } from '@angular/core';
import {
  BehaviorSubject,
  distinctUntilChanged,
  filter,
  from,
  map,
  type Observable,
  take,
} from 'rxjs';
import { ConflictWithRecoveryService } from '../core/conflict-with-recovery.service';
import { DeviceInfoService } from '../core/device/device-info.service';
import { isAndroidApp, isIosApp } from '../core/device/platform';
import { newUuid } from '../core/uuid';
import * as calls from './call-queue';
import { DeviceUse } from './device-use';
import { deviceIdFor, fillEnvelope, type Sender, SOCKET_LIMIT } from './envelope';
import {
  errorKind,
  type IncomingMessage,
  isCloser,
  isPing,
  readFrame,
  toSocketData,
} from './incoming';
import { LiveRecords } from './live-records';
import { OfflineStoreService } from './offline-store/offline-store.service';
import type { WsSendData } from './socket-data';

export type { ReconnectStatus, SocketCredentials, SocketState } from './live-connection';
export type { SocketData, WsSendData } from './socket-data';

/** Calls that make no sense before somebody is known. */
const NEED_AN_ACCOUNT = ['recordAction', 'getUserActions'];
const LOGOUT_CLUB = 'logoutClub';

/**
 * The one live connection of the app. Every call waits in a queue until network, server and socket
 * are up, and stays there until it is answered; replies and broadcasts come on `socketData`.
 */
@Service()
export class WebsocketService extends LiveRecords {
  private readonly conflicts = inject(ConflictWithRecoveryService);
  private readonly offlineStore = inject(OfflineStoreService);
  private readonly deviceUse = new DeviceUse();
  private readonly waiting = new BehaviorSubject<calls.CallQueue>([]);
  readonly queueLength = this.waiting.pipe(
    map(({ length }) => length),
    distinctUntilChanged(),
  );
  private readonly sent = new BehaviorSubject<readonly calls.SentCall[]>([]);
  /** The sent calls that the server has not answered one by one yet. */
  readonly ackerTracker = this.sent.pipe(distinctUntilChanged((a, b) => a.length === b.length));
  protected override readonly allAcknowledged = this.sent.pipe(filter((list) => !list.length));
  /** Methods under way whose callers want no duplicates. */
  private methodNamesQueue: string[] = [];
  private stuckTimer: ReturnType<typeof setTimeout> | undefined;

  /** Whose calls are in the queue. */
  private caller: number | undefined;
  private deviceUuid: string | undefined;
  private appVersion: string | undefined;

  private get queue(): calls.CallQueue {
    return this.waiting.value;
  }
  private set queue(queue: calls.CallQueue) {
    this.waiting.next(queue);
  }

  constructor() {
    super();
    this.socketConnected.pipe(filter((state) => state === 'isOpenWs')).subscribe(() => this.run());
    this.followDevice();
    void inject(DeviceInfoService)
      .getAppInfo()
      .then((app) => (this.appVersion = app?.version));
    this.readDeviceUse();
    this.deviceUse.changes.subscribe((use) => this.debugs && console.log('WS:', use));
  }

  /** For an account that is being looked into, the phone is read more often. */
  private readDeviceUse(): void {
    void this.deviceUse.read(this.debugs ? 500 : undefined);
  }

  // --- What the connection tells ------------------------------------------------------------

  protected override opening(): void {
    clearTimeout(this.stuckTimer);
    if (!this.userAccountId) return;
    if (this.caller && this.caller !== this.userAccountId) this.forgetCaller();
    this.caller = this.userAccountId;
    try {
      this.deviceUuid = deviceIdFor(this.userAccountId);
    } catch (error) {
      this.log('The device id is not kept', error);
    }
  }

  /** What one user asked for is neither sent nor answered under the name of the next. */
  private forgetCaller(): void {
    this.queue = [];
    this.sent.next([]);
    this.records.next({});
  }

  protected override opened(): void {
    this.queue = calls.dropNoDuplicates(calls.takeBackLost(this.queue, this.sent.value));
  }

  protected override closed(): void {
    this.queue = calls.dropNoDuplicates(this.queue);
  }

  override closeConnection(noAutoReconnect = false): void {
    this.methodNamesQueue = [];
    super.closeConnection(noAutoReconnect);
  }

  // --- The queue ----------------------------------------------------------------------------

  /** Queues a call; its reply comes on `socketData`. */
  push(call: WsSendData): void {
    const nobody = !this.userAccountId || this.userAccountId === -1;
    const noClub = !call.club && this.currentClubCode === undefined;
    if (NEED_AN_ACCOUNT.includes(call.method) && (nobody || noClub)) {
      console.warn('Nobody is signed in for', call.method);
      return;
    }
    call.club ||= this.currentClubCode;
    if (calls.mayJoin(this.queue, call)) {
      (call.metadata ??= {}).uuid ||= newUuid();
      this.queue = calls.join(this.queue, call, Date.now());
    }
    this.run();
  }

  /** Does one pass of the queue as soon as network, server and socket are up. */
  private run(): void {
    // Nobody needs a connection, and a phone app that was put away is to stay without one.
    if (!calls.hasOpen(this.queue)) {
      this.queue = [];
      return;
    }
    this.superConnectCheck()
      .pipe(filter(Boolean), take(1))
      .subscribe(() => this.popQueue());
  }

  private popQueue(forced = false): void {
    this.queue = calls.dropDuplicates(this.queue, this.methodNamesQueue, this.currentClubCode);
    clearTimeout(this.stuckTimer);
    if (!forced && this.checkSocketTimeout()) return;
    this.stuckTimer = setTimeout(() => this.checkSocketTimeout(true), calls.STUCK_AFTER);
    if (this.isOpen) {
      const pass = calls.sendFree(this.queue, Date.now());
      this.queue = pass.queue;
      for (const entry of pass.sending) this.pushQueue(entry);
    }
  }

  private pushQueue(entry: calls.WsQueueEntry): void {
    const call = entry.wsSendData;
    const { method, queueData } = call;
    const now = Date.now();
    fillEnvelope(call, this.sender());
    const uuid = call.metadata?.uuid;
    if (call.club === LOGOUT_CLUB && method !== 'initUser') {
      this.queue = calls.finish(this.queue, uuid, now);
      return;
    }
    if (queueData?.noDuplicates) this.methodNamesQueue.push(method);
    try {
      const text = JSON.stringify(call);
      if (text.length > SOCKET_LIMIT) this.sendByHttp(call);
      else this.send(text);
    } catch (error) {
      this.log('Could not send', method, error);
      this.queue = calls.takeBack(this.queue, uuid);
      this.forget(method);
      this.maybeReconnect();
      return;
    }
    if (method === 'pushLog') {
      this.queue = calls.finish(this.queue, uuid, now);
      this.forget(method);
    } else {
      this.sent.next([...this.sent.value, entry]);
    }
  }

  private sender(): Sender {
    return {
      clubCode: this.currentClubCode,
      userAccountId: this.userAccountId,
      userHash: this.userHash,
      appId: this.APP_ID,
      deviceUuid: this.deviceUuid,
      isPlatform: isIosApp() ? 'isIosApp' : isAndroidApp() ? 'isAndroidApp' : 'web',
      appVersion: this.appVersion,
      ...this.deviceUse.megabytes,
      ...this.widget,
    };
  }

  private forget(method: string): void {
    this.methodNamesQueue = this.methodNamesQueue.filter((name) => name !== method);
  }

  /** For calls too long for the socket; the answer comes over the socket all the same. */
  private sendByHttp(call: WsSendData): void {
    const envelope = this.trackingId ? { ...call, uuid: this.trackingId } : call;
    const body = `requestData=${encodeURIComponent(JSON.stringify(envelope))}&dec=none`;
    this.formPost('/corvane/Websocket/Ajax.do', body, false).subscribe({
      next: (reply) => reply.trim() !== 'success' && this.log('Not taken:', call.method),
      error: (error) => this.log('Could not post', call.method, error),
    });
  }

  /** Posts a form to the chat product, or to a complete address; the reply is its text. */
  formPost(
    path: string,
    body: string,
    withCredentials = true,
    headers: Record<string, string> = {},
  ): Observable<string> {
    const address = path.includes('http') ? path : this.settings.chatProduct + path;
    const request = fetch(address, {
      method: 'POST',
      body,
      credentials: withCredentials ? 'include' : 'omit',
      headers: { 'Content-Type': 'application/x-www-form-urlencoded', ...headers },
    });
    return from(request.then((reply) => reply.text()));
  }

  /** Looks for calls without an answer and asks the server for a sign of life; true if any. */
  private checkSocketTimeout(fromTimer = false): boolean {
    const checkedAt = Date.now();
    const queue = calls.takeBackStuck(this.queue, checkedAt);
    if (!queue) return false;
    this.queue = queue;
    const alive = () => {
      if (fromTimer) {
        const now = Date.now();
        this.queue = calls.giveUpStale(this.queue, checkedAt, now);
        this.sent.next(calls.giveUpStale(this.sent.value, checkedAt, now));
      }
      this.popQueue(true);
    };
    const dead = () => {
      void this.toasts.presentToast('Reconnecting');
      this.methodNamesQueue = [];
      this.setNoWs();
      clearTimeout(this.stuckTimer);
      this.maybeReconnect();
    };
    this.pingSocket(alive, dead);
    return true;
  }

  clearQueue(): void {
    this.queue = [];
    this.methodNamesQueue = [];
    void this.offlineStore.forgetCalls();
  }

  getQueueLength(): Observable<number> {
    return this.queueLength;
  }

  qetActiveSocket(method: string): calls.WsQueueEntry[] {
    return this.queue.filter(
      ({ wsSendData, complete }) => wsSendData.method === method && complete === -1,
    );
  }

  getLogoutClub(): { club: string; addressBookId: number } {
    return { club: LOGOUT_CLUB, addressBookId: -1 };
  }

  setCurrentClubCode(clubCode: string): void {
    this.currentClubCode = clubCode;
    this.run();
  }

  setActiveWidget(value: string): void {
    this.widget.activeWidget = value;
  }
  setApiKey(value: string): void {
    this.widget.apiKey = value;
  }
  setOrigin(value: string): void {
    this.widget.origin = value;
  }
  setWak(value: string): void {
    this.widget.wak = value;
  }

  // --- Incoming messages --------------------------------------------------------------------

  protected override received(text: string): void {
    const { message, conflict } = readFrame(text);
    if (conflict) this.conflicts.wsReport({ responseBody: text }, conflict === 'silent');
    if (!message) return;
    if (message.responseType === 'error') {
      message.metadata ??= calls.oldestUnderWay(this.sent.value, message.method)?.metadata;
    }
    const uuid = message.metadata?.uuid;
    if (uuid) {
      const open = this.sent.value.filter((call) => call.wsSendData.metadata?.uuid !== uuid);
      this.sent.next(open);
    }
    if (isPing(message)) this.pingAnswered(message);
    else if (isCloser(message)) this.initSocket();
    else if (message.method) this.take(message, message.method);
  }

  /** A type such as "PingAll" is no answer to a ping of this client. */
  private pingAnswered({ type, message }: IncomingMessage): void {
    this.log('Ping answered', message);
    if (type === 'Ping') this.ping.answered();
  }

  private take(message: IncomingMessage, method: string): void {
    this.forget(method.replace('r_', ''));
    if (!this.report(message)) return;
    const record = toSocketData(message, {
      userAccountId: this.userAccountId,
      clubCode: this.currentClubCode,
    });
    if (!this.isRightClub(record)) return this.callAgain(method.replace(/^[rb]_/, ''));
    this.records.next(record);
    this.readDeviceUse();
    this.queue = calls.answer(this.queue, { method, uuid: message.metadata?.uuid }, Date.now());
    this.run();
  }

  /** Tells of a failed call; false when nobody else is to hear of it. */
  private report(message: IncomingMessage): boolean {
    const kind = errorKind(message);
    if (kind === 'unsentMessage') {
      const [title, text] = ['chat.cantSendTitle', 'chat.cantSendMessage'].map((key) =>
        this.texts.instant(key),
      );
      void this.toasts.presentToastWithOptions(text, title);
      return false;
    }
    if (kind === 'intent') {
      void this.toasts.presentToast(`SocketError of ${message.responseMessage}`);
    } else if (kind) {
      this.log('The live server reports an error', message.method, message.responseMessage);
    }
    return true;
  }

  /** The answer was for the club that was left: the calls go again for the present one. */
  private callAgain(method: string): void {
    const open = this.qetActiveSocket(method);
    for (const { wsSendData } of open) {
      this.queue = calls.finish(this.queue, wsSendData.metadata?.uuid, Date.now());
    }
    for (const { wsSendData } of open) this.push({ ...wsSendData, club: this.currentClubCode });
  }
}

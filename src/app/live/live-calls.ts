import { inject, Service } from '@angular/core';
import { BehaviorSubject, distinctUntilChanged, filter, map, take } from 'rxjs';
import { ToastService } from '../core/toast.service';
import { newUuid } from '../core/uuid';
import * as calls from './call-queue';
import { CallSender } from './call-sender';
import type { IncomingMessage } from './incoming';
import { LiveChecks } from './live-checks';
import { LiveConnection } from './live-connection';
import { LiveIdentity } from './live-identity';
import { OfflineStoreService } from './offline-store/offline-store.service';
import type { WsSendData } from './socket-data';

/** Methods that are refused while nobody is signed in. */
const NEED_AN_ACCOUNT = ['recordAction', 'getUserActions'];
/** Club code while a user is signing out. */
export const LOGOUT_CLUB = 'logoutClub';

/**
 * The queue of the app's calls. They wait here until network, server and socket are available, and
 * stay until they are answered.
 */
@Service()
export class LiveCalls {
  private readonly connection = inject(LiveConnection);
  private readonly checks = inject(LiveChecks);
  private readonly identity = inject(LiveIdentity);
  private readonly sender = inject(CallSender);
  private readonly toasts = inject(ToastService);
  private readonly offlineStore = inject(OfflineStoreService);
  private readonly waiting = new BehaviorSubject<calls.CallQueue>([]);
  readonly queueLength = this.waiting.pipe(
    map(({ length }) => length),
    distinctUntilChanged(),
  );
  private readonly sent = new BehaviorSubject<readonly calls.SentCall[]>([]);
  /** Sent calls that the server hasn't answered by their uuid yet. */
  readonly ackerTracker = this.sent.pipe(distinctUntilChanged((a, b) => a.length === b.length));
  /** Pending methods whose callers don't want duplicates. */
  private methodNamesQueue: string[] = [];
  private stuckTimer: ReturnType<typeof setTimeout> | undefined;

  private get queue(): calls.CallQueue {
    return this.waiting.value;
  }
  private set queue(queue: calls.CallQueue) {
    this.waiting.next(queue);
  }

  constructor() {
    const { connection } = this;
    connection.at('closing', () => (this.methodNamesQueue = []));
    connection.at('opening', () => clearTimeout(this.stuckTimer));
    // One user's calls must not be sent for the next user.
    connection.at('newUser', () => {
      this.queue = [];
      this.sent.next([]);
    });
    connection.at('opened', () => {
      this.queue = calls.dropNoDuplicates(calls.takeBackLost(this.queue, this.sent.value));
    });
    connection.at('lost', () => (this.queue = calls.dropNoDuplicates(this.queue)));
    connection.socketConnected
      .pipe(filter((state) => state === 'isOpenWs'))
      .subscribe(() => this.run());
  }

  // --- Waiting ------------------------------------------------------------------------------

  /** Adds a call to the queue. Its reply arrives on `LiveRecords.socketData`. */
  push(call: WsSendData): void {
    const { userAccountId, clubCode } = this.identity;
    const nobody = !userAccountId || userAccountId === -1;
    const noClub = !call.club && clubCode === undefined;
    if (NEED_AN_ACCOUNT.includes(call.method) && (nobody || noClub)) {
      console.warn('Nobody is signed in for', call.method);
      return;
    }
    call.club ||= clubCode;
    if (calls.mayJoin(this.queue, call)) {
      (call.metadata ??= {}).uuid ||= newUuid();
      this.queue = calls.join(this.queue, call, Date.now());
    }
    this.run();
  }

  /** Sends the waiting calls as soon as network, server and socket are available. */
  run(): void {
    // Don't connect without a reason: a phone app in the background must stay disconnected.
    if (!calls.hasOpen(this.queue)) {
      this.queue = [];
      return;
    }
    this.checks
      .superConnectCheck()
      .pipe(filter(Boolean), take(1))
      .subscribe(() => this.popQueue());
  }

  qetActiveSocket(method: string): calls.WsQueueEntry[] {
    return this.queue.filter(
      ({ wsSendData, complete }) => wsSendData.method === method && complete === -1,
    );
  }

  clearQueue(): void {
    this.queue = [];
    this.methodNamesQueue = [];
    void this.offlineStore.forgetCalls();
  }

  // --- Sending ------------------------------------------------------------------------------

  private popQueue(forced = false): void {
    this.queue = calls.dropDuplicates(this.queue, this.methodNamesQueue, this.identity.clubCode);
    clearTimeout(this.stuckTimer);
    if (!forced && this.checkSocketTimeout()) return;
    this.stuckTimer = setTimeout(() => this.checkSocketTimeout(true), calls.STUCK_AFTER);
    if (this.connection.isOpen) {
      const pass = calls.sendFree(this.queue, Date.now());
      this.queue = pass.queue;
      for (const entry of pass.sending) this.pushQueue(entry);
    }
  }

  private pushQueue(entry: calls.WsQueueEntry): void {
    const call = entry.wsSendData;
    const { method, queueData } = call;
    const now = Date.now();
    this.sender.fill(call);
    const uuid = call.metadata?.uuid;
    if (call.club === LOGOUT_CLUB && method !== 'initUser') {
      this.queue = calls.finish(this.queue, uuid, now);
      return;
    }
    if (queueData?.noDuplicates) this.methodNamesQueue.push(method);
    try {
      this.sender.send(call);
    } catch (error) {
      this.identity.log('Could not send', method, error);
      this.queue = calls.takeBack(this.queue, uuid);
      this.forget(method);
      this.connection.maybeReconnect();
      return;
    }
    if (method === 'pushLog') {
      this.queue = calls.finish(this.queue, uuid, now);
      this.forget(method);
    } else {
      this.sent.next([...this.sent.value, entry]);
    }
  }

  private forget(method: string): void {
    this.methodNamesQueue = this.methodNamesQueue.filter((name) => name !== method);
  }

  /** Puts back stuck calls and pings the server. Returns whether there were any. */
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
      this.connection.setNoWs();
      clearTimeout(this.stuckTimer);
      this.connection.maybeReconnect();
    };
    this.connection.pingSocket(alive, dead);
    return true;
  }

  // --- Answers ------------------------------------------------------------------------------

  /**
   * Removes the sent call that a message answers. An error that names no call is assigned to the
   * oldest one of its method.
   */
  acknowledge(message: IncomingMessage): void {
    if (message.responseType === 'error') {
      message.metadata ??= calls.oldestUnderWay(this.sent.value, message.method)?.metadata;
    }
    const uuid = message.metadata?.uuid;
    if (!uuid) return;
    this.sent.next(this.sent.value.filter((call) => call.wsSendData.metadata?.uuid !== uuid));
  }

  /** Marks a method as no longer pending, whatever the reply says. */
  replied(reply: string): void {
    this.forget(reply.replace('r_', ''));
  }

  /** Completes the calls that a reply answers, and sends the next ones. */
  answer(method: string, uuid: string | undefined): void {
    this.sender.readDeviceUse();
    this.queue = calls.answer(this.queue, { method, uuid }, Date.now());
    this.run();
  }

  /** Repeats a method's calls for the current club, because the reply was for the previous one. */
  callAgain(method: string): void {
    const open = this.qetActiveSocket(method);
    for (const { wsSendData } of open) {
      this.queue = calls.finish(this.queue, wsSendData.metadata?.uuid, Date.now());
    }
    for (const { wsSendData } of open) this.push({ ...wsSendData, club: this.identity.clubCode });
  }
}

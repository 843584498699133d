import { inject, Service } from '@angular/core';
import { BehaviorSubject, filter, firstValueFrom, map, type Observable, of, take } from 'rxjs';
import { AnalyticsService } from '../core/analytics.service';
import { newUuid } from '../core/uuid';
import type { SocketData, WsSendData } from '../live/socket-data';
import { SocketSubjectMap } from '../live/socket-subject-map';
import { WebsocketService } from '../live/websocket.service';
import { WsMethod } from '../live/ws-method';
import { UserAccountService } from './user-account.service';

/** An action of the user: how often it was recorded, and when last (epoch ms). */
export interface UserActionEntry {
  action: { count: number };
  latestDate: number;
}

export type ActionMap = Record<string, UserActionEntry>;

/** Fields of a "getUserActions" call for something other than the user's own actions. */
export type ActionRequest = Record<string, unknown>;

/** How long (ms) all callers share one load of the actions. */
const SHARED_FOR_MS = 3000;

/** Knows what the user has done at least once, on any device. Prompts and tips depend on it. */
@Service()
export class UserActionService {
  private readonly socket = inject(WebsocketService);
  private readonly account = inject(UserAccountService);
  private readonly analytics = inject(AnalyticsService);
  private readonly shared = inject(SocketSubjectMap).getSubject<ActionMap>(
    WsMethod.getUserActions,
    123,
  );
  private readonly ready = new BehaviorSubject<ActionMap | undefined>(undefined);
  /** The user's actions; undefined until they are loaded. */
  readonly userActionsReady = this.ready.asObservable();

  /** Emits the action: undefined until it is loaded, `false` if the user hasn't done it yet. */
  hasAction(name: string): Observable<UserActionEntry | false | undefined> {
    this.fetchActions();
    return this.ready.pipe(
      map((actions) => actions && (Object.hasOwn(actions, name) ? actions[name] : false)),
    );
  }

  getActions(): Observable<ActionMap | undefined> {
    this.fetchActions();
    return this.userActionsReady;
  }

  /** Records an action. There is no need to wait: the returned stream only emits undefined. */
  recordUserAction(name: string): Observable<undefined> {
    this.analytics.logEvent(name);
    const uuid = newUuid();
    this.replyOf(WsMethod.recordAction, uuid).subscribe(({ responseType, data }) => {
      if (responseType !== 'success') return;
      const actions = this.ready.value;
      if (!actions) this.getActions();
      else this.ready.next(Object.assign(actions, { [name]: data.userAction }));
    });
    const metadata = { uuid };
    this.socket.push({
      method: WsMethod.recordAction,
      appId: 'kestrova',
      category: name,
      metadata,
    });
    return of(undefined);
  }

  /**
   * Records an action only if the user has never done it before. Resolves to whether this was the
   * first time; there is no need to wait for it.
   */
  async recordOnce(name: string): Promise<boolean> {
    const known = this.hasAction(name).pipe(filter((entry) => entry !== undefined));
    if (await firstValueFrom(known)) return false;
    this.recordUserAction(name);
    return true;
  }

  fetchActions(_extra?: ActionRequest): Observable<ActionMap | false | undefined> {
    return this.ready.value ? this.userActionsReady : this.apiFetchActions();
  }

  /** Loads the user's actions. With `extra`, makes a separate request that isn't shared. */
  apiFetchActions(extra?: ActionRequest): Observable<ActionMap | false | undefined> {
    const { shared } = this;
    const now = Date.now();
    if (!extra) {
      if (now - shared.lastStart < SHARED_FOR_MS) return shared.socketBehaviourSubject;
      shared.socketBehaviourSubject.next(undefined);
      shared.lastStart = now;
    }
    const answer = new BehaviorSubject<ActionMap | false | undefined>(undefined);
    this.replyOf(WsMethod.getUserActions).subscribe(({ responseType, data }) => {
      if (responseType === 'error') return answer.next(false);
      const actions: ActionMap = { ...data.userActionMap };
      if (extra) return answer.next(actions);
      this.ready.next(actions);
      shared.socketBehaviourSubject.next(actions);
    });
    const userAccountId = this.account.currentUser().user?.userAccountId;
    const call: WsSendData = {
      method: WsMethod.getUserActions,
      appId: 'kestrova',
      ...(extra ?? { userAccountId, club: '' }),
    };
    this.socket
      .superConnectCheck(undefined, undefined, 'KESTROVA', true)
      .pipe(filter(Boolean), take(1))
      .subscribe(() => this.socket.push(call));
    return answer.asObservable();
  }

  private replyOf(method: string, uuid?: string): Observable<SocketData> {
    return this.socket.getCleanFirst_R(method, uuid).pipe(
      filter(({ responseType }) => responseType === 'success' || responseType === 'error'),
      take(1),
    );
  }
}

import { inject, Service } from '@angular/core';
import { BehaviorSubject, type Observable, Subject } from 'rxjs';
import { type LoginRecord, StorageService } from '../storage.service';

export interface AutoLoginTrigger {
  /** A sign-in without the user's help is needed. */
  trigger: boolean;
  /** The server requires the user to enter the password again. */
  requirePassword: boolean;
  /** The remembered login, if it is a social one. */
  isSocial?: LoginRecord;
}

const NOT_TRIGGERED: AutoLoginTrigger = { trigger: false, requirePassword: false };

/** Lets requests that lost the session ask the sign-in services for a new one. */
@Service()
export class HttpQueueService {
  private readonly storage = inject(StorageService);
  private readonly autoLogin = new BehaviorSubject(NOT_TRIGGERED);
  private readonly abandoned = new Subject<void>();
  private readonly asking = new BehaviorSubject(false);
  private isStarting = false;
  private closed = false;
  /**
   * Emits when a new sign-in was given up without asking the server, so that requests stop waiting
   * for it.
   */
  readonly reloginAbandoned = this.abandoned.asObservable();
  /** Whether the user is being asked for the password. */
  readonly askingPassword = this.asking.asObservable();

  /**
   * True once the session belongs to another user. Requests from this page would then change that
   * user's data.
   */
  get isClosed(): boolean {
    return this.closed;
  }

  close(): void {
    this.closed = true;
  }

  /**
   * Called before each request that changes something. Resolves when it is known who owns the
   * session; undefined if that is already known.
   */
  checkOwner: () => Promise<unknown> | undefined = () => undefined;

  /** False if the server's session may not know which pupil of a class is using the app. */
  hasPupil = true;
  /** Sends the server the pupil who is using this page. Needed while `hasPupil` is false. */
  sendPupil: () => Promise<unknown> | undefined = () => undefined;

  getFiredAutoLogin(): Observable<AutoLoginTrigger> {
    return this.autoLogin.asObservable();
  }

  /** Asks for one sign-in, however many requests have lost the session. */
  async fireAutoLogin(requirePassword: boolean): Promise<void> {
    if (this.isStarting || this.autoLogin.value.trigger) return;
    this.isStarting = true;
    const login = await this.storage.getLogin().catch(() => undefined);
    this.isStarting = false;
    const isSocial = login?.isSocialLogin ? login : undefined;
    this.autoLogin.next({ trigger: true, requirePassword, isSocial });
  }

  resetAutoLogin(): void {
    this.autoLogin.next(NOT_TRIGGERED);
  }

  abandonRelogin(): void {
    this.resetAutoLogin();
    this.abandoned.next();
  }

  setAskingPassword(asking: boolean): void {
    this.asking.next(asking);
  }
}

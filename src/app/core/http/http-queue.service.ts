import { inject, Service } from '@angular/core';
import { BehaviorSubject, type Observable, Subject } from 'rxjs';
import { type LoginRecord, StorageService } from '../storage.service';

export interface AutoLoginTrigger {
  /** A silent re-login is wanted. */
  trigger: boolean;
  /** The server asks for a fresh password. */
  requirePassword: boolean;
  /** The remembered login, when it is a social one. */
  isSocial?: LoginRecord;
}

const LOWERED: AutoLoginTrigger = { trigger: false, requirePassword: false };

/** Carries the wish for a silent re-login from the requests to the sign-in services. */
@Service()
export class HttpQueueService {
  private readonly storage = inject(StorageService);
  private readonly autoLogin = new BehaviorSubject(LOWERED);
  private readonly abandoned = new Subject<void>();
  private readonly asking = new BehaviorSubject(false);
  private raising = false;
  private closed = false;
  /** A re-login ended without asking the server: requests that wait for it need not wait on. */
  readonly reloginAbandoned = this.abandoned.asObservable();
  /** Whether the user is being asked for the password. */
  readonly askingPassword = this.asking.asObservable();

  /** The session belongs to somebody else by now: whatever this page still sends would be theirs. */
  get isClosed(): boolean {
    return this.closed;
  }

  close(): void {
    this.closed = true;
  }

  /** Waits before each deed until it is known whose the session is; nothing where that is known. */
  makeSure: () => Promise<unknown> | undefined = () => undefined;

  /** Whether the session knows the pupil who uses a class's account, as the server last described it. */
  hasPupil = true;
  /** Brings the pupil of this page into a session that lacks them. */
  bringPupil: () => Promise<unknown> | undefined = () => undefined;

  getFiredAutoLogin(): Observable<AutoLoginTrigger> {
    return this.autoLogin.asObservable();
  }

  /** Raises the trigger once, however many requests have lost the session. */
  async fireAutoLogin(requirePassword: boolean): Promise<void> {
    if (this.raising || this.autoLogin.value.trigger) return;
    this.raising = true;
    const login = await this.storage.getLogin().catch(() => undefined);
    this.raising = false;
    const isSocial = login?.isSocialLogin ? login : undefined;
    this.autoLogin.next({ trigger: true, requirePassword, isSocial });
  }

  resetAutoLogin(): void {
    this.autoLogin.next(LOWERED);
  }

  abandonRelogin(): void {
    this.resetAutoLogin();
    this.abandoned.next();
  }

  setAskingPassword(asking: boolean): void {
    this.asking.next(asking);
  }
}

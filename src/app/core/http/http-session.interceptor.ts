/*
 * Gives server actions a session and recovers when a reply shows that it was lost; other requests,
 * and those with "liosss=n", only get their address switched and their errors stripped of secrets.
 * An action runs from intercept through sendInSession to send, which inspects the reply. Errors go
 * to failed, which may wait in lostSession and then calls sendAgain. The repeat calls send
 * directly, so its own failure goes to the caller and no loop can arise. All requests share
 * lastSessionId and loginState, so the order in which these change matters.
 */
import {
  HttpErrorResponse,
  type HttpEvent,
  type HttpHandlerFn,
  type HttpInterceptorFn,
  type HttpRequest,
  HttpResponse,
} from '@angular/common/http';
import { inject, Service } from '@angular/core';
import {
  BehaviorSubject,
  catchError,
  distinctUntilChanged,
  filter,
  from,
  map,
  merge,
  type MonoTypeOperatorFunction,
  NEVER,
  type Observable,
  switchMap,
  take,
  tap,
  throwError,
  timer,
} from 'rxjs';
import { dropNulls, JsonParserService } from '../json-parser.service';
import { LocalLiveService } from '../local-live.service';
import { OfflineService } from '../offline.service';
import { readJson } from '../read-json';
import { SETTINGS } from '../settings';
import {
  bringsUser,
  insertSession,
  changesData,
  isServerAction,
  sessionIn,
  sessionPart,
  withoutSecrets,
} from './addresses';
import { HttpFiltersService } from './http-filters.service';
import { HttpQueueService } from './http-queue.service';
import { type LostSession, lostSessionIn, saysNoRole } from './lost-session';
import { SESSION_TIMEOUT_MS } from './timeout';

/**
 * 'notTried' also stands for a sign-in under way: waiting requests hold until the state becomes
 * one of the other two.
 */
type LoginState = 'notTried' | 'success' | 'fail';

/** The login of an account, but not that of a pupil within one, which needs a session. */
const LOGIN = /(?<!UserProfile)\/Login\.do/;

/** Requests that need not wait until a class's pupil is known. */
const SIGNS_IN = /(?:Login|LogoutAction)\.do|properties\.jsp|signsPupilOut=/;

/**
 * Adds the session id to the address of every server action, and reads it from replies. If the
 * session is lost, has the user signed in again and repeats the request once.
 */
@Service()
export class HttpSessionInterceptor {
  private readonly graphHost = inject(SETTINGS).socialGraphHost;
  private readonly localLive = inject(LocalLiveService);
  private readonly offline = inject(OfflineService);
  private readonly queue = inject(HttpQueueService);
  private readonly filters = inject(HttpFiltersService);
  private readonly json = inject(JsonParserService);
  private readonly loginState = new BehaviorSubject<LoginState>('notTried');
  private readonly userIsLoggedIn = this.loginState.pipe(distinctUntilChanged());
  /**
   * Set from replies, and cleared by a login request or a "no role" reply. While undefined,
   * addresses are sent without an id.
   */
  private lastSessionId: string | undefined;

  intercept(request: HttpRequest<unknown>, send: HttpHandlerFn): Observable<HttpEvent<unknown>> {
    const isAction = isServerAction(request.url);
    const next: HttpHandlerFn = (sent) =>
      send(sent).pipe(
        tap((event) => {
          // Other files may come from the browser's cache.
          if (isAction && event instanceof HttpResponse) this.offline.confirm();
        }),
      );
    // Every string includes the empty string, so without the first check a blank host would match
    // all addresses and send them without credentials. The host must be in lower case to match.
    const toGraph = !!this.graphHost && request.url.toLowerCase().includes(this.graphHost);
    const switched = request.clone({
      url: this.localLive.localSwitch(request.url),
      withCredentials: !toGraph,
    });
    if (request.url.includes('liosss=n') || !isAction) {
      return next(switched).pipe(hideSecrets());
    }
    // If this check rejects, the request is never sent and the caller gets the rejection.
    const userCheck = changesData(request.url) ? this.queue.checkOwner() : undefined;
    return userCheck
      ? from(userCheck).pipe(switchMap(() => this.sendInSession(switched, next)))
      : this.sendInSession(switched, next);
  }

  private sendInSession(
    request: HttpRequest<unknown>,
    next: HttpHandlerFn,
  ): Observable<HttpEvent<unknown>> {
    // Runs after checkOwner has resolved, so a close during that wait still stops the request.
    if (this.queue.isClosed)
      return throwError(() => new Error('This page belongs to the former user'));
    if (request.url.includes('drills/LogoutAction.do')) {
      this.loginState.next('notTried');
      this.queue.resetAutoLogin();
    }
    const url = this.addSessionToUrl(request.url);
    // Read after the address is built, because a login address clears the id there. failed
    // compares it with the current id.
    const sentWith = this.lastSessionId;
    // failed gets the request without an id in its address, so that a repeat can insert the new
    // one.
    return this.send(request.clone({ url }), next).pipe(
      catchError((error) => this.failed(request, next, error, sentWith)),
    );
  }

  /** Sends a request. Fails if the reply is a login page. */
  private send(request: HttpRequest<unknown>, next: HttpHandlerFn): Observable<HttpEvent<unknown>> {
    const pupilSent =
      this.queue.hasPupil || SIGNS_IN.test(request.url) ? null : this.queue.sendPupil();
    const reply = pupilSent ? from(pupilSent).pipe(switchMap(() => next(request))) : next(request);
    return reply.pipe(
      tap((event) => {
        if (!(event instanceof HttpResponse)) return;
        // Must come before the body is altered. A loss thrown here passes through the catchError
        // below unchanged.
        this.inspect(event, request.url);
        this.json.parseBooleans(event.body);
        dropNulls(event.body);
      }),
      catchError((error) => {
        // A login page in place of a record.
        const page = (error as HttpErrorResponse).error?.text;
        // When JSON was expected, Angular reports a login page as a parse error and keeps the raw
        // page in error.text. This turns it into a lost session.
        return throwError(() => lostBy(request.url, page, request.url) ?? error);
      }),
      hideSecrets(),
    );
  }

  private addSessionToUrl(address: string): string {
    if (address.includes('Login.do')) this.lastSessionId = undefined;
    // With the id NEW, /drills/a.do?a=1 becomes /drills/a.do;jsessionid=NEW?a=1.
    return this.lastSessionId ? insertSession(address, this.lastSessionId) : address;
  }

  private inspect(reply: HttpResponse<unknown>, asked: string): void {
    const lost = lostBy(asked, reply.body, reply.url);
    if (lost) throw lost;
    // Comes before the check of lastSessionId below: a user page saying "no role" clears the id
    // and so can't count as a success.
    this.updateLastJSession(reply.url ?? '', reply.body);
    const isUser = bringsUser(reply.url ?? '');
    if (isUser) this.queue.hasPupil = /"userProfile":\s*\{/.test(String(reply.body));
    if (this.lastSessionId && isUser) {
      // fireAutoLogin does nothing while a trigger is set, so it is reset here for a later loss.
      // 'success' then releases the waiting requests.
      this.queue.resetAutoLogin();
      this.loginState.next('success');
    }
  }

  private updateLastJSession(address: string, body: unknown): void {
    const text = typeof body === 'string' ? body : undefined;
    if (text && saysNoRole(text)) {
      this.lastSessionId = undefined;
      // Stops here so that an id in the reply's own address isn't taken up again.
      return;
    }
    const id = sessionIn(address) || sessionOf(text ? parsedRecord(text) : body);
    if (id) this.lastSessionId = sessionPart(id);
  }

  private failed(
    request: HttpRequest<unknown>,
    next: HttpHandlerFn,
    error: unknown,
    sentWith: string | undefined,
  ): Observable<HttpEvent<unknown>> {
    const needsPassword = error === 'requiresAdminAccess';
    const status = error instanceof HttpErrorResponse ? error.status : 0;
    if (needsPassword || error === 'ENV-01' || status === 666) {
      // For example, a request sent with NEW fails after another one's sign-in has brought NEWER:
      // the session is already renewed, and a repeat is enough.
      const isRenewed = this.loginState.value === 'success' && this.lastSessionId !== sentWith;
      // Another login would end the session that was just renewed for other requests.
      if (isRenewed && !needsPassword) return this.sendAgain(request, next, true);
      return this.lostSession(request, next, needsPassword);
    }
    if (error instanceof HttpErrorResponse) this.filters.httpError(request, error);
    if (/Login\.do|SetupRegistration\.do/.test(request.url)) {
      console.log('Got login fail');
      this.queue.resetAutoLogin();
      // Releases the requests waiting in lostSession, which are then repeated without a new id.
      this.loginState.next('fail');
    }
    return throwError(() => error);
  }

  /** Waits for the one sign-in that serves all waiting requests, then repeats the request once. */
  private lostSession(
    request: HttpRequest<unknown>,
    next: HttpHandlerFn,
    requirePassword: boolean,
  ): Observable<HttpEvent<unknown>> {
    // Must precede the subscription below, which would otherwise receive the 'success' of an
    // earlier login and repeat the request at once.
    this.loginState.next('notTried');
    void this.queue.fireAutoLogin(requirePassword);
    const settled = this.userIsLoggedIn.pipe(filter((state) => state !== 'notTried'));
    // Each change of askingPassword restarts the full timeout, and none runs while the user is
    // typing.
    const isTimedOut = this.queue.askingPassword.pipe(
      switchMap((asking) => (asking ? NEVER : timer(SESSION_TIMEOUT_MS))),
      tap(() => this.queue.resetAutoLogin()),
    );
    const failed = merge(this.queue.reloginAbandoned, isTimedOut).pipe(map(() => 'fail'));
    // The first outcome wins, and take(1) also cancels the timer. A failed sign-in still leads to
    // a repeat, whose reply the caller gets.
    return merge(settled, failed).pipe(
      take(1),
      switchMap((state) => this.sendAgain(request, next, state === 'success')),
    );
  }

  private sendAgain(
    request: HttpRequest<unknown>,
    next: HttpHandlerFn,
    signedIn: boolean,
  ): Observable<HttpEvent<unknown>> {
    const url = signedIn ? this.addSessionToUrl(request.url) : request.url;
    return this.send(request.clone({ url }), next);
  }
}

/** A refused login also returns the login page. It must not wait for another login. */
const lostBy = (asked: string, body: unknown, address: string | null): LostSession | undefined =>
  LOGIN.test(asked) ? undefined : lostSessionIn(body, address);

/** Hides the secrets in an error's address, because other code may log or mail the error. */
function hideSecrets<T>(): MonoTypeOperatorFunction<T> {
  return catchError((error) => throwError(() => withoutSecretsIn(error)));
}

function withoutSecretsIn(error: unknown): unknown {
  if (!(error instanceof HttpErrorResponse) || !error.url) return error;
  const { headers, status, statusText, url } = error;
  // Angular writes the address into the error's message too, so a new error is built from the
  // cleaned address.
  return new HttpErrorResponse({
    error: error.error,
    headers,
    status,
    statusText,
    url: withoutSecrets(url),
  });
}

function parsedRecord(text: string): unknown {
  // Parses only text that could hold a session id, which spares other pages and long texts the
  // work.
  return ['{', '}', 'kvJSession'].every((part) => text.includes(part)) ? readJson(text) : undefined;
}

function sessionOf(record: unknown): string | undefined {
  return (record as { kvJSession?: string } | undefined | null)?.kvJSession;
}

/**
 * Angular runs this function in an injection context, so inject works here, and requests share the
 * state of one service.
 */
export const httpSessionInterceptor: HttpInterceptorFn = (request, next) =>
  inject(HttpSessionInterceptor).intercept(request, next);

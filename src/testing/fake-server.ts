import {
  HttpBackend,
  HttpErrorResponse,
  type HttpEvent,
  type HttpRequest,
  HttpResponse,
  provideHttpClient,
  withInterceptors,
} from '@angular/common/http';
import type { EnvironmentProviders, Provider } from '@angular/core';
import { delay, from, type Observable, of, switchMap, throwError } from 'rxjs';
import { httpSessionInterceptor } from '../app/core/http/http-session.interceptor';
import { timeoutInterceptor } from '../app/core/http/timeout';

export interface FakeReply {
  /** A text, or a record that is sent as JSON. */
  body?: unknown;
  /** 200 by default; 0 means that the server can't be reached. */
  status?: number;
  statusText?: string;
}

type Answer = (request: HttpRequest<unknown>) => FakeReply | Promise<FakeReply>;

/**
 * Replaces the server in unit tests, behind the HTTP client and its interceptors. Answers by path.
 */
export class FakeServer implements HttpBackend {
  /** Every request that reached the server, in order. */
  readonly requests: HttpRequest<unknown>[] = [];
  private readonly answers: [path: string, answer: Answer][] = [];

  /** Answers addresses that contain `path` with this body. The latest call for a path wins. */
  on(path: string, body: unknown): this {
    return this.answer(path, () => ({ body }));
  }

  answer(path: string, answer: Answer): this {
    this.answers.unshift([path, answer]);
    return this;
  }

  /** Returns the requested addresses that contain a text. */
  asked(path = ''): string[] {
    return this.requests
      .map((request) => request.urlWithParams)
      .filter((url) => url.includes(path));
  }

  handle(request: HttpRequest<unknown>): Observable<HttpEvent<unknown>> {
    this.requests.push(request);
    const found = this.answers.find(([path]) => request.url.includes(path));
    const reply = found ? found[1](request) : { status: 404, statusText: 'Not Found' };
    return from(Promise.resolve(reply)).pipe(
      delay(0),
      switchMap((settled) => toEvent(request, settled)),
    );
  }

  /** Providers that send all requests of a test to this server. */
  providers(): (Provider | EnvironmentProviders)[] {
    return [
      provideHttpClient(withInterceptors([httpSessionInterceptor, timeoutInterceptor])),
      { provide: HttpBackend, useValue: this },
    ];
  }
}

function toEvent(
  request: HttpRequest<unknown>,
  { body, status = 200, statusText = 'OK' }: FakeReply,
): Observable<HttpEvent<unknown>> {
  const url = request.urlWithParams;
  if (status < 200 || status >= 300) {
    return throwError(() => new HttpErrorResponse({ status, statusText, url, error: body }));
  }
  const text = typeof body === 'string' ? body : JSON.stringify(body ?? null);
  if (request.responseType === 'text') {
    return of(new HttpResponse({ body: text, status, statusText, url }));
  }
  try {
    return of(new HttpResponse({ body: text ? JSON.parse(text) : null, status, statusText, url }));
  } catch (error) {
    return throwError(() => new HttpErrorResponse({ status, statusText, url, error }));
  }
}

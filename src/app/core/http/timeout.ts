import {
  HttpContext,
  HttpContextToken,
  HttpErrorResponse,
  type HttpInterceptorFn,
  type HttpRequest,
} from '@angular/common/http';
import { throwError, timeout } from 'rxjs';
import { changesData } from './addresses';

/** How long a server may stay silent, before its reply or during it; ms. */
const TIMEOUT_MS = 20_000;
/**
 * The same for requests that change something: if given up too early, the change is made twice.
 * After this time, the server will no longer make a change that it has not made yet.
 */
export const CHANGE_TIMEOUT_MS = 30_000;
/** How long a request waits for a new session, not counting an open password prompt; ms. */
export const SESSION_TIMEOUT_MS = 30_000;
/** Slowest expected upload, in bytes per ms. The progress of uploads can't be seen. */
const MIN_UPLOAD_SPEED = 10;

const OWN_TIMEOUT = new HttpContextToken<number>(() => 0);

/** Sets a longer timeout for one request; ms. */
export const withTimeout = (timeoutMs = 0): HttpContext =>
  new HttpContext().set(OWN_TIMEOUT, timeoutMs);

/** Gives up on a server that stays silent, as if it could not be reached. */
export const timeoutInterceptor: HttpInterceptorFn = (request, next) => {
  const usual = changesData(request.url) ? CHANGE_TIMEOUT_MS : TIMEOUT_MS;
  const each = (request.context.get(OWN_TIMEOUT) || usual) + sendingTime(request.body);
  const silent = () =>
    throwError(
      () => new HttpErrorResponse({ status: 0, statusText: 'No answer', url: request.url }),
    );
  return next(request.clone({ reportDownloadProgress: true })).pipe(
    timeout({ each, with: silent }),
  );
};

function sendingTime(body: HttpRequest<unknown>['body']): number {
  if (typeof body === 'string') return body.length / MIN_UPLOAD_SPEED;
  if (!(body instanceof FormData)) return 0;
  const sizes = [...body.values()].map((part) =>
    typeof part === 'string' ? part.length : part.size,
  );
  return sizes.reduce((sum, size) => sum + size, 0) / MIN_UPLOAD_SPEED;
}

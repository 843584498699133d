import {
  HttpContext,
  HttpContextToken,
  HttpErrorResponse,
  type HttpInterceptorFn,
  type HttpRequest,
} from '@angular/common/http';
import { throwError, timeout } from 'rxjs';
import { isDeed } from './addresses';

/** How long a server may keep silent, before its first word and between two; ms. */
const SILENCE = 20_000;
/** The same for what changes something: given up too early, it is done twice. */
const WORK = 30_000;
/** What is sent goes out unseen, and a phone's line is slow: bytes in a ms. */
const SLOWEST = 10;

const OWN_PATIENCE = new HttpContextToken<number>(() => 0);

/** For a request that is known to take longer; ms. */
export const withPatience = (patience = 0): HttpContext =>
  new HttpContext().set(OWN_PATIENCE, patience);

/** Ends the waiting for a server that says nothing, as if none were in reach. */
export const patienceInterceptor: HttpInterceptorFn = (request, next) => {
  const usual = isDeed(request.url) ? WORK : SILENCE;
  const each = (request.context.get(OWN_PATIENCE) || usual) + sendingTime(request.body);
  const silent = () =>
    throwError(
      () => new HttpErrorResponse({ status: 0, statusText: 'No answer', url: request.url }),
    );
  return next(request.clone({ reportDownloadProgress: true })).pipe(
    timeout({ each, with: silent }),
  );
};

function sendingTime(body: HttpRequest<unknown>['body']): number {
  if (typeof body === 'string') return body.length / SLOWEST;
  if (!(body instanceof FormData)) return 0;
  const sizes = [...body.values()].map((part) =>
    typeof part === 'string' ? part.length : part.size,
  );
  return sizes.reduce((sum, size) => sum + size, 0) / SLOWEST;
}

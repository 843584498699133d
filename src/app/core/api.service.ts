import { HttpClient, HttpHeaders, HttpErrorResponse, HttpResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { catchError, from, map, type Observable, of, switchMap, tap, throwError } from 'rxjs';
import { EndPointService } from './end-point.service';
import { stampAddress, withoutSecrets } from './http/addresses';
import { lostSessionIn, saysNoRole } from './http/lost-session';
import { fileAddress } from './http/own-addresses';
import { queryOf, type Values } from './http/query';
import { ResponseCacheService } from './http/response-cache.service';
import { withTimeout } from './http/timeout';
import { isWholePage } from './http/whole-page';
import { LocalLiveService } from './local-live.service';
import { OfflineService } from './offline.service';
import { SETTINGS } from './settings';
import type { CachedResponse } from './storage.service';

type Headers = Record<string, string>;

/** Options of a request besides its path and its values. */
export interface CallOptions {
  /** Seconds for which the reply may be reused. */
  ttl?: number;
  /** Shows no loading bar, and no message if the request fails. */
  quiet?: boolean;
  /** Whether to send the request in the user's session, and to renew that if it is lost. */
  sessionHandling?: boolean;
  /** Body of a POST; named values are sent as a form. */
  body?: Values | URLSearchParams | FormData;
  /**
   * Set this if the site answers with a web page: then only other sites' pages count as failures.
   * If the page doesn't contain the product's name, give another word from it in lower case.
   */
  page?: boolean | string;
  /** How long the server may stay silent, if it needs longer than usual; ms. */
  timeoutMs?: number;
  /**
   * Whether the reply is the expected record. If not, the request fails like one with an unreadable
   * reply.
   */
  isGood?: (body: unknown) => boolean;
}

/** How a read may use stored replies. */
export interface ReadOptions {
  ttl?: number;
  responseType?: 'text' | 'json';
  /** Accepts a stored reply of any age. */
  cacheFirst?: boolean;
  /** Returns only stored replies, and never asks the server. */
  storedOnly?: boolean;
  /** Asks the server even if a stored reply is still fresh. */
  isRefresh?: boolean;
  /** Does not store the reply. */
  noCache?: boolean;
  /**
   * Whether the reply is the expected one. Any other counts as a failure and replaces nothing
   * stored.
   */
  isGood?: (body: unknown) => boolean;
  /** How long the server may stay silent, if it needs longer than usual; ms. */
  timeoutMs?: number;
}

const ACCEPT = { Accept: 'application/xml' };
const heads = (isQuiet?: boolean): Headers => ({
  ...ACCEPT,
  ...(isQuiet && { ignoreLoadingBar: '' }),
});
const FORM = { 'Content-Type': 'application/x-www-form-urlencoded' };

/**
 * Builds server addresses and sends every request. `ttl` is a time to live in seconds. Requests
 * reject with the bare HTTP status, except those of `getKv` and `getJsonResponse`, which reject
 * with the HTTP client's error.
 */
@Service()
export class ApiService {
  private readonly http = inject(HttpClient);
  private readonly settings = inject(SETTINGS);
  private readonly cache = inject(ResponseCacheService);
  private readonly localLive = inject(LocalLiveService);
  private readonly mainHostName = new URL(this.settings.mainServer).host;
  readonly apiUrl = this.chooseServer();
  private online = true;
  private readonly scripts = new Map<string, Promise<true>>();

  constructor() {
    inject(OfflineService).networkConnected.subscribe((connected) => (this.online = connected));
  }

  private chooseServer(): string {
    const endPoint = inject(EndPointService);
    if (endPoint.isTavrelApp()) return endPoint.getTavrelHost();
    if (endPoint.isTestInstanceApp()) return endPoint.getTestInstanceHost();
    return this.settings.mainServer;
  }

  /** Adds one of the app's scripts to the page, once. Rejects if it does not load. */
  loadScript(src: string, marker: string): Promise<true> {
    // A second caller waits for a script that is still loading.
    const loading = this.scripts.get(marker) ?? this.addScript(src, marker);
    this.scripts.set(marker, loading);
    return loading;
  }

  private addScript(src: string, marker: string): Promise<true> {
    const loaded = [...document.scripts].some((script) => script.src.includes(marker));
    if (loaded) return Promise.resolve(true);
    return new Promise((resolve, reject) => {
      const script = document.createElement('script');
      Object.assign(script, { src, type: 'text/javascript', charset: 'utf-8', async: false });
      script.onload = () => resolve(true);
      script.onerror = () => {
        script.remove();
        this.scripts.delete(marker);
        reject(new Error(`The script ${marker} did not load.`));
      };
      document.head.append(script);
    });
  }

  formatErrors(error: HttpErrorResponse): Observable<never> {
    // A text means that the session could not be renewed, which needs no report.
    if (typeof error === 'string') return throwError(() => error);
    if (error instanceof HttpErrorResponse) {
      console.error('An error occurred at :', withoutSecrets(error.message));
      console.error(`Backend returned code ${error.status}, `);
    }
    return throwError(() => error.status || 'Something bad happened; please try again later.');
  }

  absoluteGetText(address: string, headers?: Headers): Observable<string> {
    return this.text(this.http.get(address, { headers, responseType: 'text' }), true);
  }

  getFullUrl(path: string, ttl: number, params: unknown = ''): string {
    const address = this.localLive.localSwitch(this.joined(path));
    return stampAddress(address, typeof params === 'string' ? params : '', ttl, Date.now());
  }

  getKvText(
    path: string,
    values?: Values,
    { ttl = -1, quiet = false, page, timeoutMs }: CallOptions = {},
  ): Observable<string> {
    const address = this.getFullUrl(path, ttl, written(values));
    const context = withTimeout(timeoutMs);
    const request = this.http
      .get(address, { headers: heads(quiet), context, responseType: 'text' })
      .pipe(tap((body) => this.refusePage(body, page)));
    return this.formatted(ttl > 0 ? this.orAsReadBefore(request, address, ttl) : request);
  }

  /**
   * Reads a page whose path comes from a record. Fails if the address would start a server action.
   */
  getPage(path: string, values: Values, ttl: number, page?: string): Observable<string> {
    return fileAddress(this.getFullUrl(path, ttl), 'page')
      ? this.getKvText(path, values, { ttl, page })
      : throwError(() => 404);
  }

  /** Falls back to the last good reply when no server can be reached. */
  private orAsReadBefore(
    request: Observable<string>,
    address: string,
    ttl: number,
  ): Observable<string> {
    // A key of its own, so that this reply is used only when the server can't be reached.
    const key = `${address}&unreached`;
    return request.pipe(
      tap((body) => this.addToCache(new HttpResponse({ body, url: address }), ttl, key)),
      catchError((error: HttpErrorResponse) => {
        if (error.status && error.status !== 200) return throwError(() => error);
        return this.serveFromStorage<string>(key).pipe(
          switchMap(({ body }) => (body === undefined ? throwError(() => error) : of(body))),
        );
      }),
    );
  }

  getKv<T>(
    path: string,
    values?: Values,
    { ttl = -1, quiet, sessionHandling = true, timeoutMs, isGood }: CallOptions = {},
  ): Observable<T> {
    const params = written(values);
    const query = sessionHandling ? params : `${params && `${params}&`}liosss=n`;
    const context = withTimeout(timeoutMs);
    const address = this.getFullUrl(path, ttl, query);
    return this.http.get<T>(address, { headers: heads(quiet), context }).pipe(
      tap((body) => {
        if (isGood && !isGood(body)) throw notAskedFor('Something else in place of the record');
      }),
    );
  }

  serveFromStorage<T>(
    address: string,
    reason?: CachedResponse['wasCached'],
  ): Observable<CachedResponse<T>> {
    return from(this.cache.getFromUrl<T>(address)).pipe(
      map((entry) => (entry ? { ...entry, wasCached: reason } : { wasCached: 'noCached' })),
    );
  }

  getTextResponse(address: string): Observable<HttpResponse<string>> {
    const check = tap(({ body }: HttpResponse<string>) => this.refusePage(body ?? ''));
    return this.formatted(this.readText(address).pipe(check));
  }

  private readText(address: string, timeoutMs?: number): Observable<HttpResponse<string>> {
    const options = { headers: ACCEPT, context: withTimeout(timeoutMs) };
    return this.http.get(address, { ...options, responseType: 'text', observe: 'response' });
  }

  getJsonResponse<T>(address: string, timeoutMs?: number): Observable<HttpResponse<T>> {
    const options = { headers: ACCEPT, context: withTimeout(timeoutMs) };
    return this.http.get<T>(address, { ...options, observe: 'response' });
  }

  /** Stores a reply, unless it only says that nobody is signed in. */
  addToCache(reply: HttpResponse<unknown>, ttl: number, address = reply.url): void {
    const text = typeof reply.body === 'string' ? reply.body : (JSON.stringify(reply.body) ?? '');
    if (!address || saysNoRole(text) || lostSessionIn(reply.body, address)) return;
    this.cache.put(address, reply.body, ttl, reply.url ?? address);
  }

  doGet<T>(
    address: string,
    ttl: number,
    responseType: 'text' | 'json',
    { noCache = false, isGood = isNoPage, timeoutMs }: ReadOptions = {},
  ): Observable<CachedResponse<T>> {
    if (responseType !== 'text' && responseType !== 'json') {
      return throwError(() => 'responseType not done yet....');
    }
    const request = (
      responseType === 'text'
        ? this.formatted(this.readText(address, timeoutMs))
        : this.getJsonResponse(address, timeoutMs)
    ) as Observable<HttpResponse<T>>;
    return request.pipe(
      // Store it under the requested address: the reply's address may have lost part of its query.
      tap((reply) => {
        if (!isGood(reply.body)) throw new Error('The reply is not what was asked for.');
        if (!noCache) this.addToCache(reply, ttl, address);
      }),
      map((reply) => ({ body: reply.body ?? undefined })),
      catchError((error) => {
        console.error('api got error beta', error?.status ?? error);
        return this.serveFromStorage<T>(address, 'http error');
      }),
    );
  }

  /**
   * Reads through the response cache. A stored reply is used while it is fresh, if the caller
   * prefers it, when the device is offline and when the server fails.
   */
  getApiData<T>(
    path: string,
    values: Values,
    options: ReadOptions = {},
  ): Observable<CachedResponse<T>> {
    const { ttl = 0, cacheFirst, storedOnly, responseType = 'json', isRefresh } = options;
    const address = this.getFullUrl(path, ttl, written(values));
    if (storedOnly) return this.serveFromStorage<T>(address, 'cacheFirst');
    if (isRefresh) return this.doGet<T>(address, ttl, responseType, options);
    if (!this.online) return this.serveFromStorage<T>(address, 'offline');
    return from(this.cache.getFromUrl<T>(address)).pipe(
      switchMap((entry) => {
        if (entry && cacheFirst) return of({ ...entry, wasCached: 'cacheFirst' as const });
        if (entry?.ttl && entry.ttl > Date.now())
          return of({ ...entry, wasCached: 'ttl' as const });
        return this.doGet<T>(address, ttl, responseType, options);
      }),
    );
  }

  postKv<T>(
    path: string,
    form: Values | URLSearchParams,
    { ttl = -1, quiet, timeoutMs }: CallOptions = {},
  ): Observable<T> {
    const address = this.getFullUrl(path, ttl);
    const options = { headers: { ...heads(quiet), ...FORM }, context: withTimeout(timeoutMs) };
    return this.formatted(this.http.post<T>(address, written(form), options));
  }

  postJsonContent<T>(path: string, body: unknown, ttl = 0, withCredentials = true): Observable<T> {
    const headers = { Accept: 'application/json', 'Content-Type': 'application/json' };
    const address = this.getFullUrl(path, ttl);
    return this.formatted(this.http.post<T>(address, body, { headers, withCredentials }));
  }

  /** Sends the values in the address. They are ignored if there is a `body`. */
  postKvText(
    path: string,
    values?: Values,
    { ttl = -1, body, page, timeoutMs }: CallOptions = {},
  ): Observable<string> {
    const address = body ? this.joined(path) : this.getFullUrl(path, ttl, written(values));
    const isMultipart = body instanceof FormData;
    const headers: Headers = isMultipart ? {} : { ...ACCEPT, ...FORM };
    const content = isMultipart ? body : body && written(body);
    const context = withTimeout(timeoutMs);
    const options = { headers, context, withCredentials: true, responseType: 'text' } as const;
    return this.text(this.http.post(address, content ?? '{}', options), page);
  }

  /** Sends the values unencoded: callers must encode them. */
  kvJSONPost(
    path: string,
    object: object,
    withCredentials = true,
    headers: Headers = {},
  ): Observable<string> {
    const body = Object.entries(object)
      .map(([name, value]) => `${name}=${value}&`)
      .join('');
    const options = {
      headers: { ...headers, ...FORM },
      withCredentials,
      responseType: 'text',
    } as const;
    return this.text(this.http.post(this.apiUrl + path, body, options));
  }

  absoluteGetText25(address: string): Observable<string> {
    const full = address.includes('http') ? address : this.apiUrl + address;
    return this.text(this.http.get(full, { responseType: 'text' }));
  }

  absoluteGet<T>(address: string, withCredentials = false): Observable<T> {
    return this.formatted(this.http.get<T>(address, { withCredentials }));
  }

  absolutePost<T>(address: string, object: unknown): Observable<T> {
    return this.formatted(this.http.post<T>(address, JSON.stringify(object)));
  }

  absolutePostForm<T>(
    address: string,
    body: string | FormData,
    headers: Headers = {},
    withCredentials = false,
  ): Observable<T> {
    return this.formatted(this.http.post<T>(address, body, { headers, withCredentials }));
  }

  get<T>(path: string, withCredentials = true, params: Headers = {}): Observable<T> {
    return this.formatted(this.http.get<T>(this.apiUrl + path, { withCredentials, params }));
  }

  put<T>(path: string, object: unknown = {}, withCredentials = false): Observable<T> {
    const body = JSON.stringify(object);
    return this.formatted(this.http.put<T>(this.apiUrl + path, body, { withCredentials }));
  }

  post<T>(
    path: string,
    object: unknown = {},
    withCredentials = true,
    headers: Headers = {},
  ): Observable<T> {
    const options = { headers: new HttpHeaders(headers), withCredentials };
    return this.formatted(this.http.post<T>(this.apiUrl + path, JSON.stringify(object), options));
  }

  formPost(path: string, form: Values, options: CallOptions = {}): Observable<string> {
    const { ttl = -1, page, timeoutMs } = options;
    const address = this.getFullUrl(path, ttl);
    const context = withTimeout(timeoutMs);
    const sending = { headers: FORM, context, responseType: 'text' } as const;
    return this.text(this.http.post(address, written(form), sending), page);
  }

  delete<T>(path: string, withCredentials = true): Observable<T> {
    return this.formatted(this.http.delete<T>(this.apiUrl + path, { withCredentials }));
  }

  /** Leaves a complete address unchanged. */
  private joined(path: string): string {
    const complete = path.includes(this.mainHostName) || path.startsWith('http');
    return complete ? path : `${this.apiUrl}/${path}`;
  }

  private text(request: Observable<string>, page?: CallOptions['page']): Observable<string> {
    return this.formatted(request.pipe(tap((body) => this.refusePage(body, page))));
  }

  /**
   * Rejects a web page that arrives in place of a text. With `page`, a page is accepted if it
   * contains a word that only our site's pages have.
   */
  private refusePage(body: string, page: CallOptions['page'] = false): void {
    if (!isWholePage(body)) return;
    const isOurs =
      page === true
        ? namesProduct(body, this.settings.productWord)
        : page && body.toLowerCase().includes(page);
    if (isOurs) return;
    throw notAskedFor('A page in place of the reply');
  }

  private formatted<T>(request: Observable<T>): Observable<T> {
    return request.pipe(catchError((error) => this.formatErrors(error)));
  }
}

const notAskedFor = (statusText: string) => new HttpErrorResponse({ status: 200, statusText });

/**
 * A network's sign-in page may contain our address, to lead back there. So the word doesn't count
 * as part of an address.
 */
const namesProduct = (page: string, word: string): boolean =>
  new RegExp(`(?<![\\w.@/%-])${word}(?![\\w@/%-]|[.:]\\w)`, 'i').test(page);

const isNoPage = (body: unknown): boolean => typeof body !== 'string' || !isWholePage(body);

function written(values: Values | URLSearchParams | undefined): string {
  if (!values) return '';
  return values instanceof URLSearchParams ? `${values}` : queryOf(values);
}
